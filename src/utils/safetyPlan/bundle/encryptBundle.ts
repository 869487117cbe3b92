/** "VLSP" and the version of the format. */
const MAGIC = [0x56, 0x4c, 0x53, 0x50, 1]
const SALT_BYTES = 16
const IV_BYTES = 12
const PBKDF2_ROUNDS = 200_000

async function keyFor(password: string, salt: Uint8Array<ArrayBuffer>): Promise<CryptoKey> {
  const text = new TextEncoder().encode(password)
  const material = await crypto.subtle.importKey('raw', text, 'PBKDF2', false, ['deriveKey'])
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', salt, iterations: PBKDF2_ROUNDS }
  return crypto.subtle.deriveKey(derivation, material, { name: 'AES-GCM', length: 256 }, false, ['encrypt'])
}

/** Seals an archive with a password: the mark, the salt, the vector, then the ciphertext with its tag. */
export async function encryptBundle(
  archive: Uint8Array<ArrayBuffer>,
  password: string,
): Promise<Uint8Array<ArrayBuffer>> {
  if (!password) throw new Error('An event password is required')
  const salt = crypto.getRandomValues(new Uint8Array(SALT_BYTES))
  const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES))
  const key = await keyFor(password, salt)
  const secret = new Uint8Array(await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, archive))
  const head = [...MAGIC, ...salt, ...iv]
  const sealed = new Uint8Array(head.length + secret.length)
  sealed.set(head)
  sealed.set(secret, head.length)
  return sealed
}
