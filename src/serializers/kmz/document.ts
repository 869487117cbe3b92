/*
 * Builds the richer KML document that goes with a set of packed pictures. Shared styles come
 * first, then folders for waypoints, organizer notes, safety plan, distance markers and track,
 * whose placemarks refer to the styles by id. The ids in `images.packed` tie the two together:
 * each gets a style here, and the folder builders are given the same set or images to choose from.
 */
import { settings } from '@/configs/settings'
import type { Route } from '@/model/types'
import { escapeAttribute } from '@/serializers/xml/writeXml'
import { element, folder, FOLDERS_BESIDE_ROUTE, iconStyle, point, styleUrl, text } from './elements'
import type { EtMarkerExport } from './etIconMarkers'
import { etMarkerImageId, imagePath, type KmzImages } from './images'
import { organizerNotesFolderXml, type OrganizerPlacemark } from './organizerFolders'
import { safetyPlanFolderXml, type SafetyPlacemark } from './safetyFolders'
import { buildColoredSegments, trackFoldersXml } from './track'
import { waypointFoldersXml } from './waypointFolders'
import { waypointPlacemarks } from './waypoints'

const style = (id: string, ...inner: string[]): string =>
  `<Style id="${escapeAttribute(id)}">${inner.join('')}</Style>\n`

/** A public pin; without its server the viewer's own. */
const pin = (id: string, color: string, scale: string, labelScale: string, picture: string): string => {
  const server = settings.VL_KML_PINS
  // With no server set, `icon` is empty as well: the style keeps its colour and scale but names no
  // picture.
  const icon = server && element('Icon', text('href', `${server}/mapfiles/kml/paddle/${picture}`))
  return style(
    id,
    element('IconStyle', text('color', color), text('scale', scale), icon),
    element('LabelStyle', text('scale', labelScale)),
  )
}

/**
 * The id goes through `iconStyle`, as it does in the placemarks' style links; change one side
 * alone and the links lead nowhere. The hot spot at half the width and height centres the picture
 * on its position.
 */
const picturePin = (id: string): string =>
  style(
    iconStyle(id),
    element(
      'IconStyle',
      text('scale', '1.2'),
      element('Icon', text('href', imagePath(id))),
      '<hotSpot x="0.5" y="0.5" xunits="fraction" yunits="fraction"/>',
    ),
    element('LabelStyle', text('scale', '1.0')),
  )

/**
 * KML colours run alpha, blue, green, red: "ff0000ff" is opaque red, and "cc00a5ff" an orange of
 * 80 percent opacity (204 of 255).
 */
const line = (id: string, color: string, width: number): string =>
  style(id, element('LineStyle', text('color', color), text('width', width)))

/**
 * The distance is printed as it stands and the units just pick the word behind it, so nothing is
 * converted here. A missing total gives "0.00".
 */
const describe = ({ waypoints, settings: { units }, t_totalDistance }: Route): string =>
  [
    `Total Distance: ${(t_totalDistance || 0).toFixed(2)} ${units === 'statute' ? 'miles' : 'kilometers'}`,
    `Waypoints: ${waypoints.filter(({ show }) => show).length}`,
    'Created with Velmora',
  ].join('\n')

/** The distance markers as pictures of cards. */
function etMarkersXml(markers: readonly EtMarkerExport[], { packed }: KmzImages): string {
  // A marker whose picture was not packed is left out, as no style would exist for its link.
  const drawn = markers.filter((marker) => packed.has(etMarkerImageId(marker)))
  if (!drawn.length) return ''
  const placemarks = drawn.map((marker) =>
    element('Placemark', styleUrl(iconStyle(etMarkerImageId(marker))), point(marker.lat, marker.lon)),
  )
  // `deserialize` skips folders by this name. Under another name, the markers would come back as
  // waypoints on import.
  return folder(FOLDERS_BESIDE_ROUTE.distanceMarkers, '', ...placemarks)
}

export function serializeEnhancedKML(
  route: Route,
  images: KmzImages,
  markers: readonly EtMarkerExport[] = [],
  organizer: readonly OrganizerPlacemark[] = [],
  safety: readonly SafetyPlacemark[] = [],
): string {
  const packed = new Set(images.packed.keys())
  const content = [
    text('name', route.name || 'Velmora Roadbook'),
    text('description', describe(route)),
    pin('waypointStyle', 'ff0000ff', '1.0', '0.9', 'wht-blank.png'),
    pin('controlPointStyle', 'ff00ff00', '1.2', '1.0', 'grn-blank.png'),
    ...[...packed].map(picturePin),
    line('trackStyleRed', 'ff0000ff', 5),
    line('trackStyleBlue', 'ffff0000', 5),
    line('trackStyleOrange', 'cc00a5ff', 20),
    line('trackStyleYellow', 'cc00ffff', 15),
    folder(
      'Waypoints',
      'Rally waypoints and control points',
      waypointFoldersXml(waypointPlacemarks(route, images.ofWaypoints)),
    ),
    organizerNotesFolderXml(organizer, packed, route),
    safetyPlanFolderXml(safety, packed),
    etMarkersXml(markers, images),
    trackFoldersXml(buildColoredSegments(route.waypoints, route.current_style === 'road_rally')),
  ]
  const document = element('Document', ...content)
  // The XML declaration has to be the very first thing in the text, so nothing may be put before
  // it, not even a blank.
  return `<?xml version="1.0" encoding="UTF-8"?>\n<kml xmlns="http://www.opengis.net/kml/2.2">${document}</kml>\n`
}
