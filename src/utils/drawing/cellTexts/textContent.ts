import type { EtMarker, TextElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { headingText } from '@/utils/route/distanceTexts'
import { initialBearing } from '@/utils/route/track/greatCircle'
import { distanceText, wayToNext, type CellContext } from './cellContext'
import { controlText, distanceToNext, isControlTag, isTakenOver, MISSING_DISTANCE } from './controlTexts'

const UNKNOWN = '---'

/** What a text element reads: typed by its author, or worked out from the waypoint. */
export function textContent(element: TextElement, context: CellContext): string {
  const { waypoint } = context
  const { smartTag } = element
  // Null in some files, as any stored field can be.
  const src = element.src ?? ''
  if (isControlTag(smartTag))
    return isTakenOver(waypoint, smartTag) ? element.text : controlText(smartTag, context)
  if (knowsDistance(element, context) || isMissing(element, context))
    return distanceToNext(wayToNext(context) ?? 0, context)
  if (element.capStatic) return element.text
  if (src.includes('${cap}')) return src.replace('${cap}', heading(element, context))
  if (src.includes('${et_distance_cap}')) {
    const value = markerOf(element, waypoint)?.heading
    return src.replace('${et_distance_cap}', value === undefined ? UNKNOWN : value.toFixed(0))
  }
  if (src.includes('${et_distance}'))
    return src.replace('${et_distance}', markerOf(element, waypoint)?.distance ?? UNKNOWN)
  if (src.includes('${tsd}')) return src.replace('${tsd}', toHHMMSS(waypoint.t_tsdSeconds ?? 0))
  if (src.includes('${distance_to_next}')) {
    const distance = wayToNext(context)
    const value = distance === undefined ? '(0,00)' : `(${distanceText(distance, context)})`
    return src.replace('${distance_to_next}', value).replace('.', ',')
  }
  return element.text ?? ''
}

/** A distance still to be filled in, whatever was stored while there was a next row. */
const isMissing = ({ smartTag, color }: TextElement, { waypoint }: CellContext): boolean =>
  smartTag === 'distance_to_next' && color === MISSING_DISTANCE && !isTakenOver(waypoint, smartTag)

/** After the last control there is no distance yet, until the roadbook goes on or its author types one. */
export const knowsDistance = ({ smartTag }: TextElement, { waypoint, next }: CellContext): boolean =>
  smartTag === 'distance_to_next' && next !== undefined && !isTakenOver(waypoint, smartTag)

export function toHHMMSS(value: number): string {
  // Sums such as 287.99999999999997 would lose a second.
  const seconds = Number(value.toFixed(6))
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
  return parts.map((part) => String(Math.floor(part)).padStart(2, '0')).join(':')
}

/** True for headings, which stand right-aligned on their box with a small letter after the number. */
export function isHeading({ capStatic, src, smartTag }: TextElement): boolean {
  if (isControlTag(smartTag)) return false
  return capStatic === true || /\$\{(cap|et_distance_cap)\}/.test(src ?? '')
}

function heading(element: TextElement, { waypoint, next }: CellContext): string {
  const computed = element.cap_type === 'cap_calc' || element.cap_type === 'cap_avg'
  if (computed && element.recalculate) return next ? bearing(waypoint, next).toFixed(0) : '0'
  return headingText(waypoint)
}

function markerOf({ etDistanceIndex }: TextElement, waypoint: Waypoint): EtMarker | undefined {
  return waypoint.etDistanceMarkers?.find((marker) => marker.index === etDistanceIndex)
}

/** From 0 up to, not including, 360. */
const bearing = (from: Waypoint, to: Waypoint): number =>
  (initialBearing(from.lat, from.lon, to.lat, to.lon) + 360) % 360
