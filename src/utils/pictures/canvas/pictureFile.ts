import { sniffDataUrl } from '@/utils/pictures/pdfSafeImage'

const TYPES = {
  png: 'image/png',
  'png-interlaced': 'image/png',
  'png-unusual': 'image/png',
  jpeg: 'image/jpeg',
  'jpeg-turned': 'image/jpeg',
  webp: 'image/webp',
  gif: 'image/gif',
  svg: 'image/svg+xml',
  other: 'application/octet-stream',
}

/** A picture's file as a data URL of the type that its bytes have, whatever the file calls itself. */
export async function readPictureFile(file: Blob): Promise<string> {
  const url = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error ?? new Error('The file cannot be read'))
    reader.readAsDataURL(file)
  })
  return `data:${TYPES[sniffDataUrl(url) ?? 'other']};base64,${url.slice(url.indexOf(',') + 1)}`
}
