/*
 * The words of the dataset for the planner's icons. An icon without one is reported, never taken for
 * something near it. The order matters on the way back: of several icons, the first one stands for a word.
 */

export const SAFETY_FEATURE_TYPES: ReadonlyMap<string, string> = new Map([
  ['radio-mandatory', 'mandatoryRadioLocation'],
  ['rescue-vehicle', 'rescueRecovery'],
  ['recovery-vehicle', 'rescueRecovery'],
  ['tow-truck', 'rescueRecovery'],
  ['first-aid-post', 'firstAid'],
  ['ambulance', 'firstAid'],
  ['medical-intervention-vehicle', 'firstAid'],
  ['spectator-parking', 'carPark'],
  ['officials-parking', 'marshalsParking'],
  ['toilets', 'cateringToilets'],
  ['warning-a', 'warningSign'],
  ['warning-b', 'warningSign'],
  ['warning-c', 'warningSign'],
  ['warning-d', 'warningSign'],
  ['spectator-no', 'prohibitedAreaSign'],
  ['crossing-point', 'crossingPoint'],
  ['spectator-crossing', 'spectatorCrossing'],
  ['box-junction', 'boxJunction'],
  ['radio-point', 'mandatoryRadioLocation'],
  ['radio-car', 'radioCar'],
  ['rescue-recovery', 'rescueRecovery'],
  ['first-aid', 'firstAid'],
  ['medical-cross', 'firstAid'],
  ['water-point', 'waterPoint'],
  ['water-hazard', 'waterHazard'],
  ['car-park', 'carPark'],
  ['marshals-parking', 'marshalsParking'],
  ['catering-toilets', 'cateringToilets'],
  ['hospitality', 'hospitality'],
  ['gate', 'gate'],
  ['footpath', 'footpath'],
  ['warning-sign', 'warningSign'],
  ['prohibited-area-sign', 'prohibitedAreaSign'],
  ['tree-line', 'treeLine'],
  ['banking', 'banking'],
])

/**
 * Each icon id maps to one role, but a role can have several icons, so a trip through the dataset
 * can change the icon. By the first-one rule, stageMarshal goes back to post-chief, although
 * marshal-position and stage-marshal map to it too, and sectorOfficial goes back to
 * stage-safety-officer. Moving a row can therefore change what is read back even though the export
 * stays the same. A repeated key would keep its first place in the map but take the later value.
 */
export const PERSONNEL_ROLES: ReadonlyMap<string, string> = new Map([
  ['stage-safety-officer', 'sectorOfficial'],
  ['steward', 'sectorOfficial'],
  ['post-chief', 'stageMarshal'],
  ['medical-marshal', 'firstAidOfficer'],
  ['radio-support', 'radioMarshal'],
  ['stage-commander', 'sectorOfficial'],
  ['doctor', 'firstAidOfficer'],
  ['marshal-position', 'stageMarshal'],
  ['stage-marshal', 'stageMarshal'],
  ['spectator-marshal', 'spectatorMarshal'],
  ['radio-marshal', 'radioMarshal'],
  ['sector-official', 'sectorOfficial'],
  ['first-aid-officer', 'firstAidOfficer'],
  ['rescue-crew', 'rescueCrew'],
  ['recovery-crew', 'recoveryCrew'],
  ['security', 'security'],
])

/**
 * Three icons share filmCrew, and video-camera is the first of them, so an ob-truck or a film-crew
 * that is exported stands as a video-camera on the way back. The photographer and the
 * drone-operator have a word each and return as themselves.
 */
export const MEDIA_TYPES: ReadonlyMap<string, string> = new Map([
  ['video-camera', 'filmCrew'],
  ['ob-truck', 'filmCrew'],
  ['film-crew', 'filmCrew'],
  ['photographer', 'photographer'],
  ['drone-operator', 'droneOperator'],
])
