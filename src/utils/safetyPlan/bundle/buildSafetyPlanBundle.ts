/*
 * Turns a finished plan into the entries of an archive: the JSON description first, then the
 * pictures of posts and icons, the PDF last. Placed items are first assigned to the post that
 * shows them, and each post then picks its own by that index. Pictures gather in one list on the
 * way, and the JSON refers to them by their path in the archive. A picture or icon that can't be
 * had is left out of both, so the paths in the JSON lead to an entry.
 */
import type { KmzEntry } from '@/api/platformAPI'
import { allPlacedItems } from '@/model/safety/items'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem } from '@/model/safety/types'
import { TAPE_VARIANTS, ZONE_KINDS } from '@/model/safety/vocabularies'
import type { Route } from '@/model/types'
import { dataUrlImage } from '@/utils/pictures/dataUrlImage'
import type { SafetyPlanDocument, SafetyPlanPage } from '../document/types'
import { captureTargetFor, sideOfFrame, USUAL_SIDE } from '../frames'
import type { PlanPdf } from '../pdf/renderSafetyPlan'
import { coveredBy } from '../posts'
import { trackStyleOf } from './trackStyle'

const SAFETY_BUNDLE_VERSION = 1
const PDF = 'plan.pdf'

/** An item with the position of the post that shows it; -1 for the stage. */
type BundleItem = GeoSafetyItem & { postIndex: number }

export interface BundleDeps {
  pdf: PlanPdf
  iconSvg(src: string): Promise<string | null>
  includeTrack: boolean
}

/**
 * An item on a waypoint that another post covers goes to that post. With post 4 covering waypoint
 * 6, an item of 6 gets 4; a negative answer from `coveredBy` leaves it at 6.
 */
function bundleItems(route: Route): BundleItem[] {
  return allPlacedItems(route).map(({ item, waypointIndex }) => {
    const covering = coveredBy(route.waypoints, waypointIndex)
    return { ...item, postIndex: covering < 0 ? waypointIndex : covering }
  })
}

/**
 * No frame stays undefined, and `JSON.stringify` then drops the key. A scale that is absent, zero
 * or negative becomes null.
 */
const frameOf = (frame: ReturnType<typeof framed>) =>
  frame && {
    lat: frame.lat,
    lon: frame.lon,
    zoom: frame.zoom,
    bearing: frame.bearing,
    pitch: frame.pitch,
    /** CSS pixels. */
    side: sideOfFrame(frame) ?? USUAL_SIDE,
    scale: frame.scale && frame.scale > 0 ? frame.scale : null,
  }

const framed = (target: ReturnType<typeof captureTargetFor>) => ('frame' in target ? target.frame : undefined)

/** The crew's viewer reads these names. */
function bundlePost(
  page: SafetyPlanPage,
  route: Route,
  items: readonly BundleItem[],
  { mapImage, pdfPage }: { mapImage: string | null; pdfPage?: number },
) {
  // Works on the reassigned index, so the things of covered waypoints count as the post's own,
  // both for the target below and for `itemIds`.
  const own = items.filter(({ postIndex }) => postIndex === page.index)
  const target = captureTargetFor(route.waypoints[page.index]!, own)
  const { context } = page
  return {
    index: page.index,
    ordinal: page.ordinal,
    postNumber: page.postNumber,
    postName: page.postName,
    lat: page.lat,
    lon: page.lon,
    distances: page.distances,
    approachSpeed: page.approachSpeed,
    spectators: page.spectators,
    marshals: page.marshals,
    radio: page.radio,
    signal: page.signal,
    dataType: page.dataType,
    avgSpeed: context.avgSpeed,
    firstDue: context.firstDue ?? '',
    controlOpens: context.controlOpens ?? '',
    elevation: page.elevation,
    notes: page.notes,
    coversText: page.coversText,
    areaDetails: page.areaDetails,
    marshalRoster: page.marshalRoster,
    bounds: page.bounds,
    frame: frameOf(framed(target)),
    pdfPage,
    mapImage,
    itemIds: own.map(({ eId }) => eId),
  }
}

/** The entries of the plan's archive for the crew's viewer. */
export async function buildSafetyPlanBundle(
  route: Route,
  plan: SafetyPlanDocument,
  { pdf, iconSvg, includeTrack }: BundleDeps,
): Promise<KmzEntry[]> {
  const items = bundleItems(route)
  const pictures: KmzEntry[] = []
  const posts = plan.posts.map((page, at) => {
    // Null for a page without a picture or with one of a kind that isn't taken; `mapImage` is then
    // null as well.
    const picture = dataUrlImage(page.mapImage)
    const name = picture && `posts/${page.ordinal}.${picture.ext}`
    if (picture) pictures.push({ name: name!, data: picture.bytes })
    return bundlePost(page, route, items, { mapImage: name, pdfPage: pdf.postPages[at] })
  })

  const icons: Record<string, { name: string; src: string }> = {}
  // A set, so that an icon placed many times is loaded and stored once. The empty array drops
  // items that are no icons.
  const iconIds = new Set(items.flatMap((item) => (item.type === 'icon' ? item.iconId : [])))
  for (const id of iconIds) {
    const icon = findSafetyIconById(id)
    // A failed load counts as no drawing: the icon is skipped and the rest of the archive still
    // gets built.
    const svg = icon && (await iconSvg(icon.src).catch(() => null))
    if (!svg) continue
    const src = `icons/${id}.svg`
    icons[id] = { name: icon.name, src }
    pictures.push({ name: src, data: svg })
  }

  // Filtered before `trackStyleOf` runs, because its stretches count points of this list. The
  // indices of posts and items still count in `route.waypoints`.
  const track = includeTrack
    ? route.waypoints.filter(({ lat, lon }) => Number.isFinite(lat) && Number.isFinite(lon))
    : []
  const { title, stageLength, units, generatedAt } = plan
  const bundle = {
    version: SAFETY_BUNDLE_VERSION,
    generator: 'Velmora',
    event: { name: title },
    days: [
      {
        title,
        stageLength,
        units,
        generatedAt,
        track: track.map(({ lat, lon }) => ({ lat, lng: lon })),
        trackStyle: trackStyleOf(track),
        routeIncluded: includeTrack,
        posts,
        items,
        pdf: PDF,
      },
    ],
    zoneKinds: ZONE_KINDS,
    tapeVariants: TAPE_VARIANTS,
    icons,
  }
  return [{ name: 'plan.json', data: JSON.stringify(bundle) }, ...pictures, { name: PDF, data: pdf.bytes }]
}
