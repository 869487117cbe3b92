/*
 * Ties the icons of a waypoint to what they mean for the itinerary, and each meaning to how it is
 * shown there. An icon's action comes either from its smart tag, by a plain lookup, or from its
 * GPX tags, by a search for the longest known element. The action then leads to one entry of a
 * private table, which small functions read for row type, label, place and whether there is a row.
 * Neither way from an icon yields a liaison, a neutralization or `None`.
 */
import type { IconSmartTag } from '../../model/icons/iconRecord'
import type { FIARowType } from '../../types/itinerary'

/** What a waypoint means to the itinerary. */
export type ItineraryAction =
  | 'OpenSS'
  | 'CloseSS'
  | 'OpenLiaison'
  | 'CloseLiaison'
  | 'TC'
  | 'Service'
  | 'ServiceOut'
  | 'Regroup'
  | 'OpenNeutralization'
  | 'CloseNeutralization'
  | 'OpenTransfer'
  | 'CloseTransfer'
  | 'Stop'
  | 'Refuel'
  | 'OpenPrologue'
  | 'ClosePrologue'
  | 'TechnicalZone'
  | 'TechnicalZoneOut'
  | 'ParcFerme'
  | 'RemoteService'
  | 'PetrolStation'
  | 'PassageControl'
  | 'None'

/**
 * `rowless` is either true or absent, so an entry that leaves it out makes a row.
 */
interface ActionFace {
  rowType: FIARowType
  /** The author's name for it (a translation key); without one it is never named. */
  label?: string
  /** What stands for the place where nobody named it. */
  location: string
  /** It never makes a row of the itinerary. */
  rowless?: true
}

/**
 * The record covers the whole union, so a new action does not compile until it has an entry here.
 * An opening and its closing may differ in row type: a neutralization starts as `neutralization`
 * but finishes as `control`.
 */
const FACES: Readonly<Record<ItineraryAction, ActionFace>> = {
  OpenSS: { rowType: 'dss', label: 'Selective Section Start', location: 'Selective Section Start' },
  CloseSS: { rowType: 'ass', label: 'Selective Section Finish', location: 'Selective Section Finish' },
  OpenLiaison: { rowType: 'control', location: 'Liaison' },
  CloseLiaison: { rowType: 'control', location: 'Liaison' },
  TC: { rowType: 'control', label: 'Time Control', location: 'Time Control' },
  Service: { rowType: 'service', label: 'Service', location: 'Service IN' },
  ServiceOut: { rowType: 'service', label: 'Service Out', location: 'Service OUT' },
  Regroup: { rowType: 'control', label: 'Regroup', location: 'Regroup' },
  OpenNeutralization: {
    rowType: 'neutralization',
    label: 'Start Neutralization',
    location: 'Depart Neutralization Zone',
  },
  CloseNeutralization: {
    rowType: 'control',
    label: 'Finish Neutralization',
    location: 'Finish Neutralization',
  },
  OpenTransfer: { rowType: 'depart-transfer', label: 'Start Transfer', location: 'Depart Transfer Zone' },
  CloseTransfer: { rowType: 'control', label: 'Finish Transfer', location: 'Finish Transfer' },
  Stop: { rowType: 'control', location: 'Stop Location', rowless: true },
  Refuel: { rowType: 'refuel', label: 'Refueling Zone', location: 'Refueling Zone' },
  OpenPrologue: { rowType: 'dss', label: 'Prologue Start', location: 'Prologue Start' },
  ClosePrologue: { rowType: 'ass', label: 'Prologue Finish', location: 'Prologue Finish' },
  TechnicalZone: { rowType: 'techzone', location: 'Technical Zone IN' },
  TechnicalZoneOut: { rowType: 'control', location: 'Technical Zone OUT' },
  ParcFerme: { rowType: 'control', location: 'Parc Fermé' },
  RemoteService: { rowType: 'remote-service', location: 'Remote Service' },
  PetrolStation: { rowType: 'control', location: '', rowless: true },
  PassageControl: { rowType: 'pc', location: 'Passage Control', rowless: true },
  None: { rowType: 'control', location: '', rowless: true },
}

/**
 * There is no way back from the row type to the action, as `OpenSS` and `OpenPrologue` both give
 * `dss`. Rowless actions get a type too, so `Stop` gives `control`; whether there is a row is for
 * `actionMakesRow` to say.
 */
export const actionToFIARowType = (action: ItineraryAction): FIARowType => FACES[action].rowType
/**
 * Undefined for actions such as `Stop` or `ParcFerme`, which still have a default location.
 */
export const actionLabel = (action: ItineraryAction): string | undefined => FACES[action].label
/**
 * May differ from the label: `Service` is labelled "Service", but its place is "Service IN".
 */
export const actionDefaultLocation = (action: ItineraryAction): string => FACES[action].location
export const actionMakesRow = (action: ItineraryAction): boolean => !FACES[action].rowless

/**
 * A prologue counts as a stage, a transfer or a liaison does not. The order of the actions is of
 * no matter, and an empty list opens nothing.
 */
export const opensStage = (actions: readonly ItineraryAction[]): boolean =>
  actions.includes('OpenSS') || actions.includes('OpenPrologue')

/**
 * Independent of `opensStage`: for a list with both `CloseSS` and `OpenSS`, both are true.
 */
export const closesStage = (actions: readonly ItineraryAction[]): boolean =>
  actions.includes('CloseSS') || actions.includes('ClosePrologue')

/**
 * A smart tag without an entry gives undefined, where `matchGpxTag` gives null. `refuel` and `rz`
 * mean the same action.
 */
export const SMARTTAG_TO_ACTION: Readonly<Partial<Record<IconSmartTag, ItineraryAction>>> = {
  dss: 'OpenSS',
  ass: 'CloseSS',
  tc: 'TC',
  stop: 'Stop',
  tz_in: 'TechnicalZone',
  tz_out: 'TechnicalZoneOut',
  service: 'Service',
  service_out: 'ServiceOut',
  refuel: 'Refuel',
  rz: 'Refuel',
  remote_service: 'RemoteService',
  petrol_station: 'PetrolStation',
  pc: 'PassageControl',
}

/** Elements of the GPX tags; among patterns of one length the order of this list decides. */
const TAG_TO_ACTION: readonly (readonly [string, ItineraryAction])[] = [
  ['timecontrol', 'TC'],
  ['endprologue', 'ClosePrologue'],
  ['endtransfer', 'CloseTransfer'],
  ['technicalzone', 'TechnicalZone'],
  ['techzoneout', 'TechnicalZoneOut'],
  ['assistance', 'Service'],
  ['serviceout', 'ServiceOut'],
  ['service', 'Service'],
  ['regroup', 'Regroup'],
  ['parcferme', 'ParcFerme'],
  ['stop', 'Stop'],
  ['refuel', 'Refuel'],
  ['fuel', 'Refuel'],
  ['prologue', 'OpenPrologue'],
  ['transfer', 'OpenTransfer'],
  ['techzone', 'TechnicalZone'],
  ['dss', 'OpenSS'],
  ['ass', 'CloseSS'],
]

/** Longest first, so that "<assistance" never reads as "<ass". */
const PATTERNS = TAG_TO_ACTION.flatMap(([tag, action]) => [
  { pattern: `<${tag}/>`, action },
  { pattern: `<${tag}`, action },
]).sort((a, b) => b.pattern.length - a.pattern.length)

/** The action of an icon's GPX tags: that of the longest pattern they contain. */
export function matchGpxTag(gpxTags: string | undefined): ItineraryAction | null {
  if (!gpxTags) return null
  // The patterns are in lower case, so "<DSS/>" is found only after this.
  const text = gpxTags.toLowerCase()
  // The patterns are sorted by length, so the first hit is the longest. "<serviceout/>" also
  // contains "<service", but its own 13 characters are tried before those 8. Where a text holds
  // several elements, length decides and not their position: "<dss/><regroup/>" gives `Regroup`.
  return PATTERNS.find(({ pattern }) => text.includes(pattern))?.action ?? null
}
