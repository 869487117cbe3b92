/** What a file name cannot hold on one system or another. */
const FORBIDDEN = /[/?<>\\:*|"\u0000-\u001f\u0080-\u009f]/g
const MOST_BYTES = 255

function cutToBytes(text: string, most: number): string {
  const bytes = new TextEncoder().encode(text)
  if (bytes.length <= most) return text
  return new TextDecoder().decode(bytes.subarray(0, most)).replace(/\ufffd+$/, '')
}

/**
 * The name of the copy that is made of a roadbook's file when it is opened. A long one loses the end of the
 * file's own name: without the time each copy would replace the one before.
 */
export function backupName(stem: string, ending: string, saved: Date): string {
  const [before, after] = ['Backup of ', ` as saved on ${saved.toString()}${ending}`]
  const room = MOST_BYTES - new TextEncoder().encode(before + after).length
  const name = before + cutToBytes(stem, room) + after
  return name
    .replace(FORBIDDEN, '')
    .replace(/[. ]+$/, '')
    .replace(/\s+/g, '_')
}
