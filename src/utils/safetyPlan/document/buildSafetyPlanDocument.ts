/*
 * Builds the whole plan, one page per post, from the route and the functions handed in as `deps`.
 * For each post it works out the target, takes the picture, decides which items are visible and
 * then fills the page from the record, the itinerary and the items. A failed picture, row drawing,
 * elevation, QR code or icon costs that piece alone and not the page. When all pages are done, the
 * assets are summed from them and from the items of the stage.
 */
import { allPlacedItems, type PlacedItem } from '@/model/safety/items'
import type { Route } from '@/model/types'
import type { CaptureResult } from '../capture'
import { stageLengthText, unitsOf } from '../context'
import { captureTargetFor, groundOf, itemsWithin, type CaptureTarget } from '../frames'
import { collectSafetyWaypoints, effectiveMarshals, stageTextFor, type SafetyPost } from '../posts'
import { spectatorAreaBlocks } from './areaBlocks'
import { assetSummaryFor, marshalRoster } from './assets'
import { legendFor, safetyItemSummary } from './legend'
import type { LegendRow, SafetyPlanDocument, SafetyPlanExportDeps, SafetyPlanPage } from './types'

const UNKNOWN_ELEVATION = '–'

const itemOf = ({ item }: PlacedItem) => item

/** Where there is no picture to go by, the ground that it would have shown tells what is on it. */
function othersShown(
  others: readonly PlacedItem[],
  target: CaptureTarget,
  capture: CaptureResult | null,
): PlacedItem[] {
  // The capture reports which candidates it holds, and that goes before any reckoning from the
  // target.
  if (capture) return others.filter(({ item }) => capture.insideIds.has(item.eId))
  return itemsWithin(groundOf(target), others)
}

/** Pictures of icons, each asked for once. */
function iconPictures({ iconImage }: Pick<SafetyPlanExportDeps, 'iconImage'>) {
  // Holds promises and not finished pictures, so rows that ask while the first request is running
  // share it. A failure is kept as null and isn't tried again.
  const pictures = new Map<string, Promise<string | null>>()
  return async (row: LegendRow): Promise<LegendRow> => {
    if (row.kind !== 'icon' || !row.iconSrc) return row
    let picture = pictures.get(row.iconSrc)
    if (!picture) pictures.set(row.iconSrc, (picture = iconImage(row.iconSrc).catch(() => null)))
    return { ...row, iconImage: await picture }
  }
}

/**
 * Gathers the safety plan. One post follows the other, since each picture moves the one map.
 */
export async function buildSafetyPlanDocument(
  route: Route,
  deps: SafetyPlanExportDeps,
): Promise<SafetyPlanDocument> {
  const { waypoints, stageGeoSafetyItems = [] } = route
  const posts = collectSafetyWaypoints(route)
  const placed = allPlacedItems(route)
  const all = placed.map(itemOf)
  // Taken from the whole route, since a label of one post may lie on the ground that another
  // post's picture shows.
  const labels = all.filter(({ type }) => type === 'label')
  const withPicture = iconPictures(deps)

  async function pageOf(post: SafetyPost, ordinal: number): Promise<SafetyPlanPage> {
    const { index, waypoint, items, coveredIndices } = post
    const { safetyData: record = {}, lat, lon } = waypoint
    // The post and the waypoints that it covers. With post 4 covering 5 and 6, things placed at
    // any of the three are its own.
    const held = new Set([index, ...coveredIndices])
    const own = placed.filter(({ waypointIndex }) => held.has(waypointIndex))
    const others = placed.filter(({ waypointIndex }) => !held.has(waypointIndex))
    const target = captureTargetFor(waypoint, items)
    // A failed capture becomes null: the page then has no picture and no callouts, and its bounds
    // come from the target.
    const capture = await deps
      .capture({ target, labels, candidates: others.map(itemOf) })
      .catch((): null => null)
    // The post's own items stay in even when they lie outside the picture; those of others must be
    // on it. This list feeds the legend and the summary, while marshals and roster go by the
    // post's items alone.
    const visible = [...own, ...othersShown(others, target, capture)].map(itemOf)
    // Undefined on failure, which leaves both drawings of the row null.
    const cells = await deps.rowSvgs(waypoint).catch(() => undefined)
    // One that is no entry any more has left its things to the post, but has no row.
    const covered = coveredIndices.map((at) => waypoints[at]!).filter(({ show }) => show)
    const context = deps.contextFor(waypoint)
    // The fields that wait do so one after another, in the order written; the icons of the legend
    // load together.
    return {
      index,
      ordinal,
      postNumber: post.number,
      postName: record.postName ?? '',
      stageText: stageTextFor(waypoints, index),
      stageName: route.name ?? '',
      distances: deps.distancesFor(index),
      approachSpeed: record.approachSpeed ?? '',
      spectators: record.spectatorsExpected ?? '',
      marshals: effectiveMarshals(record, items),
      radio: record.radioType ?? '',
      signal: Number(record.signalStrength) || 0,
      dataType: record.dataType ?? '',
      context,
      lat,
      lon,
      coordText: deps.coordText(waypoint),
      elevation: await deps.elevationFor(waypoint).catch(() => UNKNOWN_ELEVATION),
      notes: record.notes ?? '',
      areaDetails: spectatorAreaBlocks(own.map(itemOf), waypoints, all),
      marshalRoster: marshalRoster(items),
      mapImage: capture?.image ?? null,
      callouts: capture?.callouts ?? [],
      bounds: capture?.bounds ?? groundOf(target),
      frameSource: 'frame' in target ? 'manual' : 'auto',
      tulipSvg: cells?.tulip ?? null,
      notesSvg: cells?.notes ?? null,
      renderRow: deps.rowRenderer(waypoint),
      coveredRows: covered.map(deps.rowRenderer),
      coveredIndices,
      coversText: covered.length ? [waypoint, ...covered].map(deps.controlLabel).join(' + ') : '',
      organizerNote: context.organizerNote,
      qrImage: await deps.qr(waypoint).catch(() => null),
      legend: await Promise.all(legendFor(visible, waypoint).map(withPicture)),
      summary: safetyItemSummary(visible),
    }
  }

  const pages: SafetyPlanPage[] = []
  // A plain loop with `await`, because captures that ran side by side would move the map under
  // each other.
  for (const post of posts) {
    // The length is read before the push, so ordinals start at 1. With three posts, progress is
    // then reported as 1, 2 and 3 of 3.
    pages.push(await pageOf(post, pages.length + 1))
    deps.onProgress(pages.length, posts.length)
  }
  // The date is the UTC day, which near midnight can differ from the local one. Pages and posts
  // have the same order and length, so `posts[at]` is the post of that page.
  return {
    title: route.name ?? 'Safety Plan',
    stageLength: stageLengthText(route),
    units: unitsOf(route),
    generatedAt: new Date().toISOString().slice(0, 10),
    posts: pages,
    assets: assetSummaryFor(
      pages.map(({ postNumber, postName, marshals }, at) => ({
        postNumber,
        postName,
        marshals,
        items: posts[at]!.items,
      })),
      stageGeoSafetyItems,
    ),
  }
}
