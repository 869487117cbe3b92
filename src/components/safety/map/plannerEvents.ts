/*
 * Answers the planner's page events in two groups: one stores the area of the current post, the
 * other brings posts and items into view. Both work on the store's open roadbook and the print
 * frames, and the exported function joins them to the emitter and to the map context's request for
 * a waypoint. Views are fitted without waiting for the result. It has to run inside a Vue scope,
 * whose end releases the listeners and clears the timer.
 */
import { onScopeDispose, ref, type Ref } from 'vue'
import { easeToPoint } from '@/components/map/camera/scrollRequests'
import type { MapContext } from '@/components/map/context'
import { toast } from '@/toasts'
import { phrase } from '@/configs/i18n'
import { counted, t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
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
  // Compares waypoint positions, not places in the list, so a selected waypoint that is no post
  // gives -1 and goes on to the search below.
  const at = posts.findIndex(({ index }) => index === from)
  // A single post steps to itself, as any remainder by 1 is zero. From the first of three, a step
  // back gives -1, which at() takes from the end.
  if (at >= 0) return posts.at((at + step) % posts.length)
  // Needs posts sorted by index. With nothing selected (-1), a step on finds the first post, while
  // a step back matches none and falls back to the last.
  return step > 0
    ? (posts.find(({ index }) => index > from) ?? posts[0])
    : (posts.findLast(({ index }) => index <= from) ?? posts.at(-1))
}

/** Stores what the map shows as the area of the selected post; `hasJustStored` is on for a moment after that. */
function postAreas({ store }: MapContext, frames: PrintFrames, { postIndex }: PlanFacts) {
  const hasJustStored = ref(false)
  let flashTimer: ReturnType<typeof setTimeout> | undefined
  // One handle holds whichever of the two timers is pending, so this single clear is enough at any
  // moment.
  onScopeDispose(() => clearTimeout(flashTimer))

  function flash(): void {
    clearTimeout(flashTimer)
    hasJustStored.value = false
    // The switch goes on in a later task, so that Vue can first render it as off. Without the gap,
    // storing twice within 900 ms would leave it on throughout and the second flash would not be
    // seen.
    flashTimer = setTimeout(() => {
      hasJustStored.value = true
      flashTimer = setTimeout(() => (hasJustStored.value = false), FLASH_MS)
    })
  }

  function setFrame(): void {
    // This is the covering post where the selected waypoint is covered: with waypoint 7 selected
    // and covered by 5, the area is stored for 5.
    const index = postIndex.value
    if (index < 0) return
    const route = store.state.roadbook.roadbook
    // Taken before anything is committed, from the waypoints now inside the print square, so
    // members and frame describe the same view.
    const members = areaMembers(route, index, frames.waypointsInPrintSquare())
    const covers = members.map((member) => route.waypoints[member]!.t_uuid)
    const printFrame = frames.currentViewFrame()
    // All commits of one stored area run within a single step of the command history: first the
    // other posts' released covers, then this post's frame and covers.
    store.state.roadbook.commandHistory.stepOf(() => {
      for (const { index: waypointId, covers } of releaseCovers(route, index, members))
        store.commit('updateWaypointSafetyData', { waypointId, safetyData: { covers } })
      store.commit('updateWaypointSafetyData', { waypointId: index, safetyData: { printFrame, covers } })
    })
    flash()
    const parts = [`${t('Post Area Stored for Post')} ${postNumberFor(route.waypoints, index)}`]
    if (members.length) parts.push(counted(members.length, phrase('Waypoint Included|Waypoints Included')))
    // The area is stored even without a measured scale; the message then says so.
    if (!printFrame.scale) parts.push(t('Zoom Not Verified'))
    toast.success(parts.join(' · '), { stays: 3000 })
  }
  return { hasJustStored, setFrame }
}

/** Brings posts and items into view. */
function planViews(context: MapContext, frames: PrintFrames, tools: SafetyTools) {
  const { map, store } = context
  const { roadbook } = store.state
  const preview = (target: CaptureTarget) => void frames.fitTarget(target, true)
  const selectWaypoint = (index: number) => {
    store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }

  function stepPost(step: -1 | 1): void {
    const next = steppedPost(collectSafetyWaypoints(roadbook.roadbook), roadbook.selectedWptId, step)
    if (!next) return
    selectWaypoint(next.index)
    // Uses the post's own target, so a stored area and an automatic one take the same path.
    preview(captureTargetFor(next.waypoint, next.items))
  }

  /** A negative index stands for the stage. */
  function showPost(index: number): void {
    if (index < 0) {
      // Without bounds for the stage's items the view stays where it is.
      const bounds = stageItemsBounds(roadbook.roadbook)
      if (bounds) preview({ bounds })
      return
    }
    if (!roadbook.roadbook.waypoints[index]) return
    selectWaypoint(index)
    // POST_ZOOM is a lower limit: a map at 15 goes to 17, one at 19 keeps its zoom.
    easeToPoint(context, index, Math.max(map.getZoom(), POST_ZOOM))
  }

  function showItem(eId: string): void {
    const found = findGeoSafetyItem(roadbook.roadbook, eId)
    if (!found) return
    const anchor = itemAnchor(found.item)
    if (found.waypointIndex >= 0) selectWaypoint(found.waypointIndex)
    // An item without an anchor cannot be framed but is still selected below.
    if (anchor) {
      const position = { lat: anchor.lat, lon: anchor.lng }
      preview({ bounds: frameBoundsFor(position, [found.item], { minRadiusM: 80, padFraction: 0.3 }) })
    }
    tools.select(eId, false)
  }

  /** Shows the post that a waypoint belongs to as it prints; false where there is none. */
  function showPostOf(index: number): boolean {
    const covering = coveredBy(roadbook.roadbook.waypoints, index)
    // The covering post wins over the waypoint itself. The lookup then goes by waypoint position,
    // so a waypoint that is neither covered nor a post finds nothing and the view is left alone.
    const wanted = covering < 0 ? index : covering
    const shown = collectSafetyWaypoints(roadbook.roadbook).find((one) => one.index === wanted)
    if (shown) preview(captureTargetFor(shown.waypoint, shown.items))
    return shown !== undefined
  }
  return { preview, stepPost, showPost, showItem, showPostOf }
}

/**
 * Does on the map what the planner's panels and the store ask for. Gives a switch that is on for a
 * moment after a post's area was stored.
 */
export function followPlannerEvents(
  context: MapContext,
  frames: PrintFrames,
  tools: SafetyTools,
  facts: PlanFacts,
): Ref<boolean> {
  const { view } = context.store.state
  const { hasJustStored, setFrame } = postAreas(context, frames, facts)
  const { preview, stepPost, showPost, showItem, showPostOf } = planViews(context, frames, tools)
  const showFrame = () => {
    const post = facts.post.value
    if (post) preview(captureTargetFor(post, itemsOf(post)))
  }
  // Whoever asks for a waypoint sees its post.
  context.showsPoint = (index) => view.geoSafetyModeActive && showPostOf(index)

  // Each on() hands back its own release function, kept here so that the scope's end can undo
  // every registration.
  const releases = [
    emitter.on('safety-complete-drawing', tools.completeDrawing),
    emitter.on('safety-cancel-drawing', tools.cancelDrawingOrDeselect),
    emitter.on('safety-deselect', () => tools.select(null)),
    emitter.on('safety-set-frame', setFrame),
    emitter.on('safety-preview-frame', showFrame),
    emitter.on('safety-step-post', stepPost),
    emitter.on('safety-show-post', showPost),
    emitter.on('safety-show-item', showItem),
  ]
  onScopeDispose(() => releases.forEach((release) => release()))
  return hasJustStored
}
