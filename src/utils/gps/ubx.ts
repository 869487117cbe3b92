const SYNC = [0xb5, 0x62]
/** Sets a value of the receiver's configuration. */
const UBX_CFG_VALSET = [0x06, 0x8a] as const
/** Milliseconds between two measurements. */
const KEY_CFG_RATE_MEAS = 0x30210001
/** Until the receiver's backup battery is empty. */
const RAM_AND_BACKUP = 3

function ubxChecksum(bytes: readonly number[]): [number, number] {
  let a = 0
  let b = 0
  for (const byte of bytes) {
    a = (a + byte) & 0xff
    b = (b + a) & 0xff
  }
  return [a, b]
}

const littleEndian = (value: number, length: number): number[] =>
  Array.from({ length }, (_, index) => (value >>> (8 * index)) & 0xff)

/** The message that has a u-blox receiver measure this many times a second; others ignore it. */
export function ubxSetRate(hz: number): Uint8Array<ArrayBuffer> {
  if (!Number.isFinite(hz) || hz <= 0) throw new Error(`update rate must be positive, got ${hz}`)
  if (hz > 5)
    throw new Error(
      `${hz} Hz needs constellations disabled on an M10; 5 Hz is the ceiling that keeps all four`,
    )
  const period = 1000 / hz
  if (!Number.isInteger(period)) throw new Error(`${hz} Hz is ${period} ms, not a whole millisecond period`)
  const payload = [0, RAM_AND_BACKUP, 0, 0, ...littleEndian(KEY_CFG_RATE_MEAS, 4), ...littleEndian(period, 2)]
  const message = [...UBX_CFG_VALSET, ...littleEndian(payload.length, 2), ...payload]
  return new Uint8Array([...SYNC, ...message, ...ubxChecksum(message)])
}

/** The receiver's answer to that message, once it is among the received bytes. */
export function findRateAnswer(bytes: Uint8Array): 'ack' | 'nak' | null {
  for (let i = 0; i + 10 <= bytes.length; i++) {
    const isAnswer = [...SYNC, 0x05, bytes[i + 3], 2, 0, ...UBX_CFG_VALSET].every(
      (byte, offset) => bytes[i + offset] === byte,
    )
    if (isAnswer && bytes[i + 3] === 1) return 'ack'
    if (isAnswer && bytes[i + 3] === 0) return 'nak'
  }
  return null
}
