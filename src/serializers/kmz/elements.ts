import { escapeXmlText } from '@/serializers/xml/writeXml'

/*
 * The document is written as one text: a route's waypoints stand in it several times. What comes from the
 * roadbook goes through `text`, the rest is markup already.
 */

/** An element around markup. */
export const element = (name: string, ...inner: string[]): string => `<${name}>${inner.join('')}</${name}>\n`

/** An element that holds a text. */
export const text = (name: string, value: string | number): string =>
  `<${name}>${escapeXmlText(String(value))}</${name}>`

export const folder = (name: string, description: string, ...inner: string[]): string =>
  element('Folder', text('name', name), description && text('description', description), '\n', ...inner)

/** A text for a viewer that takes it for HTML. */
export const escapeHtml = (value: string): string =>
  value.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;').replace(/"/g, '&quot;')

export const point = (lat: number, lon: number, ele: number | null = 0): string =>
  element('Point', text('coordinates', `${lon},${lat},${ele || 0}`))

export const styleUrl = (id: string): string => text('styleUrl', `#${id}`)

/** The style of a packed picture. */
export const iconStyle = (imageId: string): string => `iconStyle_${imageId}`

/** A picture where it was packed, else the plain pin of a control. */
export const iconStyleUrl = (imageId: string | undefined, packed: ReadonlySet<string>): string =>
  styleUrl(imageId && packed.has(imageId) ? iconStyle(imageId) : 'controlPointStyle')

/** What stands on the map beside the route, by its folders: an import of the map leaves them out. */
export const FOLDERS_BESIDE_ROUTE = {
  organizerNotes: 'Organizer Notes',
  safetyPlan: 'Safety Plan',
  distanceMarkers: 'ET Distance Icons',
}

/** Holds the track from its start to its end, in pieces that are driven one after the other. */
export const TRACK_FOLDER = 'Red/Blue - Special Stage and Transit Sections'
