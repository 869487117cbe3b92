/*
 * Lists the texts of the host's own dialogs, translates them all at once into one record, and
 * fills names into them. The untranslated text is itself the key, and both the type `HostText` and
 * the check at run time come from the one list.
 */
import { phrase, type Translate } from '@/configs/i18n'

const TEXTS = [
  phrase('"{name}" already exists. Do you want to replace it?'),
  phrase('"{name}" is a folder.'),
  phrase('Cancel'),
  phrase('Choose'),
  phrase('Choose a Folder'),
  phrase('Computer'),
  phrase('Desktop'),
  phrase('Documents'),
  phrase('Downloads'),
  phrase('File type'),
  phrase('Files'),
  phrase('Folder'),
  phrase('Home'),
  phrase('Modified'),
  phrase('Name'),
  phrase('Name of the new folder'),
  phrase('New Folder'),
  phrase('New folder'),
  phrase('Nothing to choose here'),
  phrase('OK'),
  phrase('Open'),
  phrase('Parent folder'),
  phrase('Places'),
  phrase('Replace'),
  phrase('Replacing it overwrites what the file holds now.'),
  phrase('Save'),
  phrase('Save As'),
  phrase('Size'),
  phrase('The folder could not be made.'),
  phrase('There is no file "{name}" here.'),
  phrase('There is no folder "{name}" here.'),
  phrase('This folder cannot be opened.'),
] as const

type HostText = (typeof TEXTS)[number]

/**
 * The list is widened to plain strings, because `includes` on the narrow type would not accept an
 * arbitrary text.
 */
export const isHostText = (text: string): text is HostText => (TEXTS as readonly string[]).includes(text)

/** The texts of the host's own dialogs, in the language of the program. */
export type HostTexts = Record<HostText, string>

export const translateTexts = (t: Translate): HostTexts =>
  Object.fromEntries(TEXTS.map((text) => [text, t(text)])) as HostTexts

/** Gives a text with a file's name filled in. */
export type Say = (text: HostText, name?: string) => string

/**
 * The name is given as a function because `replace` reads patterns such as `$&` in a replacement
 * text, and a file's name may contain them.
 */
export const speaker =
  (texts: HostTexts): Say =>
  (text, name = '') =>
    texts[text].replace('{name}', () => name)
