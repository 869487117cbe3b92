import { onScopeDispose } from 'vue'
import { sleep } from '@/utils/data/sleep'
import type { DirectionsRoute } from '@/utils/directions/directionsRoute'
import type { Leg } from '@/services/directions/directionsService'
import type { MapContext } from '../context'
import { findWayOrTell, tellOfFailure } from '../directions'

/** A service that answers at all has done so by then: who clicks on is held up no longer. */
const PATIENCE_MS = 5000
/** As long as it stays silent, nobody is held up for longer. */
const PATIENCE_WITH_A_SILENT_ONE_MS = 1500
/** Most ways come before anybody asks why nothing happens. */
const TELL_AFTER_MS = 1000

const NOBODY = new Promise<void>(() => {})

/** Waits for ways along roads. A silent service takes its time, and the author may end that. */
export class RoadWait {
  /** A click and a drag may wait at the same time; each of these ends one wait. */
  private readonly ends = new Set<(way: null | undefined) => void>()
  private isSilent = false

  constructor(private readonly context: MapContext) {
    const { store } = context
    const { roadbook, view } = store.state
    store.watch(
      () => view.mapSnapToRoads,
      (isOn) => isOn || this.endAll(null),
    )
    store.watch(
      () => roadbook.roadbook,
      () => void this.giveUp(),
    )
    onScopeDispose(() => void this.giveUp())
  }

  private endAll(way: null | undefined): void {
    for (const end of this.ends) end(way)
  }

  /** Takes back all that waits for its way. Answers whether anything did. */
  readonly giveUp = (): boolean => {
    this.endAll(undefined)
    return this.ends.size > 0
  }

  /**
   * The way; null where the leg is to be drawn straight, and undefined where it was taken back. `legNow` tells
   * where the leg lies, as the route is edited meanwhile: a way is asked for again when its start has moved,
   * and given up as soon as there is no such leg. `isPressed` comes true when the author wants to go on.
   */
  async find(legNow: () => Leg | undefined, isPressed = NOBODY): Promise<DirectionsRoute | null | undefined> {
    const leg = legNow()
    if (!leg) return undefined
    const { fields, store } = this.context
    const { commandHistory, revisions } = store.state.roadbook
    const tell = setTimeout(() => (fields.isAwaitingRoads = true), TELL_AFTER_MS)
    const start = performance.now()
    const search = findWayOrTell(this.context, leg).finally(() => {
      this.isSilent = performance.now() - start > PATIENCE_MS
    })
    const goesOn = this.isSilent
      ? sleep(PATIENCE_WITH_A_SILENT_ONE_MS)
      : Promise.all([sleep(PATIENCE_MS), isPressed])
    let end: (way: null | undefined) => void = () => {}
    const ended = new Promise<null | undefined>((resolve) => (end = resolve))
    this.ends.add(end)
    commandHistory.awaited.add(this.giveUp)
    const stopWatching = store.watch(
      () => (void revisions.order, legNow() !== undefined),
      (isThere) => isThere || end(undefined),
    )
    const way = await Promise.race([search, ended, goesOn.then(() => 'late' as const)])
    clearTimeout(tell)
    stopWatching()
    this.ends.delete(end)
    if (!this.ends.size) {
      fields.isAwaitingRoads = false
      commandHistory.awaited.delete(this.giveUp)
    }
    if (way === 'late') {
      this.isSilent = true
      tellOfFailure()
    }
    const { from } = legNow() ?? {}
    if (way === undefined || !from) return undefined
    if (way === 'late' || !way) return null
    return from.lng === leg.from.lng && from.lat === leg.from.lat ? way : this.find(legNow, isPressed)
  }
}
