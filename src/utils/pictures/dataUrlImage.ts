import { bytesOfBase64 } from '@/utils/data/base64'

const PICTURE = /^data:image\/(png|jpeg|jpg|webp);base64,(.+)$/i

export interface PictureFile {
  bytes: Uint8Array<ArrayBuffer>
  ext: 'png' | 'jpg' | 'webp'
}

/** The picture in a data URL as a file; null for everything else. */
export function dataUrlImage(address: string | null | undefined): PictureFile | null {
  const [, type, payload] = PICTURE.exec(address ?? '') ?? []
  if (!type || !payload) return null
  const kind = type.toLowerCase()
  return {
    bytes: bytesOfBase64(payload),
    ext: kind === 'png' || kind === 'webp' ? kind : 'jpg',
  }
}
