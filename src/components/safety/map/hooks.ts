/*
 * Connects the planner's page events to the map and the store. Each event runs one answer, which
 * commits a selection or an area to the store, moves the view through the print frames or the
 * camera, or hands over to the drawing tools. Which post an area is stored for comes from the
 * shared plan facts, while stepping starts from the raw selected waypoint. Call it inside a Vue
 * scope: listeners and the pending timer are released when that scope ends.
 */
import { onScopeDispose, ref, type Ref } from 'vue'
import { easeToPoint } from '@/components/map/camera/scrollRequests'
import type { MapContext } from '@/components/map/context'
import { toast } from '@/toasts'
import { t } from '@/configs/i18nPage'
import { emitter, type PageEvents } from '@/emitter'
import { findGeoSafetyItem, itemAnchor, itemsOf } from '@/model/safety/items'
import {
  captureTargetFor,
  frameBoundsFor,
  stageItemsBounds,
  type CaptureTarget,
} from '@/utils/safetyPlan/frames'
import { areaMembers, releaseCovers } from '@/utils/safetyPlan/postArea'
import { collectSafetyWaypoints, coveredBy, postNumberFor, type SafetyPost } from '@/utils/safetyPlan/posts'
import type { PrintFrames } from './frames/printFrames'
import type { PlanFacts } from './planFacts'
import type { SafetyTools } from './tools'

const FLASH_MS = 900
/** At least so near, a post's surroundings can be told apart. */
const POST_ZOOM = 17

/** The post one step away, round the ends; from elsewhere the next one in that direction. */
export function steppedPost(
  posts: readonly SafetyPost[],
  from: number,
  step: -1 | 1,
): SafetyPost | undefined {
  const at = posts.findIndex(({ index }) => index === from)
  // With four posts, a step back from the first gives -1 % 4 = -1, which at() reads as the last; a
  // step on from the last gives 4 % 4 = 0, the first.
  if (at >= 0) return posts.at((at + step) % posts.length)
  // Relies on posts in ascending order of index. With posts at 3, 7 and 12, going on from 8 finds
  // 12 and going back finds 7; past either end the search comes up empty and the fallback wraps
  // round.
  return step > 0
    ? (posts.find(({ index }) => index > from) ?? posts[0])
    : (posts.findLast(({ index }) => index <= from) ?? posts.at(-1))
}

/**
 * Does on the map what the planner's panels and the store ask for. Gives a switch that is on for a
 * moment after a post's area was stored.
 */
export function followPlannerEvents(
  context: MapContext,
  frames: PrintFrames,
  tools: SafetyTools,
  { postIndex, post }: PlanFacts,
): Ref<boolean> {
  const { map, store } = context
  const { roadbook, view } = store.state
  const preview = (target: CaptureTarget) => void frames.fitTarget(target, true)
  const selectWaypoint = (index: number) => {
    store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }
  const hasJustStored = ref(false)
  let flashTimer: ReturnType<typeof setTimeout> | undefined

  function flash(): void {
    clearTimeout(flashTimer)
    hasJustStored.value = false
    // Vue batches changes made in one go, so switching off and on at once would show nothing when
    // the switch was already on. The timeout lets the off state through first. Both timers share
    // one handle, so a new flash or the scope's end cancels whichever is pending.
    flashTimer = setTimeout(() => {
      hasJustStored.value = true
      flashTimer = setTimeout(() => (hasJustStored.value = false), FLASH_MS)
    })
  }

  function setFrame(): void {
    const index = postIndex.value
    if (index < 0) return
    const route = roadbook.roadbook
    const members = areaMembers(route, index, frames.waypointsInPrintSquare())
    // Covers hold the waypoints' t_uuid, whereas the commits below address waypoints by position.
    const covers = members.map((member) => route.waypoints[member]!.t_uuid)
    const printFrame = frames.currentViewFrame()
    // Other posts' changed covers are committed before this post gets its own. The inner covers
    // belongs to the released post and hides the outer one.
    for (const { index: waypointId, covers } of releaseCovers(route, index, members))
      store.commit('updateWaypointSafetyData', { waypointId, safetyData: { covers } })
    store.commit('updateWaypointSafetyData', { waypointId: index, safetyData: { printFrame, covers } })
    flash()
    const parts = [
      `${t('Post Area Stored for Post')} ${postNumberFor(roadbook.roadbook.waypoints, index)}`,
      ...(members.length
        ? [`${members.length} ${members.length === 1 ? t('Waypoint Included') : t('Waypoints Included')}`]
        : []),
      ...(printFrame.scale ? [] : [t('Zoom Not Verified')]),
    ]
    toast.success(parts.join(' · '), { stays: 3000 })
  }

  function stepPost(step: -1 | 1): void {
    const next = steppedPost(collectSafetyWaypoints(roadbook.roadbook), roadbook.selectedWptId, step)
    if (!next) return
    selectWaypoint(next.index)
    preview(captureTargetFor(next.waypoint, next.items))
  }

  function showPost(index: number): void {
    if (index < 0) {
      const bounds = stageItemsBounds(roadbook.roadbook)
      if (bounds) preview({ bounds })
      return
    }
    if (!roadbook.roadbook.waypoints[index]) return
    selectWaypoint(index)
    // Only ever zooms in: from zoom 12 it goes to 17, from 18 it stays at 18.
    easeToPoint(context, index, Math.max(map.getZoom(), POST_ZOOM))
  }

  function showItem(eId: string): void {
    const found = findGeoSafetyItem(roadbook.roadbook, eId)
    if (!found) return
    const anchor = itemAnchor(found.item)
    // An item held by no waypoint has a negative index and leaves the waypoint selection as it is.
    if (found.waypointIndex >= 0) selectWaypoint(found.waypointIndex)
    if (anchor) {
      const position = { lat: anchor.lat, lon: anchor.lng }
      preview({ bounds: frameBoundsFor(position, [found.item], { minRadiusM: 80, padFraction: 0.3 }) })
    }
    tools.select(eId, false)
  }

  // Whoever asks for a waypoint sees its post as it prints.
  context.showsPoint = (index) => {
    if (!view.geoSafetyModeActive) return false
    const { waypoints } = roadbook.roadbook
    const covering = coveredBy(waypoints, index)
    // A covered waypoint has its covering post shown: if 8 is covered by 6, post 6 is wanted. The
    // result is false where the wanted waypoint is not among the collected posts.
    const wanted = covering < 0 ? index : covering
    const shown = collectSafetyWaypoints(roadbook.roadbook).find((one) => one.index === wanted)
    if (shown) preview(captureTargetFor(shown.waypoint, shown.items))
    return shown !== undefined
  }

  const answers: { [K in keyof PageEvents]?: (...payload: PageEvents[K]) => void } = {
    'safety-complete-drawing': () => tools.completeDrawing(),
    'safety-cancel-drawing': tools.cancelDrawingOrDeselect,
    'safety-deselect': () => tools.select(null),
    'safety-set-frame': setFrame,
    'safety-preview-frame': () => post.value && preview(captureTargetFor(post.value, itemsOf(post.value))),
    'safety-step-post': stepPost,
    'safety-show-post': showPost,
    'safety-show-item': showItem,
  }
  for (const [event, answer] of Object.entries(answers)) {
    // Object.entries loses the link between an event and its payload, so one event name stands in
    // for the type of all of them; at run time the real name is used.
    const name = event as 'safety-deselect'
    emitter.on(name, answer as () => void)
    onScopeDispose(() => emitter.off(name, answer as () => void))
  }
  onScopeDispose(() => clearTimeout(flashTimer))
  return hasJustStored
}
