import type { Translate } from '@/configs/i18n'

export interface RecalculationContext {
  translate: Translate
  /** The build-time switch; off, the itinerary's warnings are not kept. */
  organizerSuite: boolean
}
