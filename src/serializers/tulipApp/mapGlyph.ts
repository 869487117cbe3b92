/*
 * Finds what stands for a glyph's name. Distances are told by their pattern first and become text;
 * other names go through a chain of lookups in which the first icon found wins, and a name that
 * none knows is handed back as text.
 */
import { catalogue } from '@/model/icons/catalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import { GLYPH_ICON_NAME_MAP, GLYPH_ICON_SRC_MAP, LEGACY_GLYPH_ALIASES } from './glyphNames'

/** What stands for a glyph: an icon, a distance that is written out, or the glyph's own name. */
type MappedGlyph =
  { kind: 'icon'; icon: IconRecord } | { kind: 'distance'; text: string } | { kind: 'unmapped'; text: string }

const DISTANCE_GLYPH_RE = /^distance(\d+)$/i
const SPEED_GLYPH_RE = /^speed-(\d+)(-end)?$/i

export function mapGlyph(glyphName: string): MappedGlyph {
  const name = glyphName.trim()
  const distance = DISTANCE_GLYPH_RE.exec(name)
  // `Number` drops leading zeros: "Distance050" gives "50m". Without digits the pattern does not
  // match.
  if (distance) return { kind: 'distance', text: `${Number(distance[1])}m` }
  const icon = speedSign(name) ?? listedIcon(name) ?? renamedIcon(name) ?? spelledOut(name)
  return icon ? { kind: 'icon', icon } : { kind: 'unmapped', text: name }
}

function speedSign(name: string): IconRecord | undefined {
  const [, limit, end] = SPEED_GLYPH_RE.exec(name) ?? []
  // "speed-50-end" looks for "End Speed Limit 50".
  return limit ? catalogue.findByName(`${end ? 'End ' : ''}Speed Limit ${Number(limit)}`) : undefined
}

/**
 * The exact spelling goes first; a key with capitals is found by that alone.
 */
const inAnyCase = (names: ReadonlyMap<string, string>, name: string) =>
  names.get(name) ?? names.get(name.toLowerCase())

function listedIcon(name: string): IconRecord | undefined {
  const picture = catalogue.findByProp('src', inAnyCase(GLYPH_ICON_SRC_MAP, name) ?? '')
  // A disabled picture is passed over in favour of the list of names.
  if (picture && !picture.disabled) return picture
  return catalogue.findByName(inAnyCase(GLYPH_ICON_NAME_MAP, name) ?? '')
}

function renamedIcon(name: string): IconRecord | undefined {
  const current = inAnyCase(LEGACY_GLYPH_ALIASES, name)
  // An alias is followed once only, so aliases that name each other cannot loop.
  return current === undefined ? undefined : (listedIcon(current) ?? spelledOut(current))
}

/** Many glyphs are called what the icon is called. */
const spelledOut = (name: string) => catalogue.findByName(name.replaceAll('-', ' '))
