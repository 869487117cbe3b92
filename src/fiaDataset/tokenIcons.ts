import { catalogue, tabGroups } from '@/model/icons/catalogue'
import type { IconRecord, IconTabGroup } from '@/model/icons/iconRecord'
import type { Format } from '@/model/types'
import { tokensIn } from './tags'

interface Sign {
  icon: IconRecord
  tokens: string[]
}

const signs = new Map<IconTabGroup['class'], Sign[]>()

/** The signs that the palette offers in a format, those of its own discipline first. */
function signsFor(format: Format): Sign[] {
  const discipline = format === 'road_rally' ? 'road_rally' : 'cross_country'
  let known = signs.get(discipline)
  if (known) return known
  const tabs = [discipline, undefined].flatMap((wanted) => tabGroups.filter((tab) => tab.class === wanted))
  known = tabs
    .flatMap((tab) => tab.icons.flatMap(({ id }) => catalogue.findById(id) ?? []))
    .filter(({ disabled }) => !disabled)
    .map((icon) => ({ icon, tokens: tokensIn(icon.gpx_tags ?? '') }))
    .filter(({ tokens }) => tokens.length)
  signs.set(discipline, known)
  return known
}

/**
 * The control marker of a waypoint with these tokens, and those that it accounts for. Some markers have two:
 * the start of a neutralisation with a speed limit is one marker, not two. A road rally prints no markers, and
 * has signs of its own for its controls.
 */
export function markerFor(tokens: readonly string[], format: Format): Sign | undefined {
  const isOwnSign = (token: string) =>
    format === 'road_rally' && signsFor(format).some((sign) => sign.tokens.includes(token))
  let best: Sign | undefined
  for (const token of tokens) {
    if (isOwnSign(token)) continue
    const icon = catalogue.findControl(token)
    const named = icon ? [{ icon, tokens: [token] }] : []
    const saying = signsFor('cross_country').filter(
      (sign) =>
        sign.icon.position === 'wpm' &&
        sign.tokens.includes(token) &&
        sign.tokens.every((each) => tokens.includes(each)),
    )
    for (const sign of [...named, ...saying]) if (sign.tokens.length > (best?.tokens.length ?? 0)) best = sign
  }
  return best
}

/** The sign for a token in the notes; `value` is the level or the speed that the note states beside it. */
export function noteSignFor(
  token: string,
  value: number | undefined,
  format: Format,
): IconRecord | undefined {
  const saying = signsFor(format).filter(({ tokens }) => tokens.includes(token))
  const exact = saying.find(({ icon }) => icon.gpx_tags!.includes(`<${token}>${value}<`))
  // The first speed of the catalogue is not just any speed.
  if (exact || token === 'speed') return exact?.icon
  return saying[0]?.icon ?? catalogue.findByTag(token)
}
