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

/**
 * Marks an English text that is translated where it is shown. Behind "##" may stand which of its meanings is meant,
 * as in "Stop##recording": other languages have a word for each.
 */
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
export type TextTable = ReadonlyMap<string, string>

/** The texts of a locale's file. One that is damaged or missing leaves its language to the English texts. */
export function readTextTable(file: string | null | undefined): TextTable {
  const table = new Map<string, string>()
  try {
    const records = JSON.parse(file ?? '') as TranslationRecord[]
    for (const record of Array.isArray(records) ? records : [])
      if (typeof record?.id === 'string' && typeof record.content === 'string')
        table.set(record.id, record.content)
  } catch {
    // No table.
  }
  return table
}

const PLURALS = ['zero', 'one', 'two', 'few', 'many', 'other'] as const

/**
 * The form of a text that a number asks for. The text holds all that its language has, parted by "|" and in the order
 * above: "waypoint|waypoints".
 */
export function formFor(count: number, forms: string, language: string): string {
  const rules = new Intl.PluralRules(language)
  const { pluralCategories } = rules.resolvedOptions()
  const own = PLURALS.filter((category) => pluralCategories.includes(category))
  const texts = forms.split('|')
  return texts[own.indexOf(rules.select(count))] ?? texts.at(-1)!
}

const fill = (text: string, values: Values): string =>
  text.replace(/\{\{\s*(\w+)\s*\}\}|\{(\w+)\}/g, (whole, double?: string, single?: string) => {
    const name = double ?? single ?? ''
    return Object.hasOwn(values, name) ? String(values[name]) : whole
  })

/**
 * Texts are looked up by their English wording as the code has it; an installation may word them otherwise in the
 * English table too, which also stands in for what another language lacks. Each table is read once, when it is first
 * needed.
 */
export function createTranslator(readTable: (locale: Locale) => TextTable) {
  const tables = new Map<Locale, TextTable>()
  const table = (locale: Locale) => {
    let known = tables.get(locale)
    if (!known) tables.set(locale, (known = readTable(locale)))
    return known
  }

  return (language: string, text: string, values?: Values): string => {
    const locale = nearestLocale(language)
    const found =
      (Object.hasOwn(localesTranslated, text) ? localesTranslated[text as Locale] : undefined) ??
      table(locale).get(text) ??
      table('en').get(text) ??
      text.replace(/##.*$/, '')
    return values ? fill(found, values) : found
  }
}
