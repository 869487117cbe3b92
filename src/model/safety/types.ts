import type { LatLng } from '@/model/types'

export type SafetyCategory = 'safety' | 'media'

export interface MarshalContact {
  name?: string
  callSign?: string
  phone?: string
  whatsapp?: string
  email?: string
}

export interface SpectatorAreaDetails {
  postNumber?: string
  predictedMarshalCount?: number
  tapingRequirement?: string
  barrierRequirement?: string
  heightM?: number
  radioPointDistance?: number
  explanatoryNotes?: string
}

interface BaseSafetyItem {
  eId: string
  category: SafetyCategory
  z: number
  /** Milliseconds since 1970. */
  createdAt: number
  updatedAt: number
  /** `t_uuid` of the owning waypoint; absent on items of the stage. */
  waypointId?: string
  name?: string
}

export interface SafetyIconItem extends BaseSafetyItem, LatLng {
  type: 'icon'
  iconId: string
  rotation: number
  scale: number
  contact?: MarshalContact
}

export interface SafetyLabelItem extends BaseSafetyItem, LatLng {
  type: 'label'
  text: string
}

export interface SafetyAreaItem extends BaseSafetyItem {
  type: 'polygon'
  /** The ring; its first corner is not repeated. */
  coordinates: LatLng[]
  kind: string
  fillColor: string
  strokeColor: string
  strokeWidth: number
  spectatorArea?: SpectatorAreaDetails
}

export interface SafetyTapeItem extends BaseSafetyItem {
  type: 'tapeline'
  coordinates: LatLng[]
  variant: string
}

export interface SafetyRoadbookIconItem extends BaseSafetyItem, LatLng {
  type: 'roadbook-icon'
  roadbookIconId: string
  iconName?: string
  iconSrc?: string
}

/** Something of the safety plan that stands on the map. */
export type GeoSafetyItem =
  SafetyIconItem | SafetyLabelItem | SafetyAreaItem | SafetyTapeItem | SafetyRoadbookIconItem

/** A square of the map's canvas, and the canvas's size, in CSS pixels. */
export interface PrintSquare {
  left: number
  top: number
  side: number
  width: number
  height: number
}

/** The view of the map that a post prints with. */
export interface PrintFrame {
  /** Of the camera's centre; in frames without `square`, of the printed square's. */
  lat: number
  lon: number
  zoom: number
  /** Degrees; 0 when absent. */
  bearing?: number
  pitch?: number
  /** Metres of ground to a CSS pixel in the middle of the square. */
  scale?: number
  square?: PrintSquare
  /** Of the printed square, in older frames without `square`. */
  side?: number
}

/** A waypoint's post record and, in the same record, the itinerary's values for that waypoint. */
export interface WaypointSafetyData {
  postNumber?: string
  postName?: string
  approachSpeed?: 'F' | 'M' | 'S'
  spectatorsExpected?: 'N' | 'P' | 'Y'
  /** 0 counts the marshal icons instead. */
  predictedMarshals?: number
  radioType?: 'M' | 'S' | 'P' | 'N'
  /** Bars from 0 (not stated) to 4. */
  signalStrength?: number
  dataType?: '2G' | '3G' | '4G' | '5G'
  notes?: string
  stageCustomText?: string
  printFrame?: PrintFrame
  /** `t_uuid`s of the waypoints that the post's page takes in. */
  covers?: string[]

  customLocation?: string
  customControlId?: string
  customAllotedTime?: string | null
  customEstimatedTime?: string | null
  customMaxTime?: string | null
  customFirstCarDue?: string | null
  customFirstBikeDue?: string | null
  dssCustomLocation?: string
  dssCustomControlId?: string
  dssCustomSpeed?: number | null
  dssBufferMinutes?: number | null
  postNameRefuel?: string
  postNameRemoteService?: string
  postNameNZ?: string
  postNameDT?: string
  postNameASS?: string
}
