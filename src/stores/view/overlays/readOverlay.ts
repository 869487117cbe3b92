/*
 * Turns the file at a path into markers and tracks for the map. The file's ending selects the
 * parser, and KML and KMZ share one way with a limit on markers. What comes back is then checked:
 * content without markers and tracks is refused, and a file that breaks off gives a warning but is
 * still used.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { overlay as ofRoadbook } from '@/serializers/json/overlay'
import { overlay as ofKml } from '@/serializers/kml/overlay'
import { overlayWithTracks as ofGpx } from '@/serializers/openrally/overlay'
import { endingOf, readRoadbook, readText } from '@/stores/roadbook/files/readRoadbook'
import { toast } from '@/toasts'
import type { OverlayContent } from '@/types/map'

/** Some KML files hold every shop of a country. */
const MOST_KML_MARKERS = 600

function readKml(text: string, name: string): OverlayContent {
  // Asks for one marker more than the limit to learn whether there are more: 601 lead to the
  // warning and a cut to 600, while exactly 600 pass without one.
  const { markers, ...rest } = ofKml(text, MOST_KML_MARKERS + 1)
  if (markers.length > MOST_KML_MARKERS)
    toast.warning(
      `${name}: ${t('The map shows only the first {{count}} points of the file.', { count: MOST_KML_MARKERS })}`,
    )
  return { markers: markers.slice(0, MOST_KML_MARKERS), ...rest }
}

async function read(path: string): Promise<OverlayContent> {
  switch (endingOf(path)) {
    case '.gpx':
      return ofGpx(await readText(path))
    case '.kml':
      return readKml(await readText(path), platform.fileSystem.basename(path))
    case '.kmz':
      // A KMZ file is a ZIP archive, so its KML text is extracted first; a warning still names the
      // archive.
      return readKml(await platform.zip.extractKml(path), platform.fileSystem.basename(path))
    default:
      // Any other ending is read as a roadbook, of which only the route is used.
      return ofRoadbook((await readRoadbook(path)).route)
  }
}

/** Reads a file of any kind that can be opened as something for the map; rejects with the reason why not. */
export async function readOverlay(path: string): Promise<OverlayContent> {
  const content = await read(path)
  if (!content.markers.length && !content.tracks.length)
    throw new Error(t('The file holds no track and no waypoint.'))
  if (content.isCut)
    toast.warning(
      `${platform.fileSystem.basename(path)}: ${t('The file breaks off before its end. What stood behind that is missing.')}`,
    )
  return content
}
