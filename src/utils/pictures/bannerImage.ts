import { isSafeImageDataUri } from './gate'

const isPlausibleBase64 = (text: string): boolean => /^[A-Za-z0-9+/=\s]+$/.test(text)

/**
 * The address of a roadbook's own header image, or null where it cannot be shown. Older roadbooks
 * hold the bare base64 text of a JPEG or PNG.
 */
export function bannerImage(stored: unknown): string | null {
  if (typeof stored !== 'string') return null
  if (isPlausibleBase64(stored))
    return `data:image/${stored.startsWith('/9j/') ? 'jpeg' : 'png'};base64,${stored}`
  return isSafeImageDataUri(stored) ? stored.trim() : null
}
