import { pictureSource } from './gate'

const BASE64 = /^[A-Za-z0-9+/=\s]+$/

/**
 * The address of a roadbook's own header image, or null where it cannot be shown. Older roadbooks
 * hold the bare base64 text of a JPEG or PNG.
 */
export function bannerImage(stored: unknown): string | null {
  if (typeof stored !== 'string') return null
  if (BASE64.test(stored)) return `data:image/${stored.startsWith('/9j/') ? 'jpeg' : 'png'};base64,${stored}`
  const source = pictureSource(stored)
  return source?.kind === 'raster' ? source.url : null
}
