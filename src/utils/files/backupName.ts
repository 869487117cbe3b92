/** What a file name cannot hold on one system or another. */
const FORBIDDEN = /[/?<>\\:*|"\u0000-\u001f\u0080-\u009f]/g
const MOST_BYTES = 255

function cutToBytes(text: string): string {
  const bytes = new TextEncoder().encode(text)
  if (bytes.length <= MOST_BYTES) return text
  return new TextDecoder().decode(bytes.subarray(0, MOST_BYTES)).replace(/\ufffd+$/, '')
}

/** The name of the copy that is made of a roadbook's file when it is opened. */
export function backupName(stem: string, ending: string, saved: Date): string {
  const name = `Backup of ${stem} as saved on ${saved.toString()}${ending}`
  const safe = name.replace(FORBIDDEN, '').replace(/[. ]+$/, '')
  return cutToBytes(safe).replace(/\s+/g, '_')
}
