import { watch } from 'vue'
import { spokenLanguage } from '@/configs/i18nPage'

/** Names the interface's language to the browser, which finds its letter shapes and its direction by it. */
export function followLanguage(): void {
  watch(
    spokenLanguage,
    (language) => {
      document.documentElement.lang = language
      document.documentElement.dir = language === 'ar' ? 'rtl' : 'ltr'
    },
    { immediate: true, flush: 'sync' },
  )
}
