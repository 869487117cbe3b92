import type { ProgramStore } from '@/stores'
import type { TulipDrawing } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { platform } from '@/api/platformAPI'
import { isDrawnByHand, isSameDrawing, showsMore } from '@/utils/autoTulip/draft/drawings'
import { GIVE_UP_AFTER, RoadSearch, type FoundRoads } from '@/services/roads/findRoads'
import { writeTulip } from '@/utils/autoTulip/draft/writeTulip'
import { isSamePassage, passageAt, type Passage } from '@/utils/autoTulip/junction/passage'
import { routeAround } from '@/utils/autoTulip/junction/routeAround'
import { reviewStatusOf, shouldRegenerateTulip } from '@/utils/autoTulip/review'

/** Waypoints looked at together: the services answer while others are asked. */
const AT_ONCE = 6
/** Results that come close together are one edit: each is followed by a recalculation of the route. */
const GATHER_MS = 50

export interface DraftingOutcome {
  /** How many tulips may be drafted: their authors have neither drawn nor reviewed them. */
  open: number
  drafted: number
  /** How many of these a source of roads could not be asked for. */
  partial: number
  /** Why waypoints were left as they are, where the roads could not be had. */
  failures: unknown[]
}

interface Finished {
  waypoint: Waypoint
  /** How the route passed when the roads were asked for. */
  passage: Passage
  found?: FoundRoads
}

/** Told of every new draft, and of how the route passes there. */
type OnDrafted = (t_uuid: string, passage: Passage) => void

/** One run that drafts tulips while their author goes on working. */
class DraftRun {
  private readonly outcome: DraftingOutcome = { open: 0, drafted: 0, partial: 0, failures: [] }
  private readonly route
  private readonly epoch
  private readonly search
  /** The tulips as they were when the run began. */
  private readonly before = new Map<string, TulipDrawing>()
  private finished: Finished[] = []
  private writing: ReturnType<typeof setTimeout> | undefined
  private done = 0
  private failuresInARow = 0
  private isOver = false
  private end = () => {}

  constructor(
    private readonly store: ProgramStore,
    uuids: readonly string[],
    private readonly onDrafted: OnDrafted,
  ) {
    this.route = store.state.roadbook.roadbook
    this.search = new RoadSearch(this.route.current_style === 'road_rally')
    this.epoch = store.state.view.autoTulipGenerationEpoch
    for (const uuid of uuids) {
      const tulip = this.find(uuid)?.tulip
      if (tulip && shouldRegenerateTulip(tulip.t_reviewStatus) && !isDrawnByHand(tulip))
        this.before.set(uuid, tulip)
    }
    this.outcome.open = this.before.size
  }

  async run(): Promise<DraftingOutcome> {
    const uuids = [...this.before.keys()]
    if (!uuids.length) return this.outcome
    this.store.commit('markAutoTulipGenerating', uuids)
    this.reportProgress()
    const rest = uuids.values()
    const work = async () => {
      for (const uuid of rest) {
        if (this.isOver) return
        await this.draft(uuid)
      }
    }
    // Nobody waits for a silent server once the run has been called off, or given up.
    const ended = new Promise<void>((end) => (this.end = end))
    const unwatch = this.store.watch(() => this.isCurrent, this.end, { flush: 'sync' })
    await Promise.race([ended, Promise.all(Array.from({ length: AT_ONCE }, work))])
    unwatch()
    this.write()
    this.isOver = true
    if (!this.isCurrent) return { ...this.outcome, failures: [] }
    if (this.outcome.drafted && this.outcome.failures.length) this.keepForReview()
    this.store.commit('unmarkAutoTulipGenerating', uuids)
    return this.outcome
  }

  /** Its author may end the run, and another roadbook does: it may hold waypoints of the same names. */
  private get isCurrent(): boolean {
    const { roadbook, view } = this.store.state
    return roadbook.roadbook === this.route && view.autoTulipGenerationEpoch === this.epoch
  }

  private find(uuid: string): Waypoint | undefined {
    const { revisions, roadbook } = this.store.state.roadbook
    return roadbook.waypoints[revisions.indexOf(uuid)]
  }

  private reportProgress(): void {
    this.store.commit('setAutoTulipPrepareProgress', { done: this.done, total: this.before.size })
  }

  private async draft(uuid: string): Promise<void> {
    const { revisions, roadbook } = this.store.state.roadbook
    const index = revisions.indexOf(uuid)
    const waypoint = roadbook.waypoints[index]
    // Deleted since; its mark goes with the run's.
    if (!waypoint) return void this.done++
    const passage = passageAt(roadbook.waypoints, index)
    let found: FoundRoads | undefined
    try {
      found = await this.search.findRoads(waypoint, routeAround(roadbook.waypoints, index))
      // Moved since, or the route goes on elsewhere: the answer is for another tulip.
      if (!this.isOver && !this.passesStill(uuid, passage)) return await this.draft(uuid)
      platform.ipc.send('auto-tulip-log', [`waypoint=${uuid}`, ...found.notes])
      this.outcome.drafted++
      if (found.isPartial) this.outcome.partial++
      this.failuresInARow = 0
    } catch (error) {
      console.warn(`[Auto-Tulip] No roads for waypoint ${waypoint.waypointid}:`, error)
      this.outcome.failures.push(error)
      if (++this.failuresInARow >= GIVE_UP_AFTER) this.end()
    }
    if (this.isOver) return
    this.done++
    this.finished.push({ waypoint, passage, found })
    this.writing ??= setTimeout(() => this.write(), GATHER_MS)
  }

  private passesStill(uuid: string, passage: Passage): boolean {
    const { revisions, roadbook } = this.store.state.roadbook
    const index = revisions.indexOf(uuid)
    return index < 0 || isSamePassage(passage, passageAt(roadbook.waypoints, index))
  }

  /** Tulips whose roads could not be looked up are still to be seen to. */
  private keepForReview(): void {
    const left = [...this.before.keys()].flatMap((t_uuid) => {
      const tulip = this.find(t_uuid)?.tulip
      const isOpen = tulip && !reviewStatusOf({ tulip }) && !isDrawnByHand(tulip)
      return isOpen ? [{ t_uuid, tulip: { ...tulip, t_reviewStatus: 'auto' as const } }] : []
    })
    if (left.length) this.store.commit('putDraftedTulips', left)
  }

  private write(): void {
    clearTimeout(this.writing)
    this.writing = undefined
    const finished = this.finished
    this.finished = []
    if (!this.isCurrent || !finished.length) return
    const drafts = finished.flatMap(({ waypoint, passage, found }) => {
      const tulip = found && this.withDraft(waypoint, found)
      if (!tulip) return []
      this.onDrafted(waypoint.t_uuid, passage)
      return [{ t_uuid: waypoint.t_uuid, tulip }]
    })
    if (drafts.length) this.store.commit('putDraftedTulips', drafts)
    this.reportProgress()
    const uuids = finished.map(({ waypoint }) => waypoint.t_uuid)
    this.store.commit('unmarkAutoTulipGenerating', uuids)
  }

  /**
   * The tulip with its draft; undefined where its author has moved the waypoint or drawn in it since, and
   * where it shows more than could be found now.
   */
  private withDraft(asked: Waypoint, found: FoundRoads): TulipDrawing | undefined {
    const now = this.find(asked.t_uuid)
    if (!now || now.lat !== asked.lat || now.lon !== asked.lon) return undefined
    if (!isSameDrawing(this.before.get(asked.t_uuid)!, now.tulip)) return undefined
    const tulip = writeTulip(now.tulip, found, this.route.current_style)
    return found.isPartial && showsMore(now.tulip, tulip) ? undefined : tulip
  }
}

/**
 * Drafts the tulips of these waypoints from road data. Those that their author has drawn, edited or approved
 * stay as they are.
 */
export const draftTulips = (
  store: ProgramStore,
  uuids: readonly string[],
  onDrafted: OnDrafted = () => {},
): Promise<DraftingOutcome> => new DraftRun(store, uuids, onDrafted).run()
