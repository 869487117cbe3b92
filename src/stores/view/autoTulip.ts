/*
 * Tracks which uuids are being drafted, how far the run has come and whether the review is open.
 * Marking takes over the lists and the total that markGenerating works out. Unmarking shortens the
 * active list, and once that is reported as drained the lists and counters are cleared. A reset
 * clears them at once.
 */
import { markGenerating, unmarkGenerating } from '@/utils/autoTulip/review'
import type { MutationTree } from '../store'
import { debouncedWriteState } from './persistence'
import type { DraftingMutations, ViewState } from './types'

/**
 * Cuts a count to a whole number from zero up: 3.7 gives 3, -2 gives 0, and NaN, Infinity or a
 * text such as '5' gives 0.
 */
const wholeNumber = (value: unknown): number =>
  Number.isFinite(value) ? Math.max(0, Math.trunc(value as number)) : 0

/**
 * The seen uuids go together with the counters, so that the next run does not count on from this
 * one.
 */
function endRun(state: ViewState): void {
  state.autoTulipGeneratingUuids = []
  state.autoTulipGenerateSeen = []
  state.autoTulipGenerateTotal = 0
  state.autoTulipPrepareDone = 0
  state.autoTulipPrepareTotal = 0
}

/** The review of drafted tulips and the progress of the run that drafts them. */
export const autoTulipMutations: MutationTree<ViewState, DraftingMutations> = {
  toggleAutoTulipReview(state, target = !state.autoTulipReview) {
    // A uuid opens the review and gives it the focus, true opens it with the focus unchanged,
    // false closes it, and no argument flips it.
    state.autoTulipReview = target !== false
    if (typeof target === 'string') state.autoTulipReviewFocusUuid = target
    // Review and Street View share one place beside the map.
    if (state.autoTulipReview) state.googleStreetView = false
    else state.autoTulipReviewFocusUuid = null
  },
  toggleAutoTulipVectorOnly(state) {
    state.autoTulipVectorOnly = !state.autoTulipVectorOnly
    state.autoTulipReview = state.autoTulipVectorOnly
    if (state.autoTulipVectorOnly) {
      // The digital roads come on with this mode but are not switched off when it ends.
      state.showDigitalRoads = true
      state.googleStreetView = false
    } else state.autoTulipReviewFocusUuid = null
    debouncedWriteState(state)
  },
  // A counter instead of a flag: a second request changes the value again, and nobody has to reset
  // it.
  requestAutoTulipRegeneration: (state) => void state.autoTulipRegenerateTrigger++,

  markAutoTulipGenerating(state, uuids) {
    if (!Array.isArray(uuids)) return
    const { active, seen, total } = markGenerating(
      state.autoTulipGeneratingUuids,
      state.autoTulipGenerateSeen,
      uuids,
    )
    state.autoTulipGeneratingUuids = active
    state.autoTulipGenerateSeen = seen
    state.autoTulipGenerateTotal = total
  },
  unmarkAutoTulipGenerating(state, uuids) {
    if (!Array.isArray(uuids)) return
    const { active, drained } = unmarkGenerating(state.autoTulipGeneratingUuids, uuids)
    state.autoTulipGeneratingUuids = active
    // While other uuids are still active, the seen list and the total stay, so progress goes on
    // across batches.
    if (drained) endRun(state)
  },
  setAutoTulipPrepareProgress(state, progress) {
    if (!progress) return
    state.autoTulipPrepareDone = wholeNumber(progress.done)
    state.autoTulipPrepareTotal = wholeNumber(progress.total)
  },
  resetAutoTulipGenerating(state) {
    // A run that drains by itself leaves the epoch alone; of these mutations only the reset raises
    // it.
    state.autoTulipGenerationEpoch++
    endRun(state)
  },

  showAutoTulipWarning: (state) => void (state.showAutoTulipWarning = true),
  hideAutoTulipWarning: (state) => void (state.showAutoTulipWarning = false),
  setAutoTulipWarningDismissed(state, dismissed) {
    state.autoTulipWarningDismissed = dismissed
    debouncedWriteState(state)
  },
}
