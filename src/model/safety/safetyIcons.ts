/*
 * Holds the markers of the safety plan and answers which one an id stands for and which ones a
 * group offers. The rows are written short and expanded once, when the module loads, into full
 * specs with their defaults and the path of their picture. The list for a group keeps the order of
 * the rows. Retired markers are left out of it but are still found by id, so items placed earlier
 * keep their name and picture.
 */
import type { SafetyCategory } from './types'

/** A marker of the safety plan. */
export interface SafetyIconSpec {
  /**
   * Placed items refer to a marker by this id alone. If one is renamed, those items no longer find
   * their picture, name or audience.
   */
  id: string
  /**
   * Not unique: "spectator-no" and the retired "no-spectators" share one, so a marker has to be
   * looked up by its id.
   */
  name: string
  /** Where the planner offers it. */
  group: SafetyCategory
  /** Whom its items are for. */
  audience: SafetyCategory
  /** SVG; a PNG of the same name lies beside it. */
  src: string
  /**
   * Set on every spec, unlike `retired`: a row that leaves it out gets false.
   */
  rotatable: boolean
  /** No longer offered; placed ones keep their picture and name. */
  retired?: boolean
}

/**
 * A marker as it is typed into the table. What a row leaves out is filled in when the library is
 * built, so a plain safety marker needs no more than an id and a name.
 */
interface Row {
  id: string
  name: string
  /**
   * "safety" when absent. It decides both the group that offers the marker and the audience that
   * its items count for.
   */
  group?: SafetyCategory
  rotatable?: boolean
  /**
   * A marker that goes out of use gets this flag and keeps its row; without the row, items already
   * placed could not be resolved.
   */
  retired?: boolean
  /** Another icon's picture. */
  picture?: string
}

/** In the order of the planner's strip. The ids are stored, and stand in the FIA dataset's tables. */
const ROWS: readonly Row[] = [
  { id: 'marshal-position', name: 'Marshal', rotatable: true },
  { id: 'stage-safety-officer', name: 'Stage Safety Officer' },
  { id: 'post-chief', name: 'Post Chief' },
  { id: 'medical-marshal', name: 'Medical Marshal' },
  { id: 'radio-marshal', name: 'Radio Marshal' },
  { id: 'steward', name: 'Steward' },
  { id: 'radio-mandatory', name: 'Radio Point (Mandatory)' },
  { id: 'radio-support', name: 'Radio Point (Supplementary)' },
  { id: 'radio-car', name: 'Radio Car' },
  { id: 'warning-sign', name: 'Warning Sign' },
  { id: 'warning-a', name: 'Warning Board A' },
  { id: 'warning-b', name: 'Warning Board B' },
  { id: 'warning-c', name: 'Warning Board C' },
  { id: 'warning-d', name: 'Warning Board D' },
  { id: 'stop-sign', name: 'Stop' },
  { id: 'road-closed', name: 'Road Closed' },
  { id: 'spectator-yes', name: 'Spectators Allowed' },
  { id: 'spectator-no', name: 'No Spectators' },
  { id: 'spectator-possible', name: 'Spectators Possible' },
  { id: 'spectator-crossing', name: 'Spectator Crossing Point' },
  { id: 'evacuation-route', name: 'Evacuation Route', rotatable: true },
  { id: 'fire-extinguisher', name: 'Fire Extinguisher' },
  { id: 'fire-point', name: 'Fire Point' },
  { id: 'spill-kit', name: 'Spill Kit' },
  { id: 'medical-cross', name: 'Medical Point' },
  { id: 'first-aid-post', name: 'First Aid Post' },
  { id: 'doctor', name: 'Doctor / Paramedic' },
  { id: 'ambulance', name: 'Ambulance' },
  { id: 'medical-intervention-vehicle', name: 'Medical Intervention Vehicle (MIV)' },
  { id: 'rescue-vehicle', name: 'Rescue Vehicle' },
  { id: 'recovery-vehicle', name: 'Recovery Vehicle' },
  { id: 'helicopter-landing', name: 'Helicopter Landing Site' },
  { id: 'rendezvous-point', name: 'Rendezvous Point' },
  { id: 'media-marshal', name: 'Media Marshal', group: 'media' },
  { id: 'photographer', name: 'Photographer', group: 'media' },
  { id: 'video-camera', name: 'Video Camera', rotatable: true, group: 'media' },
  { id: 'ob-truck', name: 'TV Outside-Broadcast Truck', group: 'media' },
  { id: 'led-screen', name: 'LED Screen', group: 'media' },
  { id: 'media-area', name: 'Media Area', group: 'media' },
  { id: 'media-point', name: 'Media Point', group: 'media' },
  { id: 'media-access-route', name: 'Media Access Route', rotatable: true, group: 'media' },
  { id: 'stage-commander', name: 'Stage Commander Post' },
  { id: 'office', name: 'Rally Office' },
  { id: 'toilets', name: 'Toilets' },
  { id: 'spectator-parking', name: 'Spectator Parking Sign' },
  { id: 'officials-parking', name: "Officials' Parking" },
  { id: 'trailer-park', name: 'Trailer Park' },
  { id: 'ticket-control', name: 'Ticket Control' },
  { id: 'service-in', name: 'Service in', rotatable: true },
  { id: 'service-out', name: 'Service Out', rotatable: true },
  { id: 'scrutineering', name: 'Scrutineering' },
  { id: 'tyre-fitting', name: 'Tyre Fitting Zone' },
  { id: 'remote-refuel', name: 'Remote Refuel' },
  { id: 'tow-truck', name: 'Tow Truck' },
  { id: 'barrier-steel', name: 'Steel Barrier' },
  { id: 'barrier-plastic', name: 'Plastic Barrier' },
  { id: 'concrete-block', name: 'Concrete Block' },
  { id: 'bale-round', name: 'Round Bale' },
  { id: 'bale-square', name: 'Square Bale' },
  { id: 'traffic-cone', name: 'Traffic Cone' },
  { id: 'dont-cut-post', name: "Don't Cut Post" },
  { id: 'chevron-board-left', name: 'Chevron Board (Left)' },
  { id: 'chevron-board-right', name: 'Chevron Board (Right)' },
  { id: 'chevron-board-left-rw', name: 'Chevron Board Red/White (Left)' },
  { id: 'chevron-board-right-rw', name: 'Chevron Board Red/White (Right)' },
  { id: 'direction-arrow', name: 'Direction Arrow', rotatable: true },
  { id: 'direction-arrow-left', name: 'Direction Arrow (Left)' },
  { id: 'banner', name: 'Banner', rotatable: true },
  { id: 'jump', name: 'Jump', rotatable: true },
  { id: 'jump-arch', name: 'Jump Arch', rotatable: true },
  { id: 'no-spectators', name: 'No Spectators', retired: true, picture: 'spectator-no' },
  { id: 'steel-fence', name: 'Steel Fence', rotatable: true, retired: true },
  { id: 'mesh-fence', name: 'Orange Mesh Fence', rotatable: true, retired: true },
]

/**
 * `picture` is taken out of the row here, so it shapes the path without becoming part of the spec.
 * "no-spectators" borrows a picture and gets "/safety-icons/spectator-no.svg", while "jump" names
 * none and gets "/safety-icons/jump.svg".
 */
export const SafetyIconLibrary: readonly SafetyIconSpec[] = ROWS.map(
  ({ picture, group = 'safety', rotatable = false, ...row }) => ({
    ...row,
    group,
    audience: group,
    src: `/safety-icons/${picture ?? row.id}.svg`,
    rotatable,
  }),
)

/**
 * Ids must be unique among the rows: of two with the same id the map would keep the later one,
 * while the library would still list both.
 */
const icons = new Map(SafetyIconLibrary.map((icon) => [icon.id, icon]))

/**
 * Finds retired markers too. An id that no row has gives undefined, which callers must handle, as
 * `itemCategory` does by falling back to the item's own category.
 */
export const findSafetyIconById = (id: string): SafetyIconSpec | undefined => icons.get(id)

/** What the planner offers of a group. */
export const getSafetyIconsByGroup = (group: string): SafetyIconSpec[] =>
  SafetyIconLibrary.filter((icon) => icon.group === group && !icon.retired)
