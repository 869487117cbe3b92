/*
 * Turns a route into GPX text for one device, or with everything if none is given. The device's
 * profile decides which waypoints are exported, how they are named and whether rally extensions,
 * pictures and a track are added. The elements are gathered as a tree in the order of head,
 * waypoints and track, and become text in one go at the end. Pictures come from a callback, which
 * is why the export is asynchronous.
 */
import { isControlPoint } from '@/model/controlPoint'
import type { Route, Waypoint } from '@/model/types'
import { composeWaypointName, resolveWaypointPrefix, waypointNumber } from '@/serializers/waypointNaming'
import { writeXml, type XmlElement } from '@/serializers/xml/writeXml'
import { base64 } from '@/utils/data/base64'
import { stringToPath } from '@/utils/files/fileNames'
import { type DeviceProfile, type GpxDevice, profileOf } from './deviceProfiles'
import { GPX, OR } from './names'
import { detectNonAdjacentOverlaps } from './overlaps'
import { waypointExtensions } from './waypointExtensions'

/** Draws a waypoint's cell as a PNG data URL; 1 is the drawing surface's own size. */
export type CapturePicture = (waypoint: Waypoint, cell: 'tulip' | 'notes', size: number) => Promise<string>

export interface GpxOptions {
  /** Without one the file holds everything that the format knows. */
  device?: GpxDevice
  /** Longest stretch between refuelling points, as a whole number. */
  fuelRange?: string
  /**
   * Called twice for each exported waypoint, but only if the profile has both rally extensions and
   * pictures.
   */
  capturePicture: CapturePicture
  /** The route's elevation profile as an SVG, where it has one. */
  elevationProfile?: (waypoints: readonly Waypoint[], width: number, height: number) => string | null
}

const XSI = 'http://www.w3.org/2001/XMLSchema-instance'
/**
 * Pairs of a namespace and the place of its schema, separated by blanks.
 */
const SCHEMAS = `${GPX} ${GPX}/gpx.xsd ${OR} openrally.xsd`

const EMPTY_DOC: XmlElement = {
  name: 'gpx',
  attributes: {
    xmlns: GPX,
    creator: 'Velmora',
    version: '1.1',
    'xmlns:xsi': XSI,
    'xmlns:openrally': OR,
    'xsi:schemaLocation': SCHEMAS,
  },
}

/**
 * The prefix must be the one that `EMPTY_DOC` binds to the rally namespace. The element is copied,
 * not renamed in place.
 */
const rally = (element: XmlElement): XmlElement => ({ ...element, name: `openrally:${element.name}` })

/** The roadbook as a GPX document, indented as it is written to the file. */
export async function serialize(route: Route, options: GpxOptions): Promise<string> {
  const profile = profileOf(options.device)
  // Overlaps speak of places in this list, not in the route, so the selection has to come first.
  const exported = route.waypoints.filter(selection(profile))
  const overlaps = profile.outOfSequence ? detectNonAdjacentOverlaps(exported) : new Map<number, number[]>()
  const children: XmlElement[] = []

  if (profile.openRally) {
    const extensions = documentExtensions(route, profile, options)
    // Every overlap is recorded on both sides, so the values alone name all controls concerned: 1
    // with [3] and 3 with [1] give 1,3. The keys are waypoint ids and would not do.
    const places = [...new Set([...overlaps.values()].flat())].sort((a, b) => a - b)
    if (places.length) extensions.push({ name: 'outofsequence_summary', text: places.join(',') })
    children.push({ name: 'metadata', children: [{ name: 'extensions', children: extensions.map(rally) }] })
  }

  const nameOf = naming(route, profile)
  for (const waypoint of exported) {
    const wpt: XmlElement[] = [...elevation(waypoint, profile), { name: 'name', text: nameOf(waypoint) }]
    if (profile.openRally) {
      const pictures = await capturePictures(waypoint, profile, options.capturePicture)
      const extensions = waypointExtensions(route, waypoint, profile, pictures)
      const others = overlaps.get(waypoint.waypointid)
      if (others) extensions.push({ name: 'outofsequence', text: others.join(',') })
      wpt.push({ name: 'extensions', children: extensions.map(rally) })
    }
    children.push({ name: 'wpt', attributes: position(waypoint), children: wpt })
  }
  // The track runs through all waypoints of the route, including those that were not exported.
  if (profile.track) children.push(track(route, profile))

  return `<?xml version="1.0" encoding="UTF-8" standalone="no"?>\n${writeXml({ ...EMPTY_DOC, children })}`
}

/**
 * Profiles for controls do not look at `show` here; the flag tells `controls` from
 * `controlMarkers`.
 */
function selection(profile: DeviceProfile): (waypoint: Waypoint) => boolean {
  if (profile.waypoints === 'shown') return (waypoint) => waypoint.show
  return (waypoint) => isControlPoint(waypoint, profile.waypoints === 'controls')
}

/**
 * Prefix and file name depend on the route alone and are worked out once, before the loop over the
 * waypoints.
 */
function naming(route: Route, profile: DeviceProfile): (waypoint: Waypoint) => string {
  switch (profile.name) {
    case 'number':
      return waypointNumber
    case 'quotedNote':
      return (waypoint) => quotedNote(waypoint) ?? waypointNumber(waypoint)
    case 'composed': {
      const prefix = resolveWaypointPrefix(route)
      return (waypoint) => composeWaypointName(waypoint, waypointNumber(waypoint), prefix)
    }
    case 'route': {
      // The name Day 1: Dunes yields Day_1__Dunes_003 for the third waypoint.
      const name = stringToPath(route.name || 'Untitled')
      return (waypoint) => `${name}_${waypointNumber(waypoint)}`
    }
  }
}

/** What the author put between quotation marks in the notes. */
function quotedNote(waypoint: Waypoint): string | undefined {
  for (const element of waypoint.notes?.elements ?? []) {
    // Empty quotation marks give an empty string, which counts as nothing found, and the search
    // moves on to the next element.
    const quoted = element.type === 'Text' && /"([^"]*)"/.exec(element.text)?.[1]
    if (quoted) return quoted
  }
  return undefined
}

function documentExtensions(route: Route, profile: DeviceProfile, options: GpxOptions): XmlElement[] {
  const elements: XmlElement[] = []
  if (profile.stageInfo) {
    elements.push({ name: 'stage_info', text: route.description })
    elements.push({ name: 'fuel_range', text: options.fuelRange })
    // Gives null for a route without a profile, and the element is then left out.
    const svg = options.elevationProfile?.(route.waypoints, 400, 100)
    if (svg) elements.push({ name: 'elevation_profile', text: base64(svg) })
  }
  elements.push(
    { name: 'units', text: route.settings.units ?? 'metric' },
    { name: 'distance', text: (route.t_totalDistance ?? 0).toFixed(2) },
    { name: 'format', text: route.current_style === 'road_rally' ? 'road_rally' : 'cross_country' },
  )
  // The Dakar style is written as `cross_country` above, so this element is what tells it apart.
  if (route.current_style === 'cross_country_dakar') elements.push({ name: 'wide', text: 'true' })
  return elements
}

async function capturePictures(
  waypoint: Waypoint,
  { pictures }: DeviceProfile,
  capture: CapturePicture,
): Promise<XmlElement[]> {
  if (!pictures) return []
  // One capture ends before the next begins, also from waypoint to waypoint, so a callback may
  // draw on a single surface.
  const tulip = await capture(waypoint, 'tulip', pictures.tulip)
  const notes = await capture(waypoint, 'notes', pictures.notes)
  return [
    { name: 'tulip', cdata: tulip },
    { name: 'notes', cdata: notes },
  ]
}

/**
 * Six decimals are about 0.11 m of latitude. `toFixed` also keeps tiny values out of exponent
 * notation.
 */
const position = ({ lat, lon }: Waypoint) => ({ lat: lat.toFixed(6), lon: lon.toFixed(6) })

function elevation({ ele }: Waypoint, profile: DeviceProfile): XmlElement[] {
  // Rounds down, so -3.2 becomes -4.
  return profile.ele && ele ? [{ name: 'ele', text: String(Math.floor(ele)) }] : []
}

function track(route: Route, profile: DeviceProfile): XmlElement {
  const points = route.waypoints.map((waypoint) => ({
    name: 'trkpt',
    attributes: position(waypoint),
    children: elevation(waypoint, profile),
  }))
  const head: XmlElement[] = [{ name: 'name', text: 'ACTIVE LOG 001' }]
  // The name goes in as the author wrote it, unlike the form used for waypoint names.
  if (route.name) head.push({ name: 'desc', text: route.name })
  return { name: 'trk', children: [...head, { name: 'trkseg', children: points }] }
}
