/*
 * Translates between the browser's clipboard and a plain record from format to text. Reading
 * strips the prefix that writing adds to formats outside `COMMON`, so callers see the same names
 * both ways.
 */
import { bytesOfBase64 } from '@/utils/data/base64'

/** Formats that every program understands; others travel under the browser's own prefix. */
const COMMON = ['text/plain', 'text/html', 'image/png']
const PREFIX = 'web '

const asDataUrl = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('Unreadable picture'))
    reader.readAsDataURL(blob)
  })

async function asPng(dataUrl: string): Promise<Blob> {
  // The type comes from the data URL, not from the record's key: `data:image/jpeg;base64,…` gives
  // `image/jpeg` and is redrawn as PNG below.
  const [, type = '', data = ''] = /^data:([\w/+.-]+);base64,(.*)$/s.exec(dataUrl) ?? []
  const blob = new Blob([bytesOfBase64(data)], { type })
  if (type === 'image/png') return blob
  const bitmap = await createImageBitmap(blob)
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
  canvas.getContext('2d')?.drawImage(bitmap, 0, 0)
  return canvas.convertToBlob({ type: 'image/png' })
}

/** Every format on the system's clipboard as text, pictures as data URLs. */
export async function readClipboard(): Promise<Record<string, string>> {
  const found: Record<string, string> = {}
  for (const item of await navigator.clipboard.read())
    for (const type of item.types) {
      const blob = await item.getType(type)
      // When several items offer the same format, the last one read stays.
      found[type.replace(PREFIX, '')] = type === 'image/png' ? await asDataUrl(blob) : await blob.text()
    }
  return found
}

export async function writeClipboard(formats: Record<string, string>): Promise<void> {
  const blobs = Object.entries(formats).map(([type, content]) => {
    const name = COMMON.includes(type) ? type : PREFIX + type
    // The picture is passed on as a promise, which `ClipboardItem` accepts, so `write` is called
    // without waiting for the conversion.
    return [name, type === 'image/png' ? asPng(content) : new Blob([content], { type })] as const
  })
  await navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))])
}
