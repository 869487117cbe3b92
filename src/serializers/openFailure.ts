/** Why a file did not open, with what the message to the user names. */
export type OpenFailure =
  | { kind: 'not-allowed'; folder: string }
  | { kind: 'not-found'; path: string }
  | { kind: 'no-permission'; path: string }
  | { kind: 'unreadable'; detail: string }

const MAX_DETAIL_LENGTH = 200

function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure ?? '')
}

function pathIn(message: string): string {
  return /Path "([^"]*)"/.exec(message)?.[1] ?? /ENOENT[^']*'([^']*)'/.exec(message)?.[1] ?? ''
}

/** A path at the root, or without a folder, stays whole. */
function folderOf(path: string): string {
  const end = Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\'))
  return end > 0 ? path.slice(0, end) : path
}

/** Sorts what went wrong while a file was opened; `path` is the file's, where the caller knows it. */
export function classifyOpenFailure(failure: unknown, path?: string): OpenFailure {
  const message = messageOf(failure)
  const location = path || pathIn(message)
  if (/outside the allowed directories/i.test(message))
    return { kind: 'not-allowed', folder: folderOf(location) }
  if (/\bENOENT\b/.test(message)) return { kind: 'not-found', path: location }
  if (/\b(EACCES|EPERM)\b/.test(message)) return { kind: 'no-permission', path: location }
  const detail = message.replace(/^Error invoking remote method '[^']*': /, '').replace(/^Error: /, '')
  return { kind: 'unreadable', detail: detail.slice(0, MAX_DETAIL_LENGTH) }
}
