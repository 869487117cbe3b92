/*
 * Maps an icon's tags to an itinerary action, and an action to its label, default place, row type
 * and role as start or finish. The tables share ItineraryAction as their key, so a new action has
 * to be placed in each of them that should know it. Order carries meaning in two lists:
 * ROW_ACTIONS ranks the rows of a waypoint, TAG_ACTIONS ranks the names on one icon. The only
 * state is a cache of GPX matches.
 */
import { phrase } from '@/configs/i18n'
import type { IconSmartTag } from '@/model/icons/iconRecord'
import { signMeaning, type SignMeaning } from '@/model/icons/meaning'
import type { FIARowType } from '@/types/itinerary'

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

/** The author's names of the actions: translation keys. The others are never named. */
export const ACTION_LABELS: Readonly<Partial<Record<ItineraryAction, string>>> = {
  TC: phrase('Time Control'),
  OpenSS: phrase('Selective Section Start'),
  CloseSS: phrase('Selective Section Finish'),
  OpenNeutralization: phrase('Start Neutralization'),
  CloseNeutralization: phrase('Finish Neutralization'),
  OpenTransfer: phrase('Start Transfer'),
  CloseTransfer: phrase('Finish Transfer'),
  Service: phrase('Service'),
  ServiceOut: phrase('Service Out'),
  Regroup: phrase('Regroup'),
  Refuel: phrase('Refueling Zone'),
  OpenPrologue: phrase('Prologue Start'),
  ClosePrologue: phrase('Prologue Finish'),
}

/** What stands for the place of a control where nobody named it. */
export const ACTION_DEFAULT_LOCATIONS: Readonly<Record<ItineraryAction, string>> = {
  OpenSS: 'Selective Section Start',
  CloseSS: 'Selective Section Finish',
  TC: 'Time Control',
  Stop: 'Stop Location',
  Refuel: 'Refueling Zone',
  Service: 'Service IN',
  ServiceOut: 'Service OUT',
  TechnicalZone: 'Technical Zone IN',
  TechnicalZoneOut: 'Technical Zone OUT',
  OpenPrologue: 'Prologue Start',
  ClosePrologue: 'Prologue Finish',
  OpenTransfer: 'Depart Transfer Zone',
  CloseTransfer: 'Finish Transfer',
  Regroup: 'Regroup',
  ParcFerme: 'Parc Fermé',
  OpenNeutralization: 'Depart Neutralization Zone',
  CloseNeutralization: 'Finish Neutralization',
  RemoteService: 'Remote Service',
  PetrolStation: '',
  PassageControl: 'Passage Control',
  OpenLiaison: 'Liaison',
  CloseLiaison: 'Liaison',
  None: '',
}

/**
 * The actions that make rows of the itinerary, in the order of a waypoint's rows, whichever icon was drawn first:
 * the first one leads. Crews are due at stages and controls; the others tell what else is there.
 */
export const ROW_ACTIONS: readonly ItineraryAction[] = [
  'OpenSS',
  'OpenPrologue',
  'CloseSS',
  'ClosePrologue',
  'Service',
  'TC',
  'Regroup',
  'ParcFerme',
  'ServiceOut',
  'TechnicalZone',
  'TechnicalZoneOut',
  'OpenNeutralization',
  'OpenTransfer',
  'RemoteService',
  'Refuel',
  'CloseTransfer',
  'CloseNeutralization',
]

/** Rows of every other action are controls. */
const ROW_TYPES: Readonly<Partial<Record<ItineraryAction, FIARowType>>> = {
  OpenSS: 'dss',
  OpenPrologue: 'dss',
  CloseSS: 'ass',
  ClosePrologue: 'ass',
  Refuel: 'refuel',
  Service: 'service',
  ServiceOut: 'service',
  OpenTransfer: 'depart-transfer',
  OpenNeutralization: 'neutralization',
  TechnicalZone: 'techzone',
  RemoteService: 'remote-service',
  PassageControl: 'pc',
}

/**
 * The fallback also takes in TechnicalZoneOut, CloseTransfer and CloseNeutralization: their
 * opening actions have a row type of their own, these have none. ServiceOut, in contrast, shares
 * 'service' with Service.
 */
export const actionToFIARowType = (action: ItineraryAction): FIARowType => ROW_TYPES[action] ?? 'control'

/**
 * A prologue counts as a stage, so it takes a number and opens a section just as OpenSS does.
 */
export const isStageStart = (action: ItineraryAction): boolean =>
  action === 'OpenSS' || action === 'OpenPrologue'
/**
 * Where a waypoint has a finish and a start, control naming uses this test to split its actions
 * into two passes, the finish first.
 */
export const isStageFinish = (action: ItineraryAction): boolean =>
  action === 'CloseSS' || action === 'ClosePrologue'

export const opensStage = (actions: readonly ItineraryAction[]): boolean => actions.some(isStageStart)
/**
 * Can hold together with opensStage for the same waypoint; neither excludes the other, and both
 * are false for an empty list.
 */
export const closesStage = (actions: readonly ItineraryAction[]): boolean => actions.some(isStageFinish)

/** Neutralisations and transfers take crews out of the race for a while. */
export const isZoneStart = (action: ItineraryAction): boolean =>
  action === 'OpenNeutralization' || action === 'OpenTransfer'
export const isZoneEnd = (action: ItineraryAction): boolean =>
  action === 'CloseNeutralization' || action === 'CloseTransfer'

export const opensZone = (actions: readonly ItineraryAction[]): boolean => actions.some(isZoneStart)
export const closesZone = (actions: readonly ItineraryAction[]): boolean => actions.some(isZoneEnd)

/**
 * Both 'refuel' and 'rz' lead to Refuel. A prologue, a regroup or a transfer has no smart tag
 * here; matchGpxTag can still find those by name.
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

/** The actions of GPX tags. An icon has one at most: that of the first name here. */
const TAG_ACTIONS: readonly (readonly [name: string, ItineraryAction])[] = [
  ['technicalzone', 'TechnicalZone'],
  ['timecontrol', 'TC'],
  ['endprologue', 'ClosePrologue'],
  ['endtransfer', 'CloseTransfer'],
  ['techzoneout', 'TechnicalZoneOut'],
  ['assistance', 'Service'],
  ['serviceout', 'ServiceOut'],
  ['parcferme', 'ParcFerme'],
  ['prologue', 'OpenPrologue'],
  ['transfer', 'OpenTransfer'],
  ['techzone', 'TechnicalZone'],
  ['service', 'Service'],
  ['regroup', 'Regroup'],
  ['refuel', 'Refuel'],
  ['stop', 'Stop'],
  ['stop_for_restart', 'Stop'],
  ['fuel', 'Refuel'],
  ['dss', 'OpenSS'],
  ['ass', 'CloseSS'],
]

/**
 * The key is the meaning object itself, so a lookup hits only when signMeaning hands out the same
 * object again. A stored null means "looked up, no action", while undefined means "not looked up
 * yet".
 */
const actionsOfSigns = new WeakMap<SignMeaning, ItineraryAction | null>()

/**
 * The order of TAG_ACTIONS decides, not the order of the tags on the icon: names holding both
 * 'dss' and 'stop' give Stop, because 'stop' stands earlier in the list.
 */
export function matchGpxTag(gpxTags: string | undefined): ItineraryAction | null {
  const meaning = signMeaning(gpxTags)
  let action = actionsOfSigns.get(meaning)
  if (action === undefined) {
    // Without the null, a sign that has no action would look like a missing entry and be searched
    // again on every call.
    action = TAG_ACTIONS.find(([name]) => meaning.names.has(name))?.[1] ?? null
    actionsOfSigns.set(meaning, action)
  }
  return action
}
