/*
 * Writes the open roadbook as GPX, KML, KMZ, CSV or PDF. Each exporter only describes its work and
 * hands it to `exportFile`, which turns it away during a save, settles the path, shows the loader
 * and then calls `write` with the route. Slow preparation therefore starts only once a path is
 * known, and a cancelled dialog costs nothing. What `write` returns goes to the disk; what it
 * throws becomes the failure notice and rejects the export.
 */
import { platform } from '@/api/platformAPI'
import { drawCell } from '@/components/cell/drawCell'
import { t } from '@/configs/i18nPage'
import { organizerSuite } from '@/configs/organizerSuite'
import { CANVAS_SCALE } from '@/constants'
import { FILE_KINDS } from '@/model/fileKinds'
import { serialize as serializeErtf, type ErtfDevice } from '@/serializers/ertf'
import { serialize as serializeKml } from '@/serializers/kml/serialize'
import { serialize as serializeKmz } from '@/serializers/kmz/serialize'
import { profileOf, type GpxDevice } from '@/serializers/openrally/deviceProfiles'
import { serialize as serializeGpx } from '@/serializers/openrally/serialize'
import { ensureElevationDataReady } from '@/services/elevation/ensureElevationDataReady'
import { ensureItineraryRows } from '@/stores/itinerary/rows'
import type { ProgramStore } from '@/stores'
import type { ExportRequest, GpxExportRequest } from '@/stores/roadbook/types'
import { generateElevationProfileSVG } from '@/utils/elevation/gpxProfile'
import { exportFile } from './exporting'
import { kmzArtwork } from './kmzArtwork'

/** The roadbook for a rally computer or tracker, or for everything that reads GPX. */
export function exportGpxAs(store: ProgramStore, request: GpxExportRequest = {}): Promise<void> {
  // `reportDevice` only reaches the usage count, and only when `device` is absent; the file itself
  // is shaped by `device` alone.
  const { device, reportDevice, filePath } = request
  const { roadbook: state, view } = store.state
  return exportFile(store, {
    success: t('GPX Exported Successfully'),
    failure: t('Failed to Export GPX File'),
    filter: FILE_KINDS.gpx,
    format: device === 'Plain GPX' ? 'plain_gpx' : 'openrally_gpx',
    device: device ?? reportDevice,
    filePath,
    // Runs after the dialog, so the view and the fuel range are read as they stand then, not as
    // they were when the export was asked for.
    write: async (route) => {
      // Who hides the profile doesn't wait for it either.
      if (view.showElevationProfile && tellsElevations(device)) {
        store.commit('setLoaderText', t('Preparing elevation data...'))
        // Must finish before serializing, since the elevations it completes are read from the
        // route. The loader's text is put back afterwards because the export is still going on.
        await ensureElevationDataReady()
        store.commit('setLoaderText', t('Exporting...'))
      }
      return serializeGpx(route, {
        device,
        fuelRange: state.fuelrange.toFixed(0),
        // The requested size multiplies the canvas scale, so size 2 draws at twice the scale of
        // size 1.
        capturePicture: async (waypoint, kind, size) =>
          (await drawCell(route, waypoint, kind)).png(CANVAS_SCALE * size),
        elevationProfile: generateElevationProfileSVG,
      })
    },
  })
}

/** Whether a file is worth waiting for elevations. Plain GPS devices take what is there. */
function tellsElevations(device?: GpxDevice): boolean {
  // A profile with `openRally` and `stageInfo` true waits even if `ele` is off; without
  // `openRally` neither of the two matters. Only a literal true counts for `stageInfo`.
  const { openRally, ele, stageInfo } = profileOf(device)
  return openRally && (ele || stageInfo === true)
}

export const exportKmlAs = (store: ProgramStore, { filePath }: ExportRequest = {}) =>
  exportFile(store, {
    success: t('KML Exported Successfully'),
    failure: t('Failed to Export KML File'),
    filter: FILE_KINDS.kml,
    format: 'kml',
    filePath,
    write: serializeKml,
  })

/** The roadbook for globes and map viewers, with its pictures and its safety plan. */
export const exportKmzAs = (store: ProgramStore, { filePath }: ExportRequest = {}) =>
  exportFile(store, {
    success: t('KMZ Exported Successfully'),
    failure: t('Failed to Export KMZ File'),
    filter: FILE_KINDS.kmz,
    format: 'kmz',
    loader: t('Exporting to KMZ...'),
    filePath,
    // The itinerary rows are awaited first, as the serializer takes them finished; its result is
    // then packed into the archive that gets written.
    write: async (route) =>
      platform.zip.createKmz(
        await serializeKmz(route, { itineraryRows: await ensureItineraryRows(store), artwork: kmzArtwork }),
      ),
  })

/** Positions of the controls for trackers that take a table. */
export const exportErtfAs = (store: ProgramStore, device: ErtfDevice = 'legacy') =>
  exportFile(store, {
    success: t('CSV Exported Successfully'),
    failure: t('Failed to Export CSV File'),
    filter: FILE_KINDS.csv,
    format: 'ertf_csv',
    device,
    // The device chosen here decides the table's layout as well as being counted. No path can be
    // passed in, so this export has to ask for one.
    write: (route) => serializeErtf(route, device),
  })

/** The roadbook as a PDF, printed as the view's preferences say. */
export async function exportPdfAs(store: ProgramStore, { filePath }: ExportRequest): Promise<void> {
  const { roadbook: state, view } = store.state
  // Unlike the other exports this one remembers its folder as `lastOpenDir`, so a PDF also moves
  // the place where dialogs for opening may start.
  await exportFile(store, {
    success: t('PDF Exported Successfully'),
    failure: t('Failed to Export PDF'),
    filter: FILE_KINDS.pdf,
    format: 'pdf',
    filePath,
    remembered: 'lastOpenDir',
    async write(route) {
      // The PDF has its own preference for the profile; hiding it in the view, which spares a GPX
      // export the wait, changes nothing here.
      if (view.pdfIncludeElevationProfile) {
        store.commit('setLoaderText', t('Preparing elevation data...'))
        await ensureElevationDataReady()
      }
      // Kept in a constant because the progress text below is built on it.
      const preparing = t('Preparing PDF...')
      store.commit('setLoaderText', preparing)
      // The PDF writer is large and not needed to edit.
      const { generatePdf } = await import('@/components/print/generatePdf')
      // Gathered after the waits above, so preferences are taken as late as possible. Without the
      // organizer suite the variant is 'clean', whatever the view holds.
      const options = {
        pageSize: view.pdfPageSize,
        rollWidth: view.pdfRollWidth,
        alignCenter: view.pdfAlignCenter,
        includeLexicon: view.pdfIncludeLexicon,
        includeElevationProfile: view.pdfIncludeElevationProfile,
        organizerVariant: organizerSuite ? view.pdfOrganizerVariant : 'clean',
        fuelRange: state.fuelrange,
        itineraryRows: await ensureItineraryRows(store),
      } as const
      // Progress replaces the loader's text as the writer reports it: 3 of 12 reads "Preparing
      // PDF... 3 / 12" in English.
      return generatePdf(route, options, (done, all) =>
        store.commit('setLoaderText', `${preparing} ${done} / ${all}`),
      )
    },
  })
}
