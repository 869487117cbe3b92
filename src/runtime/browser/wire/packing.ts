import { wholeFrame, type Draft } from './frame'

export type Frame = Uint8Array<ArrayBuffer>

/** How one end of a link compresses frames for the other. */
export interface Packing {
  gzip(draft: Draft): Promise<Frame>
  gunzip(frame: Frame): Promise<Frame>
}

type Prepare<From> = (from: From) => Frame | Promise<Frame>

/** A socket carries some 30 MB a second. Compressed, a roadbook's text is a thirtieth of its size. */
const LARGE = 1 << 20

/** How a compressed frame begins; a plain one begins with a zero. */
const GZIP_HEAD = [0x1f, 0x8b, 0x08]

const isPacked = (frame: Frame) => GZIP_HEAD.every((byte, index) => frame[index] === byte)

export const packer =
  ({ gzip }: Packing): Prepare<Draft> =>
  (draft) =>
    // Where memory is short, the message must arrive all the same: it may be a save.
    draft.size > LARGE ? gzip(draft).catch(() => wholeFrame(draft)) : wholeFrame(draft)

export const unpacker =
  ({ gunzip }: Packing): Prepare<Frame> =>
  (frame) =>
    isPacked(frame) ? gunzip(frame) : frame

/** Hands frames on in the order in which they come, although some take time to prepare. */
export function inOrder<From>(prepare: Prepare<From>, handOn: (frame: Frame) => void): (from: From) => void {
  let last: Promise<void> | undefined
  return (from) => {
    const prepared = prepare(from)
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
