import { stageNumberOf } from '@/model/sections'
import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { isStageFinish, isStageStart, opensStage, type ItineraryAction } from './actions'
import { controlOptions, type ControlOptions } from './controlZones'
import { StageWalk, type StageTurn } from './stageWalk'
import { itineraryRowActions } from './waypointActions'

/** The numbering state of one walk along a roadbook. */
export interface MappingContext {
  isCrossCountry: boolean
  /** The number that the next plain time control takes. */
  tcCount: number
  /** Lettered controls issued since the last plain one. */
  tcLetterCount: number
  /** The stage opened last, and its number as it is printed. */
  ssCount: number
  ssNumber: string
  ssOpen: boolean
  /** Letter of the current part; empty in a stage that is run in one. */
  currentSsPart: string
  serviceCount: number
  pcCount: number
}

export function createMappingContext(isCrossCountry = false): MappingContext {
  return {
    isCrossCountry,
    tcCount: 0,
    tcLetterCount: 0,
    ssCount: 0,
    ssNumber: '',
    ssOpen: false,
    currentSsPart: '',
    serviceCount: 0,
    pcCount: 0,
  }
}

export function getNextSsPart(currentPart: string): string {
  return currentPart ? String.fromCharCode(currentPart.charCodeAt(0) + 1) : 'A'
}

/** The identifier of an inner start or finish of a stage that is run in parts: DSS1B, ASS1A. */
export function partControlId({ ssNumber, currentSsPart }: MappingContext, kind: 'DSS' | 'ASS'): string {
  return `${kind}${ssNumber}${currentSsPart}`
}

/** A finish without an open stage stays bare, so that no second finish repeats the number of the first. */
export function closeSelectiveSection(context: MappingContext): string {
  if (!context.ssOpen) return 'ASS'
  context.ssOpen = false
  return partControlId(context, 'ASS')
}

/** The zones that a waypoint's time control stands at, wherever its icon is drawn. */
export function waypointControlOptions(waypoint: Pick<Waypoint, 'tulip' | 'notes'>): ControlOptions {
  const hasControl = waypoint.tulip?.elements?.some(
    (element) => element.type === 'Icon' && element.smartTag === 'tc',
  )
  return controlOptions(hasControl ? waypoint.tulip.elements : waypoint.notes?.elements)
}

export function controlCarriesZones(waypoint: Pick<Waypoint, 'tulip' | 'notes'> | undefined): boolean {
  return waypoint !== undefined && waypointControlOptions(waypoint).zones.length > 0
}

/** A, B … Z, AA, AB …, counted from 0. */
export const letters = (index: number): string =>
  (index < 26 ? '' : letters(Math.floor(index / 26) - 1)) + String.fromCharCode(65 + (index % 26))

/** A control that belongs to the plain one before it: TC1A after TC1. */
function letteredControlId(context: MappingContext): string {
  return `TC${Math.max(context.tcCount - 1, 0)}${letters(context.tcLetterCount++)}`
}

function typedHeaderNumber(waypoint: Waypoint | undefined): string {
  const typed = waypoint?.sectionHeader?.tcStartNumber
  return typed == null
    ? ''
    : String(typed)
        .trim()
        .replace(/^tc\s*/i, '')
}

/** The count of stages at one with this number; "7B" only counts on. */
export const countStage = (number: string, before: number): number =>
  Number(number) > 0 ? Number(number) : before + 1

function timeControlId(context: MappingContext, waypoint: Waypoint | undefined): string {
  const typed = context.isCrossCountry ? '' : typedHeaderNumber(waypoint)
  if (typed) {
    if (/^\d+$/.test(typed)) {
      context.tcCount = Number(typed) + 1
      context.tcLetterCount = 0
    }
    return `TC${typed}`
  }
  if (controlCarriesZones(waypoint)) return letteredControlId(context)
  context.tcLetterCount = 0
  return `TC${context.tcCount++}`
}

/** A road rally's section headers number its stages. */
function stageStartId(context: MappingContext, number: string, waypoint: Waypoint | undefined): string {
  context.ssCount = countStage(number, context.ssCount)
  context.ssNumber = number || String(context.ssCount)
  context.ssOpen = true
  return waypoint?.safetyData?.dssCustomControlId || partControlId(context, 'DSS')
}

/** The identifier that the numbering gives an action; moves the numbering on. */
export function derivedControlIdentifier(
  action: ItineraryAction,
  context: MappingContext,
  waypoint?: Waypoint,
): string {
  switch (action) {
    case 'TC':
      return timeControlId(context, waypoint)
    case 'OpenSS':
      return stageStartId(
        context,
        context.isCrossCountry ? '' : stageNumberOf(waypoint?.sectionHeader),
        waypoint,
      )
    case 'OpenPrologue':
      return stageStartId(context, '', waypoint)
    case 'CloseSS':
    case 'ClosePrologue':
      return closeSelectiveSection(context)
    case 'Service':
      context.serviceCount++
      return letteredControlId(context)
    case 'ServiceOut':
    case 'TechnicalZone':
    case 'TechnicalZoneOut':
      return letteredControlId(context)
    case 'PassageControl':
      return `PC${++context.pcCount}`
    case 'OpenTransfer':
      return 'DT'
    case 'Refuel':
      return 'RZ'
    case 'Regroup':
      return 'Regroup'
    case 'ParcFerme':
      return 'PF'
    case 'Stop':
      return 'STOP'
    case 'OpenNeutralization':
      return 'NZ'
    case 'CloseNeutralization':
      return 'FN'
    case 'CloseTransfer':
      return 'FT'
    case 'RemoteService':
      return 'RS'
    case 'OpenLiaison':
    case 'CloseLiaison':
      return 'LIAISON'
    case 'PetrolStation':
    case 'None':
      return ''
  }
}

/** As derived, unless the author of a cross-country roadbook typed another; the numbering moves on either way. */
export function getControlIdentifier(
  action: ItineraryAction,
  context: MappingContext,
  waypoint?: Waypoint,
): string {
  const derived = derivedControlIdentifier(action, context, waypoint)
  return (context.isCrossCountry && waypoint?.safetyData?.customControlId?.trim()) || derived
}

/**
 * Which of a waypoint's controls takes the identifier that is typed for the waypoint. Stage starts have one of
 * their own, and a road rally's section header numbers the time control.
 */
function typedControl(
  { sectionHeader, safetyData }: Waypoint,
  actions: readonly ItineraryAction[],
  { isCrossCountry }: MappingContext,
): ItineraryAction | undefined {
  if (!isCrossCountry) return sectionHeader && 'TC'
  const control = actions.find((action) => !isStageStart(action))
  return control ?? (safetyData?.dssCustomControlId ? undefined : actions[0])
}

/** Everything that the itinerary names when crews pass a waypoint. */
export interface ControlNames {
  turn: StageTurn
  /** Leads the rows. */
  primary: ItineraryAction
  /** The waypoint's other controls, in the order of their rows. */
  others: readonly { action: ItineraryAction; name: string }[]
  /** The control whose identifier the author can type, besides a stage start's. */
  typed: ItineraryAction | undefined
  own: string
  /** Of the finish and the starts that no icon stands for; empty where there is none. */
  insertedFinish: string
  partStart: string
  restart: string
}

/** Where one stage ends and the next one starts, crews pass twice. */
function passesOf(actions: readonly ItineraryAction[]): readonly (readonly ItineraryAction[])[] {
  const finish = actions.find(isStageFinish)
  if (!finish || !opensStage(actions)) return actions.length ? [actions] : []
  return [[finish], actions.filter((action) => action !== finish)]
}

/** Names the controls along a route, the same ones for the roadbook and for the itinerary. */
export class ControlNaming {
  readonly context: MappingContext
  private readonly stages: StageWalk

  constructor(
    waypoints: readonly Waypoint[],
    private readonly eventType: EventType,
  ) {
    this.context = createMappingContext(eventType === 'CrossCountry')
    this.stages = new StageWalk(waypoints, eventType)
  }

  /** For every waypoint in order; one that makes no rows has no names. */
  pass(waypoint: Waypoint): ControlNames[] {
    const actions = itineraryRowActions(waypoint, this.eventType)
    const typed = typedControl(waypoint, actions, this.context)
    return passesOf(actions).map(([primary, ...others]) =>
      this.nameControls(waypoint, primary!, others, typed),
    )
  }

  private nameControls(
    waypoint: Waypoint,
    primary: ItineraryAction,
    others: readonly ItineraryAction[],
    typed: ItineraryAction | undefined,
  ): ControlNames {
    const { context, stages } = this
    const turn = stages.pass(waypoint, primary)
    const insertedFinish = this.insertedFinish(turn)
    if (turn.startsPart) context.currentSsPart = getNextSsPart(context.currentSsPart || 'A')
    if (isStageStart(primary)) context.currentSsPart = stages.stagesWithParts.has(waypoint) ? 'A' : ''
    const nameOf = (action: ItineraryAction): string =>
      (action === typed ? getControlIdentifier : derivedControlIdentifier)(action, context, waypoint)
    const own = nameOf(primary)
    if (isStageFinish(primary) || turn.inserts === 'stage finish') context.currentSsPart = ''
    return {
      turn,
      primary,
      typed,
      own,
      insertedFinish,
      partStart: turn.startsPart
        ? waypoint.safetyData?.dssCustomControlId || partControlId(context, 'DSS')
        : '',
      restart: turn.restarts ? derivedControlIdentifier('OpenSS', context, waypoint) : '',
      others: others.map((action) => ({ action, name: nameOf(action) })),
    }
  }

  private insertedFinish({ inserts }: StageTurn): string {
    if (!inserts) return ''
    return inserts === 'part finish'
      ? partControlId(this.context, 'ASS')
      : closeSelectiveSection(this.context)
  }
}

/** The identifier of every control of a roadbook, by `t_uuid`. */
export function computeControlIdentifiers(
  waypoints: readonly Waypoint[] = [],
  eventType: EventType,
): Map<string, string> {
  const identifiers = new Map<string, string>()
  const naming = new ControlNaming(waypoints, eventType)
  for (const waypoint of waypoints)
    for (const { primary, own, others } of naming.pass(waypoint)) {
      // The number is printed beside the sign of the time control, also where a stage starts there.
      const control = isStageFinish(primary) ? undefined : others.find(({ action }) => action === 'TC')
      const identifier = control?.name ?? own
      if (waypoint.t_uuid && identifier) identifiers.set(waypoint.t_uuid, identifier)
    }
  return identifiers
}
