/*
 * Gives the core its translator, whose current language is held in a closure shared by `t`,
 * `language` and `changeLanguage`. Texts come from the translation files in the resources folder.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createTranslator, readTextTable, type Locale, type TextTable, type Translate } from '@/configs/i18n'

export interface CoreTranslator {
  readonly language: string
  /** Translates an English text of the core's menus and boxes. */
  readonly t: Translate
  changeLanguage(locale: string): void
  /** What this installation words otherwise in English than the program does. */
  rewordedTexts(): [text: string, wording: string][]
}

export function createCoreTranslator(
  resourcesFolder: string,
  onChange: (locale: string) => void,
): CoreTranslator {
  let language = 'en'
  const readTranslationFromDisk = (locale: Locale): TextTable => {
    try {
      return readTextTable(readFileSync(join(resourcesFolder, 'locales', locale, 'translation.json'), 'utf8'))
    } catch {
      // An unreadable or malformed file counts as an empty table, so a missing language does not
      // throw.
      return new Map()
    }
  }
  // Filled at the first call and kept; entries whose wording equals their text are left out.
  let reworded: [string, string][] | undefined
  const rewordedTexts = () =>
    (reworded ??= [...readTranslationFromDisk('en')].filter(([text, wording]) => wording !== text))
  const translate = createTranslator((locale) =>
    locale === 'en' ? new Map(rewordedTexts()) : readTranslationFromDisk(locale),
  )
  return {
    get language() {
      return language
    },
    t: (text, values) => translate(language, text, values),
    changeLanguage(locale) {
      // Set before the callback runs, so that texts translated inside `onChange` already use the
      // new language.
      language = locale
      onChange(locale)
    },
    rewordedTexts,
  }
}
