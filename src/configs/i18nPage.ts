import { ref } from 'vue'
import { platform } from '@/api/platformAPI'
import { createTranslator, formFor, readTextTable, type Translate } from './i18n'

const translate = createTranslator((locale) =>
  locale === 'en'
    ? new Map(platform.app.rewordedTexts)
    : readTextTable(platform.app.readResourceSync('locales', `${locale}/translation.json`)),
)

/** The language that the page speaks; views that use `t` follow it. */
export const spokenLanguage = ref('en')

/** Translates an English text into the interface's language. */
export const t: Translate = (text, values) => translate(spokenLanguage.value, text, values)

/** A number with what it counts, whose forms stand in one text: `phrase('waypoint|waypoints')`. */
export const counted = (count: number, forms: string): string =>
  `${count} ${formFor(count, t(forms), spokenLanguage.value)}`

/** A translator for one language, such as that of the roadbook's printed texts. */
export const translatorFor =
  (language: string): Translate =>
  (text, values) =>
    translate(language, text, values)
