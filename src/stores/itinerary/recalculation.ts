/*
 * Gathers recalculation requests and answers them with one run that commits rows, totals and
 * validation. A request queues its promise, then schedules a microtask or restarts the timer. The
 * run takes the whole queue, works the rows out unless they are still current, and settles every
 * promise it took. While a cell is edited the run puts itself off, and cancel resolves whoever
 * waits.
 */
import { t } from '@/configs/i18nPage'
import type { Route } from '@/model/types'
import type { ItineraryOptions } from '@/types/itinerary'
import { reasonOf } from '@/utils/data/reasonOf'
import { DEFAULT_STAGE_START_TIME } from '@/utils/itinerary/eventInfo'
import { paceOf } from '@/utils/itinerary/estimates'
import { getEventType } from '@/utils/itinerary/eventType'
import { generateItinerary } from '@/utils/itinerary/generateItinerary'
import { calculateItineraryTotals } from '@/utils/itinerary/totals'
import { validateItinerary } from '@/utils/itinerary/validation'
import type { ProgramStore } from '..'
import type { RecalculationRequest } from './types'

const RECALCULATION_DEBOUNCE_MS = 500

function optionsOf(route: Route): ItineraryOptions {
  return {
    eventType: getEventType(route.current_style),
    stageStartTime: route.stageStartTime || DEFAULT_STAGE_START_TIME,
    stageSpeed: paceOf(route),
    carDueOffsetMinutes: route.carDueOffsetMinutes,
    totalRoadbookDistance: route.t_totalDistance,
  }
}

/** Works the itinerary out within one turn, so that its table never disappears meanwhile. */
function recalculate(store: ProgramStore): void {
  const route = store.state.roadbook.roadbook
  store.commit('itinerary/setIsRecalculating', true)
  try {
    // A throw here comes before any result is committed, so the earlier rows, totals and
    // validation stay together.
    const rows = generateItinerary(route.waypoints, optionsOf(route))
    store.commit('itinerary/setItinerary', rows)
    store.commit('itinerary/setTotals', calculateItineraryTotals(rows, route.t_totalDistance))
    store.commit('itinerary/setValidation', validateItinerary(rows, t))
    store.commit('itinerary/setLastError', null)
  } catch (error) {
    store.commit('itinerary/setLastError', reasonOf(error))
    // Passed on so that run can reject the promises of those who wait.
    throw error
  } finally {
    store.commit('itinerary/setIsRecalculating', false)
  }
}

interface Waiting {
  resolve(): void
  reject(reason: unknown): void
}

/** Answers all requests that come in before it runs with one recalculation. */
export class Recalculation {
  private waiting: Waiting[] = []
  private timer: ReturnType<typeof setTimeout> | undefined
  private isForced = false
  /** The route's revision that the rows belong to. */
  private revision = -1

  request(
    store: ProgramStore,
    { immediate = false, force = false }: RecalculationRequest = {},
  ): Promise<void> {
    // Once set, force holds until a run or a cancel, whatever later requests ask for.
    this.isForced ||= force
    const answered = new Promise<void>((resolve, reject) => this.waiting.push({ resolve, reject }))
    // Several immediate requests in one turn queue several microtasks; the first takes all that
    // wait, and the rest find the queue empty.
    if (immediate) queueMicrotask(() => this.run(store))
    else this.runLater(store)
    return answered
  }

  /** Whoever waits is told that there is nothing to wait for. */
  cancel(): void {
    // A microtask cannot be called back, but it does nothing once the queue is empty.
    clearTimeout(this.timer)
    this.isForced = false
    for (const { resolve } of this.waiting.splice(0)) resolve()
  }

  private runLater(store: ProgramStore): void {
    // Every request starts the wait again: calls at 0 and 300 ms lead to one run at 800 ms.
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.run(store), RECALCULATION_DEBOUNCE_MS)
  }

  private run(store: ProgramStore): void {
    if (!this.waiting.length) return
    const { isEditing, lastRecalculatedAt } = store.state.itinerary
    // Queue and force stay untouched, so nothing that was asked for is lost during the edit.
    if (isEditing) return this.runLater(store)
    const { route } = store.state.roadbook.revisions
    // Clearing sets the time back to 0, so an unchanged route is worked out again after a clear.
    const isCurrent = lastRecalculatedAt > 0 && this.revision === route && !this.isForced
    clearTimeout(this.timer)
    // Force and queue are taken before the work starts, so that a request caused by one of its
    // commits counts for the next run.
    this.isForced = false
    const waiting = this.waiting.splice(0)
    try {
      if (!isCurrent) recalculate(store)
      // Reached only without an error: after a failure on a changed route the old number stays,
      // and the next request tries again.
      this.revision = route
      for (const { resolve } of waiting) resolve()
    } catch (error) {
      for (const { reject } of waiting) reject(error)
    }
  }
}
