export type Frame = Uint8Array<ArrayBuffer>

/** How one end of a link compresses frames for the other. */
export interface Packing {
  gzip(frame: Frame): Promise<Frame>
  gunzip(frame: Frame): Promise<Frame>
}

type Prepare = (frame: Frame) => Frame | Promise<Frame>

/** A socket carries some 30 MB a second. Compressed, a roadbook's text is a thirtieth of its size. */
const LARGE = 1 << 20

/** How a compressed frame begins. At the head of a plain one it would stand for half a gigabyte of JSON. */
const GZIP_HEAD = [0x1f, 0x8b, 0x08]

const isPacked = (frame: Frame) => GZIP_HEAD.every((byte, index) => frame[index] === byte)

export const packer =
  ({ gzip }: Packing): Prepare =>
  (frame) =>
    // Where memory is short, the message must arrive all the same: it may be a save.
    frame.length > LARGE ? gzip(frame).catch(() => frame) : frame

export const unpacker =
  ({ gunzip }: Packing): Prepare =>
  (frame) =>
    isPacked(frame) ? gunzip(frame) : frame

/** Hands frames on in the order in which they come, although some take time to prepare. */
export function inOrder(prepare: Prepare, handOn: (frame: Frame) => void): (frame: Frame) => void {
  let last: Promise<void> | undefined
  return (frame) => {
    const prepared = prepare(frame)
    if (!last && !(prepared instanceof Promise)) return handOn(prepared)
    const turn = Promise.all([prepared, last])
      .then(([ready]) => handOn(ready))
      .catch((error: unknown) => console.error('[wire] a message was lost:', error))
      .finally(() => {
        if (last === turn) last = undefined
      })
    last = turn
  }
}
