/*
 * Version 5 UUIDs at a tenth of the time that `uuid` takes for one: a dataset has two for every track point.
 */

const SHA1_START = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0]
const BLOCK = 64
const HEX = Array.from({ length: 256 }, (_, byte) => byte.toString(16).padStart(2, '0'))

const encoder = new TextEncoder()
const schedule = new Int32Array(80)
const hash = new Int32Array(5)
let bytes = new Uint8Array(8 * BLOCK)
let message = new DataView(bytes.buffer)

/** Takes one block of the message into the hash. */
function digest(offset: number): void {
  const w = schedule
  for (let i = 0; i < 16; i++) w[i] = message.getInt32(offset + 4 * i)
  for (let i = 16; i < 80; i++) {
    const mixed = w[i - 3]! ^ w[i - 8]! ^ w[i - 14]! ^ w[i - 16]!
    w[i] = (mixed << 1) | (mixed >>> 31)
  }
  let [a, b, c, d, e] = [hash[0]!, hash[1]!, hash[2]!, hash[3]!, hash[4]!]
  for (let i = 0; i < 80; i++) {
    let mixed: number
    if (i < 20) mixed = ((b & c) | (~b & d)) + 0x5a827999
    else if (i < 40) mixed = (b ^ c ^ d) + 0x6ed9eba1
    else if (i < 60) mixed = ((b & c) | (b & d) | (c & d)) + 0x8f1bbcdc
    else mixed = (b ^ c ^ d) + 0xca62c1d6
    const next = (((a << 5) | (a >>> 27)) + mixed + e + w[i]!) | 0
    e = d
    d = c
    c = (b << 30) | (b >>> 2)
    b = a
    a = next
  }
  hash[0]! += a
  hash[1]! += b
  hash[2]! += c
  hash[3]! += d
  hash[4]! += e
}

const hex = (word: number): string =>
  HEX[word >>> 24]! + HEX[(word >>> 16) & 255]! + HEX[(word >>> 8) & 255]! + HEX[word & 255]!

/** Gives the ids of names in a namespace, which is a UUID itself: the same name has the same id for ever. */
export function nameBasedIds(namespace: string): (name: string) => string {
  const prefix = Uint8Array.from(namespace.replaceAll('-', '').match(/../g)!, (byte) => parseInt(byte, 16))
  return (name) => {
    // A letter takes three bytes at most; the length stands behind the text.
    const room = prefix.length + 3 * name.length + 2 * BLOCK
    if (room > bytes.length) {
      bytes = new Uint8Array(2 * room)
      message = new DataView(bytes.buffer)
    }
    bytes.set(prefix)
    const length = prefix.length + encoder.encodeInto(name, bytes.subarray(prefix.length)).written
    const end = BLOCK * Math.ceil((length + 9) / BLOCK)
    bytes.fill(0, length, end)
    bytes[length] = 0x80
    message.setUint32(end - 4, 8 * length)

    hash.set(SHA1_START)
    for (let offset = 0; offset < end; offset += BLOCK) digest(offset)
    const second = hex((hash[1]! & 0xffff0fff) | 0x5000)
    const third = hex((hash[2]! & 0x3fffffff) | 0x80000000)
    const parts = [hex(hash[0]!), second.slice(0, 4), second.slice(4), third.slice(0, 4)]
    return `${parts.join('-')}-${third.slice(4)}${hex(hash[3]!)}`
  }
}
