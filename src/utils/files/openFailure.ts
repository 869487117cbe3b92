import type { Translate } from '@/configs/i18n'

/** Why a file did not open, as far as its user can do something about it. */
export type OpenFailure =
  | { kind: 'not-allowed'; folder: string }
  | { kind: 'not-found'; path: string }
  | { kind: 'no-permission'; path: string }
  | { kind: 'unreadable'; detail: string }

const DETAIL_LENGTH = 200

/** What went wrong in the system's own words, without those of the way from the core to the page. */
export function reasonOf(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error ?? '')
  return message.replace(/^Error invoking remote method '[^']*': /, '').replace(/^Error: /, '')
}

/** Without a path, the one that the error names is taken. */
export function classifyOpenFailure(error: unknown, path?: string): OpenFailure {
  const message = reasonOf(error)
  const place = path || (/Path "([^"]*)"/.exec(message) ?? /ENOENT.*?'([^']*)'/.exec(message))?.[1] || ''
  if (/outside the allowed directories/i.test(message)) {
    const end = Math.max(place.lastIndexOf('/'), place.lastIndexOf('\\'))
    return { kind: 'not-allowed', folder: end > 0 ? place.slice(0, end) : place }
  }
  if (/\bENOENT\b/.test(message)) return { kind: 'not-found', path: place }
  if (/\b(EACCES|EPERM)\b/.test(message)) return { kind: 'no-permission', path: place }
  return { kind: 'unreadable', detail: message.slice(0, DETAIL_LENGTH) }
}

export function openFailureText(failure: OpenFailure, t: Translate): string {
  switch (failure.kind) {
    case 'not-allowed':
      return t('Velmora is not allowed to read files in {{folder}}.', { folder: failure.folder })
    case 'not-found':
      return t('File not found: {{path}}', { path: failure.path })
    case 'no-permission':
      return t('Permission denied reading {{path}}.', { path: failure.path })
    case 'unreadable': {
      const text = t('Failed to Open File. The File May Be Corrupted or in an Unsupported Format.')
      return failure.detail ? `${text} (${failure.detail})` : text
    }
  }
}
