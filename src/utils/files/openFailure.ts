import { reasonOf } from '../data/reasonOf'
import { phrase } from '@/configs/i18n'
import type { Translate } from '@/configs/i18n'

/** Why a file did not open, as far as its user can do something about it. */
export type OpenFailure =
  | { kind: 'not-allowed'; folder: string }
  | { kind: 'not-found'; path: string }
  | { kind: 'no-permission'; path: string }
  | { kind: 'no-section'; name: string }
  | { kind: 'unreadable'; detail: string }

/** A file that another one needs cannot be read. */
export class UnreadableSection extends Error {
  constructor(readonly section: string) {
    super(`Could not read section file "${section}" from the RiverNotes workspace`)
  }
}

const DETAIL_LENGTH = 200

/** What the system's codes mean to somebody who wants to write a file, or to read one. */
const CODES: ReadonlyMap<string, string> = new Map([
  ['ENOSPC', phrase('The disk is full.')],
  ['EDQUOT', phrase('The disk is full.')],
  ['EACCES', phrase('You may not write there.')],
  ['EPERM', phrase('You may not write there.')],
  ['EROFS', phrase('Nothing can be written to this disk.')],
  ['ENOENT', phrase('The folder is no longer there.')],
  ['ENOTDIR', phrase('The folder is no longer there.')],
  ['EISDIR', phrase('This is the name of a folder.')],
  ['EEXIST', phrase('This name is taken.')],
  ['EBUSY', phrase('Another program is using the file.')],
  ['ENAMETOOLONG', phrase('The name is too long.')],
  ['EIO', phrase('The disk is damaged or was taken out.')],
])

/** The program keeps its hands off the system's own folders. */
const REFUSED = /outside the allowed directories/i

function inWords(reason: string, t: Translate): string {
  const code = REFUSED.test(reason) ? 'EACCES' : /^E[A-Z]+\b/.exec(reason)?.[0]
  return t(CODES.get(code ?? '') ?? reason)
}

/** Why a file could not be written, in words. */
export const writeFailureText = (error: unknown, t: Translate): string => inWords(reasonOf(error), t)

/** Without a path, the one that the error names is taken. */
export function classifyOpenFailure(error: unknown, path?: string): OpenFailure {
  if (error instanceof UnreadableSection) return { kind: 'no-section', name: error.section }
  const message = reasonOf(error)
  const place = path || (/Path "([^"]*)"/.exec(message) ?? /ENOENT.*?'([^']*)'/.exec(message))?.[1] || ''
  if (REFUSED.test(message)) {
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
    case 'no-section':
      return t('Could Not Read Section File "{{name}}" from the RiverNotes Workspace', { name: failure.name })
    case 'unreadable': {
      const text = t('Failed to Open File. The File May Be Corrupted or in an Unsupported Format.')
      return failure.detail ? `${text} (${inWords(failure.detail, t)})` : text
    }
  }
}
