import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import { ask, type Answer, type Question } from '@/stores/questions'

type TrackPoints = NonNullable<Question['trackPoints']>

/** The longest wait for the map to settle, in milliseconds. */
export const MAP_IDLE_TIMEOUT_MS = 20_000

const hasMarkers = () =>
  `${t('This waypoint has')} **${t('important distance markers')}** ${t('placed ahead.')}`
const lossOfMarkers = () =>
  t(
    'Deleting it removes those markers from the roadbook — drivers will still reach the hazards on the course.',
  )

/** What is asked before distance markers go, by what is done to a waypoint that has some or to a point they measure to. */
const MARKER_QUESTIONS = {
  delete: () => ({
    title: t('Delete waypoint?'),
    confirm: t('Delete anyway'),
    text: [hasMarkers(), lossOfMarkers()],
  }),
  deletePoint: () => ({
    title: t('Delete track point?'),
    confirm: t('Delete anyway'),
    text: [t('Distance markers in the notes measure to this track point.'), lossOfMarkers()],
  }),
  demote: () => ({
    title: t('Change to track point?'),
    confirm: t('Change anyway'),
    text: [
      hasMarkers(),
      t('Changing it back to a track point removes it from the roadbook, and its distance markers are lost.'),
    ],
  }),
}

export async function requestEtMarkerConfirm(mode: keyof typeof MARKER_QUESTIONS): Promise<boolean> {
  const { confirmed } = await ask({ ...MARKER_QUESTIONS[mode](), cancel: t('Cancel'), danger: true })
  return confirmed
}

export async function requestReverseTrackConfirm(): Promise<boolean> {
  const { confirmed } = await ask({
    title: t('Reverse the track?'),
    text: [
      `${t('Reversing track keeps the')} **${t('track and waypoints only')}**.`,
      t('All tulip drawings, notes and icons are cleared.'),
    ],
    confirm: t('Reverse & clear'),
    cancel: t('Cancel'),
    danger: true,
  })
  return confirmed
}

/** Asks before redundant track points are removed for good, with their number where it is known. */
export async function requestRemoveTrackPointsConfirm(trackPoints?: TrackPoints): Promise<boolean> {
  const isThin = trackPoints !== undefined && trackPoints.after >= trackPoints.before
  const { confirmed } = await ask({
    title: t('Remove extra track points?'),
    trackPoints: isThin ? undefined : trackPoints,
    text: [
      isThin
        ? t(
            'This track has {count} track points and none of them are redundant, so this would remove nothing.',
            { count: trackPoints.before.toLocaleString() },
          )
        : '',
      `${t('This removes redundant track points,')} **${t('lowering the resolution')}** ${t('of the recorded track.')}`,
      t("Your waypoints, tulips and notes are kept. This can't be undone."),
    ].filter(Boolean),
    confirm: t('Remove points'),
    cancel: t('Cancel'),
    danger: true,
  })
  return confirmed
}

/** Offers to thin the track of a roadbook that was opened with very many points. */
export function requestTrackPointCleanupOnOpen({
  before,
  after,
}: {
  before: number
  after?: number
}): Promise<Answer> {
  const isKnown = after !== undefined
  return ask({
    title: t('Remove extra track points to improve performance'),
    trackPoints: isKnown ? { before, after } : undefined,
    text: [
      isKnown
        ? t('A track this dense slows down the map, editing and PDF export.')
        : `${t('This roadbook was recorded with')} **${before.toLocaleString()}** ${t('track points — enough to slow down the map, editing and PDF export.')}`,
      t(
        "Removing extra points keeps the same route, and keeps every waypoint, tulip and note. It can't be undone.",
      ),
    ],
    confirm: t('Remove extra points'),
    cancel: t('Ignore'),
    dontAskAgain: t("Don't show this message again"),
  })
}

/**
 * Ends when the map has settled, or when the limit has passed: the caller goes on either way. A page
 * without a map has nothing to wait for.
 */
export function waitForMapIdle(limit = MAP_IDLE_TIMEOUT_MS): Promise<void> {
  if (!emitter.isHeard('await-map-idle')) return Promise.resolve()
  return new Promise((resolve) => {
    const settled = () => {
      clearTimeout(timer)
      emitter.off('map-idle', settled)
      resolve()
    }
    const timer = setTimeout(settled, limit)
    emitter.on('map-idle', settled)
    emitter.emit('await-map-idle')
  })
}
