import type { KmzEntry } from '@/api/platformAPI'
import type { Route } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { serializeEnhancedKML } from './document'
import { collectEtMarkers } from './etIconMarkers'
import { imagePath, packImages, type KmzArtwork } from './images'
import { collectOrganizerPlacemarks } from './organizerFolders'
import { collectSafetyPlacemarks } from './safetyFolders'

export interface KmzOptions {
  itineraryRows?: readonly ItineraryRow[]
  artwork: KmzArtwork
}

/**
 * The roadbook for globes and map viewers, as the entries of its archive: the pictures of waypoints,
 * distance markers and safety items, and the document that shows them.
 */
export async function serialize(
  route: Route,
  { itineraryRows = [], artwork }: KmzOptions,
): Promise<KmzEntry[]> {
  const markers = collectEtMarkers(route)
  const organizer = collectOrganizerPlacemarks(stageFacts(route, itineraryRows))
  const safety = collectSafetyPlacemarks(route)
  const images = await packImages(route, { markers, organizer, safety }, artwork)
  const document = serializeEnhancedKML(route, images, markers, organizer, safety)
  return [
    ...[...images.packed].map(([id, data]) => ({ name: imagePath(id), data })),
    { name: 'doc.kml', data: document },
  ]
}
