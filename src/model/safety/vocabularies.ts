import { phrase } from '@/configs/i18n'
import type { SafetyAreaItem, SafetyCategory } from './types'

interface Named {
  id: string
  name: string
}

/** For whom an item is, as the planner groups and filters them. */
export const SafetyIconGroups: readonly { id: SafetyCategory; name: string }[] = [
  { id: 'safety', name: phrase('Safety Features') },
  { id: 'media', name: phrase('Media') },
]

/** A kind of area. Its colours are stored with every area that is drawn. */
export interface ZoneKindSpec extends Named {
  /** "#RRGGBBAA". */
  fill: string
  stroke: string
  category: SafetyCategory
}

/** In the order in which they are offered. */
export const ZONE_KINDS: readonly ZoneKindSpec[] = [
  {
    id: 'spectator',
    name: phrase('Spectator Area'),
    fill: '#00FF0040',
    stroke: '#00AA00',
    category: 'safety',
  },
  { id: 'no-go', name: phrase('No-Go Area'), fill: '#FF000040', stroke: '#CC0000', category: 'safety' },
  {
    id: 'spectator-parking',
    name: phrase('Spectator Parking'),
    fill: '#2F80ED40',
    stroke: '#1B5FBF',
    category: 'safety',
  },
  {
    id: 'officials-parking',
    name: phrase('Officials Parking'),
    fill: '#8A8F9A40',
    stroke: '#5B6270',
    category: 'safety',
  },
  { id: 'media', name: phrase('Media Zone'), fill: '#9B51E040', stroke: '#6F2DBD', category: 'media' },
  { id: 'service', name: phrase('Service Area'), fill: '#F2994A40', stroke: '#C4691A', category: 'safety' },
]

/** A kind of tape or fence. */
export interface TapeVariantSpec extends Named {
  color: string
  secondaryColor: string
  /** Dash and gap in multiples of the line's width. */
  dash: readonly [number, number]
  category: SafetyCategory
}

export const TAPE_VARIANTS: readonly TapeVariantSpec[] = [
  {
    id: 'red-white',
    name: phrase('Red/White Tape'),
    color: '#FF0000',
    secondaryColor: '#FFFFFF',
    dash: [2, 2],
    category: 'safety',
  },
  {
    id: 'green',
    name: phrase('Green Spectator Tape'),
    color: '#00AA00',
    secondaryColor: '#FFFFFF',
    dash: [2, 2],
    category: 'safety',
  },
  {
    id: 'orange-fence',
    name: phrase('Orange Mesh Fence'),
    color: '#F07A1B',
    secondaryColor: '#FFE2C2',
    dash: [0.6, 0.6],
    category: 'safety',
  },
  {
    id: 'steel-fence',
    name: phrase('Steel Fence'),
    color: '#4B5563',
    secondaryColor: '#D1D5DB',
    dash: [3, 0.8],
    category: 'safety',
  },
]

/** The ids are the words of the FIA dataset. */
export const TAPING_TYPES: readonly Named[] = [
  { id: 'standardTape', name: phrase('Standard Tape') },
  { id: 'ropeWrapped', name: phrase('Rope Wrapped') },
  { id: 'treeLineFirst', name: phrase('Tree Line (First)') },
  { id: 'treeLineSecond', name: phrase('Tree Line (Second)') },
  { id: 'plasticNetting', name: phrase('Plastic Netting') },
  { id: 'substantialBarrier', name: phrase('Substantial Barrier') },
]

export const BARRIER_TYPES: readonly Named[] = [
  { id: 'none', name: phrase('None') },
  { id: 'tapeOnly', name: phrase('Tape Only') },
  { id: 'rope', name: phrase('Rope') },
  { id: 'plasticNetting', name: phrase('Plastic Netting') },
  { id: 'solidBarrier', name: phrase('Solid Barrier') },
  { id: 'naturalBarrier', name: phrase('Natural Barrier') },
]

/** What the organiser must state about a spectator area, with the words for what is missing. */
export const SPECTATOR_AREA_REQUIRED = [
  { key: 'tapingRequirement', label: phrase('taping not stated') },
  { key: 'barrierRequirement', label: phrase('barrier not stated') },
] as const

/** The people of a post, in the order in which they are listed. */
export const MARSHAL_ROLE_ORDER: readonly string[] = [
  'post-chief',
  'stage-safety-officer',
  'steward',
  'radio-marshal',
  'medical-marshal',
  'media-marshal',
  'marshal-position',
]

/** The icons of people in tabards, who count as marshals. */
export const MARSHAL_ICON_IDS: ReadonlySet<string> = new Set(MARSHAL_ROLE_ORDER)

export const RADIO_POINT_ICON_IDS: ReadonlySet<string> = new Set(['radio-mandatory', 'radio-support'])

const byId = <T extends Named>(list: readonly T[], id: string | undefined): T | undefined =>
  list.find((row) => row.id === id)

/** Kinds and variants of other versions look like the first of ours. */
export const zoneKindSpec = (id?: string): ZoneKindSpec => byId(ZONE_KINDS, id) ?? ZONE_KINDS[0]!
export const tapeVariantSpec = (id?: string): TapeVariantSpec => byId(TAPE_VARIANTS, id) ?? TAPE_VARIANTS[0]!

export const polygonKind = ({ kind }: Pick<SafetyAreaItem, 'kind'>): string => zoneKindSpec(kind).id

export const tapingName = (id?: string): string => byId(TAPING_TYPES, id)?.name ?? ''
export const barrierName = (id?: string): string => byId(BARRIER_TYPES, id)?.name ?? ''

/** Whoever has no listed role comes last. */
export function marshalRank(iconId: string): number {
  const rank = MARSHAL_ROLE_ORDER.indexOf(iconId)
  return rank < 0 ? MARSHAL_ROLE_ORDER.length : rank
}
