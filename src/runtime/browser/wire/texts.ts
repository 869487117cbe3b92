import type { Translate } from '@/configs/i18n'

const TEXTS = [
  '"{name}" already exists. Do you want to replace it?',
  '"{name}" is a folder.',
  'Cancel',
  'Choose',
  'Choose a Folder',
  'Computer',
  'Desktop',
  'Documents',
  'Downloads',
  'File type',
  'Files',
  'Folder',
  'Home',
  'Modified',
  'Name',
  'Name of the new folder',
  'New Folder',
  'New folder',
  'Nothing to choose here',
  'OK',
  'Open',
  'Parent folder',
  'Places',
  'Replace',
  'Replacing it overwrites what the file holds now.',
  'Save',
  'Save As',
  'Size',
  'The folder could not be made.',
  'There is no file "{name}" here.',
  'There is no folder "{name}" here.',
  'This folder cannot be opened.',
] as const

type HostText = (typeof TEXTS)[number]

export const isHostText = (text: string): text is HostText => (TEXTS as readonly string[]).includes(text)

/** The texts of the host's own dialogs, in the language of the program. */
export type HostTexts = Record<HostText, string>

export const translateTexts = (t: Translate): HostTexts =>
  Object.fromEntries(TEXTS.map((text) => [text, t(text)])) as HostTexts

/** Gives a text with a file's name filled in. */
export type Say = (text: HostText, name?: string) => string

export const speaker =
  (texts: HostTexts): Say =>
  (text, name = '') =>
    texts[text].replace('{name}', () => name)
