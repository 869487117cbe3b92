import type { Format } from '@/model/types'
import { getEventType } from '../itinerary/eventType'
import { isFinishIcon, meaningOf, type RowIcon } from './waypointIcons'

/** How long a control takes: seconds of a cross-country stop, the hold of a zone, or a whole stage. */
export type TimeProperty = 'stop' | 'hold' | 'stage'

/** A time control has a target time of its own, whatever its options hold. */
function takesHold(icon: RowIcon): boolean {
  const { timecontrol, dt, dn, takesTime } = meaningOf(icon)
  if (timecontrol) return false
  return icon.options?.time !== undefined || icon.type === 'dt' || icon.type === 'sn' || dt || dn || takesTime
}

export function timeProperties(icon: RowIcon, format: Format | undefined): TimeProperty[] {
  const isCrossCountry = getEventType(format) === 'CrossCountry'
  const properties: TimeProperty[] = []
  if (isCrossCountry && meaningOf(icon).stop) properties.push('stop')
  else if (takesHold(icon)) properties.push('hold')
  if (!isCrossCountry && isFinishIcon(icon)) properties.push('stage')
  return properties
}

/** Metres. */
export const RADIUS_MAX = 3000

export function isRadius(value: unknown): boolean {
  const text = String(value ?? '').trim()
  return text !== '' && Number(text) >= 0 && Number(text) <= RADIUS_MAX
}

/** A control opens no nearer than it is validated. */
export function withOpenAroundClear<T extends { open?: unknown; clear?: unknown }>(options: T): T {
  const { open, clear } = options
  const isInside = isRadius(clear) && Number.parseFloat(String(open)) < Number(clear)
  return isInside ? { ...options, open: clear } : options
}
