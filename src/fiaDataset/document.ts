/*
 * The FIA rally dataset as it is written. The order of the fields is that of the file; an optional one is
 * left out where it has no value, never null. Lengths are kilometres, those ending in `M` metres.
 */

/** Who wrote an entity. The format takes no other keys. */
export interface Actor {
  /** The writing system, in the notation of packages. */
  systemId: string
  displayName: string
  userId?: string
}

/** What every entity begins with. */
export interface AuditFields {
  id: string
  /** ISO 8601 in UTC; one instant for a whole export. */
  createdAt: string
  createdBy: Actor
  modifiedAt: string
  modifiedBy: Actor
  revision: string
}

export interface FiaPoint extends AuditFields {
  type: 'Point'
  lat: number
  lon: number
  elevation?: number
}

export interface EventInformation extends AuditFields {
  eventName: string
  eventStartDate: string
  eventEndDate: string
  location: string
  iocCountryCode: string
  timeZone: string
  version: '1'
  logoBase64?: string
  logoUrl?: string
}

export type FiaStageType = 'special' | 'liaison' | 'transport' | 'powerStage' | 'superSpecial' | 'shakedown'

export interface Stage extends AuditFields {
  name: string
  stageType: FiaStageType
  distanceKm: number
  /** The stage's section, which holds its route. */
  routeId?: string
}

export interface LineString extends AuditFields {
  type: 'LineString'
  points: FiaPoint[]
}

export interface SectionRoute extends AuditFields {
  geometry: LineString
  lengthKm?: number
}

export interface Section extends AuditFields {
  name: string
  role: 'specialStage' | 'transport'
  stageId: string
  route: SectionRoute
  roadbook?: RoadbookNote[]
  safetyPlan?: SafetyPlan
}

export interface ControlLayer {
  type: 'control'
  subtype: 'cp' | 'fuel' | 'neutralisation' | 'dz' | 'fz'
}

export interface TerrainLayer {
  type: 'terrain'
  kind: 'erg' | 'oued' | 'valley' | 'chott'
}

/** What a tulip says in words that a navigation system understands. */
export type TulipLayer =
  | ControlLayer
  | { type: 'hazard'; level: 1 | 2 | 3 }
  | { type: 'speedLimit'; value: number }
  | { type: 'direction'; mode: 'cap'; value: number }
  | TerrainLayer

export interface Annotation {
  type: 'speedLimit' | 'cap'
  value: number
}

export interface RoadbookNote extends AuditFields {
  sectionId: string
  kmTotal: number
  kmDelta: number
  location?: FiaPoint
  /** Names of the GPX tags of the waypoint's icons. */
  tokens?: string[]
  annotations?: Annotation[]
  tulip: { size: [width: number, height: number]; layers: TulipLayer[] }
}

export interface Polygon extends AuditFields {
  type: 'Polygon'
  points: FiaPoint[]
}

export interface MediaLocation extends AuditFields {
  type: string
  location: FiaPoint
  description?: string
}

export interface SpectatorArea extends AuditFields {
  distanceFromStageStartKm: number
  distanceFromRoadM: number
  geometry: Polygon
  predictedMarshalCount: number
  tapingRequirement: string
  barrierRequirement: string
  prohibitedAreaSigns: []
  noSpectatorNotices: []
  postNumber?: string
  heightM?: number
  radioPointDistance?: number
  explanatoryNotes?: string
  specialMediaLocations?: MediaLocation[]
}

export interface SafetyFeature extends AuditFields {
  type: string
  location: FiaPoint
  description?: string
  /** Degrees. */
  direction?: number
}

export interface Personnel extends AuditFields {
  role: string
  location: FiaPoint
  name?: string
  callSign?: string
  contactInfo?: string
}

export interface SafetyPlan extends AuditFields {
  sectionId: string
  spectatorAreas: SpectatorArea[]
  safetyFeatures: SafetyFeature[]
  personnel: Personnel[]
}

export interface Control extends AuditFields {
  name: string
  location: FiaPoint
}

/** A control of the schedule. Its empty values are written as null. */
export interface ControlUsage extends AuditFields {
  /** The section that holds the route, not the itinerary's. */
  sectionId: string
  order: number
  controlId: string
  /** "TC1". */
  code: string
  type: string
  liaisonDistance: number | null
  /** "HH:MM:SS". */
  targetDuration: string | null
  targetDurationMs: number | null
  firstCarDueDateTime: string | null
  timingPrecision: string
  controlPenalties: string
}

export interface OrganiserEntityNote extends AuditFields {
  type: 'OrganiserEntityNote'
  /** The roadbook note that it belongs to. */
  entityId: string
  note: string
  category?: 'information'
}

export interface SupplementaryItem extends AuditFields {
  category: 'tyreFittingZone' | 'technicalZone' | 'servicePark'
  location: FiaPoint
  name?: string
}

export interface ItinerarySection extends AuditFields {
  legId: string
  name: string
  order: number
  controls: ControlUsage[]
}

export interface Leg extends AuditFields {
  itineraryId: string
  name: string
  legDate: string
  order: number
  status: 'running'
  sections: ItinerarySection[]
}

export interface Itinerary extends AuditFields {
  name: string
  legs: Leg[]
}

export interface FiaDataset {
  information: EventInformation
  stages: Stage[]
  sections?: Section[]
  controls?: Control[]
  organiserNotes?: OrganiserEntityNote[]
  supplementaryItems?: SupplementaryItem[]
  itineraries: Itinerary[]
  sporting: { entryList: []; teams: []; groups: []; classes: [] }
}
