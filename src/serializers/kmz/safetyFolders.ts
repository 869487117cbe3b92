/*
 * Gathers the items of the safety plan and writes them as placemarks, one folder for each post and
 * one for the stage. `collectSafetyPlacemarks` comes first and gives each item its name, anchor
 * and plain-text description. Its result is used twice: `packImages` reads the icons from it, and
 * `safetyPlanFolderXml` later groups it by post and draws the shapes, given the ids that were
 * packed. Descriptions stay unescaped until `balloonHtml` turns them into HTML.
 */
import { settings } from '@/configs/settings'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import { allSafetyItems, itemAnchor, itemCategory, itemCoordinates } from '@/model/safety/items'
import type { GeoSafetyItem, MarshalContact } from '@/model/safety/types'
import { MARSHAL_ICON_IDS, polygonKind, tapeVariantSpec, zoneKindSpec } from '@/model/safety/vocabularies'
import type { LatLng, Route } from '@/model/types'
import { cdataSection, writable } from '@/serializers/xml/writeXml'
import { placeDistances } from '@/utils/route/trackDistance/routeDistances'
import { lengthMetres, polygonOffsetFromTrack } from '@/utils/safetyPlan/geometry'
import { collectSafetyWaypoints } from '@/utils/safetyPlan/posts'
import { areaMarshalCount, isSpectatorArea, spectatorAreaLines } from '@/utils/safetyPlan/spectatorAreas'
import { element, escapeHtml, folder, FOLDERS_BESIDE_ROUTE, iconStyleUrl, point, text } from './elements'

/** What an item is called, and where it stands among those of its post. */
type SafetyFolder = (typeof SAFETY_SUBFOLDER_ORDER)[number]
/**
 * Serves as a sorting order within a post: these names do not become folders in the document.
 */
const SAFETY_SUBFOLDER_ORDER = ['Markers', 'Zones', 'Tape Lines', 'Labels', 'Roadbook Icons'] as const

const KINDS: Record<SafetyFolder, string> = {
  Markers: 'Marker',
  Zones: 'Zone',
  'Tape Lines': 'Tape Line',
  Labels: 'Label',
  'Roadbook Icons': 'Marker',
}

export interface SafetyPlacemark {
  folder: SafetyFolder
  /** The post's number, or "Stage". */
  post: string
  postName: string
  name: string
  /** Lines. */
  description: string
  anchor: LatLng
  item: GeoSafetyItem
}

/**
 * The second part names the kind of item and falls back step by step. For an icon the catalogue's
 * name comes first, then the item's own name, then its id. For a label it is the label's text,
 * which may be empty.
 */
export function itemKindName(item: GeoSafetyItem): [folder: SafetyFolder, name: string] {
  switch (item.type) {
    case 'icon':
      return ['Markers', findSafetyIconById(item.iconId)?.name ?? (item.name || item.iconId)]
    case 'roadbook-icon':
      return ['Roadbook Icons', item.iconName || item.name || 'Roadbook icon']
    case 'polygon':
      return ['Zones', zoneKindSpec(polygonKind(item)).name]
    case 'tapeline':
      return ['Tape Lines', tapeVariantSpec(item.variant).name]
    case 'label':
      return ['Labels', item.text || '']
    default:
      // Of a later version.
      return ['Markers', (item as { name?: string }).name || 'Item']
  }
}

/**
 * Fields that are missing or blank leave no line; the others are trimmed and keep the order given
 * here.
 */
function contactLines({ name, callSign, phone, whatsapp, email }: MarshalContact): string[] {
  const fields = { Name: name, 'Call sign': callSign, Phone: phone, WhatsApp: whatsapp, Email: email }
  return Object.entries(fields).flatMap(([label, value]) =>
    value?.trim() ? `${label}: ${value.trim()}` : [],
  )
}

/** What is known of an item beyond its place. */
function detailLines(item: GeoSafetyItem, { waypoints }: Route, everywhere: readonly GeoSafetyItem[]) {
  // A contact is shown only for the icons in this set. The same contact on another icon, such as a
  // radio car, stays out of the document.
  if (item.type === 'icon' && MARSHAL_ICON_IDS.has(item.iconId)) return contactLines(item.contact ?? {})
  if (item.type === 'tapeline') return [`Length: ${Math.round(lengthMetres(itemCoordinates(item)))} m`]
  if (!isSpectatorArea(item)) return []
  return spectatorAreaLines(item.spectatorArea, {
    fromRoadM: polygonOffsetFromTrack(item, waypoints)?.metres,
    marshals: areaMarshalCount(item, everywhere),
  })
}

/**
 * `heldBy` is the index of the waypoint whose post holds the item; items of the stage have none.
 * The offset line is left out when there is no offset.
 */
function distanceLines(anchor: LatLng, route: Route, heldBy?: number): string[] {
  const { fromStart, fromPrev, toFinish, offset } = placeDistances(route, anchor, heldBy)
  return [
    `From start: ${fromStart}`,
    `From previous: ${fromPrev}`,
    `To finish: ${toFinish}`,
    ...(offset ? [`Offset: ${offset}`] : []),
  ]
}

/** Everything that stands on the safety plan: the posts in route order, then what no post holds. */
export function collectSafetyPlacemarks(route: Route): SafetyPlacemark[] {
  const everywhere = allSafetyItems(route)
  const describe = (
    item: GeoSafetyItem,
    post: string,
    postName: string,
    index?: number,
  ): SafetyPlacemark[] => {
    // An item without an anchor cannot be placed, so it yields nothing and is not counted in its
    // folder either.
    const anchor = itemAnchor(item)
    if (!anchor) return []
    const [folder, kind] = itemKindName(item)
    // A label is already named by its text, so it gets no tag. Zones and markers show the tag in
    // their title, as in "Spectator Area – Jump"; tapes and roadbook icons show it only in the
    // description.
    const tag = folder === 'Labels' ? '' : (item.name?.trim() ?? '')
    const title = tag && (folder === 'Zones' || folder === 'Markers') ? `${kind} – ${tag}` : kind
    const place = post === STAGE ? STAGE : `Post ${post}`
    const lines = [
      `Post: ${post}`,
      `Type: ${KINDS[folder]} – ${kind}`,
      `Category: ${itemCategory(item)}`,
      ...(tag ? [`Tag: ${tag}`] : []),
      ...distanceLines(anchor, route, index),
      `Coordinates: ${anchor.lat.toFixed(6)}, ${anchor.lng.toFixed(6)}`,
      ...detailLines(item, route, everywhere),
    ]
    const name = folder === 'Labels' ? title : `${title} · ${place}`
    return [{ folder, post, postName, name, description: lines.join('\n'), anchor, item }]
  }
  const posts = collectSafetyWaypoints(route).flatMap(({ index, number, waypoint, items }) => {
    const postName = waypoint.safetyData?.postName?.trim() ?? ''
    return items.flatMap((item) => describe(item, number, postName, index))
  })
  // Items of the stage come last and pass no index. The writer keeps this order, so the Stage
  // folder follows the posts.
  return [...posts, ...(route.stageGeoSafetyItems ?? []).flatMap((item) => describe(item, STAGE, ''))]
}

/**
 * Both the post value and the folder title of items that no post holds; comparing with it decides
 * whether "Post" is put before the number. It is read only inside functions, which is why it may
 * stand below their code.
 */
const STAGE = 'Stage'

/** The style and picture of a marker of the safety plan. */
export const safetyIconImageId = (iconId: string): string => `safety-${iconId}`

/** KML counts a colour from its alpha to its red. */
export function kmlColor(color: string, alpha?: string): string {
  // Takes the hex digits in pairs: "#00FF0040" gives red 00, green ff, blue 00 and alpha 40. With
  // "66" passed as `alpha` the result is "6600ff00". Missing pairs fall back, so an empty string
  // gives opaque black, "ff000000".
  const [red = '00', green = '00', blue = '00', own = 'ff'] =
    color
      .replace('#', '')
      .toLowerCase()
      .match(/[\da-f]{2}/g) ?? []
  return [alpha ?? own, blue, green, red].join('')
}

/** Links that lead to the place in a phone's map. */
export function navigationLinks({ lat, lng }: LatLng, name: string): [label: string, address: string][] {
  // Latitude comes first in these links, the reverse of the order in KML coordinates.
  const place = `${lat.toFixed(6)},${lng.toFixed(6)}`
  const links: [string, string, string][] = [
    ['Open in Google Maps', settings.VL_GOOGLE_MAPS, `q=${place}`],
    ['Open in Apple Maps', settings.VL_APPLE_MAPS, `ll=${place}&q=${encodeURIComponent(writable(name))}`],
  ]
  // A page that is not set in the settings removes its link, rather than leaving an address that
  // starts with "?".
  return links.filter(([, page]) => page).map(([label, page, query]) => [label, `${page}?${query}`])
}

/** The text that a viewer opens at a placemark. */
function balloonHtml({ description, anchor, name }: SafetyPlacemark): string {
  // The address needs escaping too, since the "&" between its parameters would otherwise stand raw
  // in an HTML attribute.
  const links = navigationLinks(anchor, name).map(
    ([label, address]) => `<a href="${escapeHtml(address)}">${escapeHtml(label)}</a>`,
  )
  // The lines are escaped before they are joined; the other way round, the breaks themselves would
  // show as text.
  const lines = description.split('\n').map(escapeHtml).join('<br/>')
  return cdataSection([lines, links.join(' · ')].filter(Boolean).join('<br/><br/>'))
}

/**
 * KML wants longitude before latitude, separated by commas without spaces, because a space begins
 * the next point.
 */
const coordinates = (points: readonly LatLng[]): string =>
  text('coordinates', points.map(({ lat, lng }) => `${lng},${lat},0`).join(' '))

const lineStyle = (color: string, width: number): string =>
  element('LineStyle', text('color', kmlColor(color)), text('width', width))

/** How the item looks, and where it lies. */
function shapeXml({ item, anchor }: SafetyPlacemark, packed: ReadonlySet<string>): string {
  const pin = point(anchor.lat, anchor.lng)
  switch (item.type) {
    case 'polygon': {
      const { fill, stroke } = zoneKindSpec(polygonKind(item))
      const ring = itemCoordinates(item)
      // A KML ring must end at its first point, so three corners are written as four. Fewer than
      // three points form no area and are left as they are.
      const closed = ring.length < 3 ? ring : [...ring, ring[0]!]
      // The alpha is fixed, so an area stays translucent even if its chosen colour has another
      // alpha. The outline keeps its own.
      const inside = element('PolyStyle', text('color', kmlColor(item.fillColor || fill, '66')))
      return (
        element('Style', lineStyle(item.strokeColor || stroke, 3), inside) +
        element('Polygon', element('outerBoundaryIs', element('LinearRing', coordinates(closed))))
      )
    }
    case 'tapeline':
      return (
        element('Style', lineStyle(tapeVariantSpec(item.variant).color, 5)) +
        element('LineString', text('tessellate', 1), coordinates(itemCoordinates(item)))
      )
    case 'label': {
      // A scale of 0 hides the pin, so the text alone is seen at the point.
      const noPin = element('IconStyle', text('scale', 0))
      return element('Style', noPin, element('LabelStyle', text('scale', 1.2))) + pin
    }
    case 'roadbook-icon':
      return iconStyleUrl(item.roadbookIconId, packed) + pin
    default:
      // Must be the same id under which `packImages` stored the picture, or the marker would not
      // find it.
      return iconStyleUrl(safetyIconImageId(item.iconId), packed) + pin
  }
}

/**
 * The balloon goes in through `element` rather than `text`, because it is already a CDATA section
 * and must not be escaped again.
 */
const placemarkXml = (placemark: SafetyPlacemark, packed: ReadonlySet<string>): string =>
  element(
    'Placemark',
    text('name', placemark.name),
    element('description', balloonHtml(placemark)),
    shapeXml(placemark, packed),
  )

const postFolderTitle = ({ post, postName }: SafetyPlacemark): string =>
  post === STAGE ? STAGE : postName ? `Post ${post} – ${postName}` : `Post ${post}`

/** The safety plan as a folder for each post; empty without items. */
export function safetyPlanFolderXml(
  placemarks: readonly SafetyPlacemark[],
  packed: ReadonlySet<string>,
): string {
  if (!placemarks.length) return ''
  // A Set keeps the order of first appearance, so the folders follow the collected order: the
  // posts along the route, then the stage.
  const posts = [...new Set(placemarks.map(({ post }) => post))]
  const folders = posts.map((post) => {
    const held = placemarks.filter((placemark) => placemark.post === post)
    // Collects one kind after another, and items of the same kind keep the order in which they
    // were collected.
    const sorted = SAFETY_SUBFOLDER_ORDER.flatMap((name) => held.filter(({ folder }) => folder === name))
    const xml = sorted.map((placemark) => placemarkXml(placemark, packed))
    // `held` is never empty, as the posts were taken from these same placemarks, so its first one
    // can supply the title.
    return folder(postFolderTitle(held[0]!), `${held.length} item(s)`, ...xml)
  })
  return folder(FOLDERS_BESIDE_ROUTE.safetyPlan, `The safety plan: ${placemarks.length} item(s)`, ...folders)
}
