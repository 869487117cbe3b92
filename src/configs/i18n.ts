/** The interface's languages, in the order in which they are offered. */
export const availableLocales = [
  'en',
  'fr',
  'pt',
  'ar',
  'es',
  'lt',
  'de',
  'el-GR',
  'it',
  'pl',
  'ru',
  'ja',
  'bg',
  'zh-Hans-CN',
] as const
export type Locale = (typeof availableLocales)[number]

/** Every language under its own name, whatever language is spoken. */
export const localesTranslated: Record<Locale, string> = {
  ar: 'العربية (Arabic)',
  bg: 'Български (Bulgarian)',
  de: 'Deutsch (German)',
  'el-GR': 'Ελληνικά (Greek)',
  en: 'English (US)',
  es: 'Español (Spanish)',
  lt: 'Lietuvių (Lithuanian)',
  fr: 'Français (French)',
  it: 'Italiano (Italian)',
  ja: '日本語 (Japanese)',
  pl: 'Polski (Polish)',
  pt: 'Português (Portuguese)',
  ru: 'Русский (Russian)',
  'zh-Hans-CN': '简体中文 (Chinese Simplified)',
}

export type Values = Record<string, string | number>
/** Translates an English text and fills its {placeholders}. */
export type Translate = (text: string, values?: Values) => string

/** Marks an English text that is translated where it is shown. */
export const phrase = <T extends string>(text: T): T => text

/** The offered language that a code comes nearest to: "zh-Hans" finds "zh-Hans-CN", "de-AT" finds "de". */
export function nearestLocale(code: string): Locale {
  const parts = code.toLowerCase().split('-')
  for (let length = parts.length; length > 0; length--) {
    const start = parts.slice(0, length).join('-')
    const found = availableLocales.find((locale) => `${locale.toLowerCase()}-`.startsWith(`${start}-`))
    if (found) return found
  }
  return 'en'
}

type TranslationRecord = { id?: unknown; content?: unknown } | null

/** Texts by their English wording. */
function transformTranslations(records: readonly TranslationRecord[]): Map<string, string> {
  const table = new Map<string, string>()
  for (const record of records)
    if (typeof record?.id === 'string' && typeof record.content === 'string')
      table.set(record.id, record.content)
  return table
}

const fill = (text: string, values: Values): string =>
  text.replace(/\{\{\s*(\w+)\s*\}\}|\{(\w+)\}/g, (whole, double?: string, single?: string) => {
    const name = double ?? single ?? ''
    return Object.hasOwn(values, name) ? String(values[name]) : whole
  })

/**
 * Texts are looked up by their English wording as the code has it; an installation may word them otherwise in the
 * English table too, which also stands in for what another language lacks. `readFile` gives the text of a locale's file; each
 * is read once, when it is first spoken.
 */
export function createTranslator(readFile: (locale: Locale) => string | null | undefined) {
  /** A file that is damaged or missing leaves its language to the English texts. */
  const readTranslation = (locale: Locale): TranslationRecord[] => {
    try {
      const records: unknown = JSON.parse(readFile(locale) ?? '')
      return Array.isArray(records) ? records : []
    } catch {
      return []
    }
  }
  const localeResources = new Map<Locale, Map<string, string>>()
  const table = (locale: Locale) => {
    let known = localeResources.get(locale)
    if (!known) localeResources.set(locale, (known = transformTranslations(readTranslation(locale))))
    return known
  }

  return (language: string, text: string, values?: Values): string => {
    const locale = nearestLocale(language)
    const found =
      (Object.hasOwn(localesTranslated, text) ? localesTranslated[text as Locale] : undefined) ??
      table(locale).get(text) ??
      table('en').get(text) ??
      text
    return values ? fill(found, values) : found
  }
}
