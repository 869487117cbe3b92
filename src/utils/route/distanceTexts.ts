import { KM_PER_MILE, MILES_PER_KM } from '@/constants'
import type { HundredthsStyle, RouteSettings, SectionHeader, Units, Waypoint } from '@/model/types'
import { printedAhead, printedPartial } from '@/utils/route/printedPartial'

const UNKNOWN = '---'

/**
 * A distance without its thousands, for which a row has no room. It is rounded first, so that
 * 999.996 reads "0,00" and not "1000,00".
 */
export function boxDistance(distance: number, decimals: number): string {
  return (Number(distance.toFixed(decimals)) % 1000).toFixed(decimals).replace('.', ',')
}

/** The heading of the way on, as it is printed. Where the route ends there is none. */
export const headingText = ({ t_cap = -1 }: Pick<Waypoint, 't_cap'>): string =>
  t_cap < 0 ? UNKNOWN : t_cap.toFixed(0)

/** The unit in which a roadbook measures. */
export const unitShort = (units: Units | undefined): 'mi' | 'km' => (units === 'statute' ? 'mi' : 'km')

/** Road rallies may count to the metre. */
export const roadRallyDecimals = (style: HundredthsStyle): number => (style === 'thousandths' ? 3 : 2)

/** The length of a road rally's section or stage that this waypoint opens; empty for none. */
export function sectionLengthText(
  length: number | undefined,
  { units, hundredthsStyle }: RouteSettings,
  opening?: Waypoint,
): string {
  const decimals = roadRallyDecimals(hundredthsStyle)
  const printed = printedAhead(opening, length, decimals)
  return printed ? `${printed.toFixed(decimals)} ${unitShort(units)}` : ''
}

export function sectionSpeedText({ t_average: speed }: SectionHeader, { units }: RouteSettings): string {
  if (!speed || !Number.isFinite(speed)) return ''
  return `${speed.toFixed(2)} ${units === 'statute' ? 'mph' : 'kph'}`
}

/** A cross-country total: its last decimal is a text of its own, drawn as the roadbook's setting says. */
export function totalTexts(
  total: number | undefined,
  style: HundredthsStyle,
): { main: string; hundredths: string } {
  if (total === undefined) return { main: UNKNOWN, hundredths: '' }
  if (style === 'off') return { main: boxDistance(total, 1), hundredths: '' }
  const text = boxDistance(total, 2)
  return { main: text.slice(0, -1), hundredths: text.slice(-1) }
}

/** A cross-country partial distance. */
export function partialText({ t_distance, t_partialDistance }: Waypoint): string {
  const partial = printedPartial(t_distance, t_partialDistance, 2)
  if (partial === undefined) return UNKNOWN
  return boxDistance(partial, partial % 1000 >= 100 ? 1 : 2)
}

/** A distance in the unit that the roadbook does not measure in. */
export function inOtherUnit(distance: number, { units }: RouteSettings): number {
  return distance * (units === 'statute' ? KM_PER_MILE : MILES_PER_KM)
}

/** The total in the other unit, such as "6.21 mi". */
export function alternateText(total: number | undefined, settings: RouteSettings): string {
  if (total === undefined) return ''
  const decimals = { off: 1, thousandths: 3, on: 2, outline: 2 }[settings.hundredthsStyle] ?? 2
  const distance = boxDistance(inOtherUnit(total, settings), decimals).replace(',', '.')
  return `${distance} ${settings.units === 'statute' ? 'km' : 'mi'}`
}
