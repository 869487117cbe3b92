import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { createTranslator, type Locale, type Translate } from '@/configs/i18n'

export interface CoreTranslator {
  readonly language: string
  /** Translates an English text of the core's menus and boxes. */
  readonly t: Translate
  changeLanguage(locale: string): void
}

export function createCoreTranslator(
  resourcesFolder: string,
  onChange: (locale: string) => void,
): CoreTranslator {
  let language = 'en'
  const readTranslationFromDisk = (locale: Locale): string | null => {
    try {
      return readFileSync(join(resourcesFolder, 'locales', locale, 'translation.json'), 'utf8')
    } catch {
      return null
    }
  }
  const translate = createTranslator(readTranslationFromDisk)
  return {
    get language() {
      return language
    },
    t: (text, values) => translate(language, text, values),
    changeLanguage(locale) {
      language = locale
      onChange(locale)
    },
  }
}
