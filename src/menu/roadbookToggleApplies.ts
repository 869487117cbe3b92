import type { Format } from '@/model/types'

/** The display switches that do something in some formats only. */
const APPLIES: Record<string, (format: Format) => boolean> = {
  'roadbook-show-cap': (format) => format === 'cross_country',
  'roadbook-show-gps': (format) => format === 'cross_country',
  'roadbook-show-wpm-details': (format) => format !== 'road_rally',
  'roadbook-show-wpm-ordinals': (format) => format !== 'road_rally',
}

/** Whether the Roadbook menu offers a display switch for roadbooks of a format. */
export const roadbookToggleApplies = (menuId: string, format: Format = 'cross_country'): boolean =>
  APPLIES[menuId]?.(format) ?? true
