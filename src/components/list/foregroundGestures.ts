/*
 * Turns clicks on the printed parts of a row into store commits, context menus and a notice to the
 * row itself. The handlers keep no state: they read `entry` when they run, and so work on the
 * newest record. Some edits commit a copy of the whole waypoint with the changed fields spread
 * over it; the toggles, the gravel line and the stage dialogs have commits of their own.
 */
import { tellWaypoint } from '@/components/cell/events'
import { openMenu } from '@/components/shell/HTMLMenu'
import { t } from '@/configs/i18nPage'
import { GravelColumnOptions, type GravelColumnOption } from '@/model/types'
import { useStore } from '@/stores/useStore'
import { DEFAULT_STAGE_START_TIME } from '@/utils/itinerary/eventInfo'
import { speedRowOf } from '@/utils/itinerary/organizerColumn'
import type { StageFacts } from '@/utils/itinerary/stageFacts'
import type { Entry } from './entry'

/** What the parts of a row's foreground do when they are clicked. A row drawn off screen has none of it. */
export type ForegroundGestures = ReturnType<typeof useForegroundGestures>

export function useForegroundGestures(entry: Entry) {
  const store = useStore()

  const toggleCap = () => store.commit('toggleWaypointShowCapWithId', entry.waypoint.waypointid)
  const toggleCoords = () => store.commit('toggleWaypointShowGpsWithId', entry.waypoint.waypointid)
  // `useRow` listens for this notice under the same `t_uuid` and opens the pane; for a waypoint
  // without an icon it does nothing.
  const showProperties = () => tellWaypoint('show-property-pane-', entry.waypoint.t_uuid)

  return {
    toggleCap,
    toggleCoords,
    showProperties,
    capContext(event: MouseEvent): void {
      // The waypoint's own choice wins even when it is false; only where it has none does the
      // roadbook's setting count. With false here and true there, the menu offers to show the
      // heading.
      const isShown = entry.waypoint.showHeading ?? entry.settings.showHeadings
      openMenu(event, [
        { label: isShown ? t('Hide This CAP Heading') : t('Show This CAP Heading'), click: toggleCap },
      ])
    },
    coordsContext(event: MouseEvent): void {
      const isShown = entry.waypoint.showCoordinates ?? entry.settings.showCoordinates
      openMenu(event, [
        { label: isShown ? t('Hide These Coordinates') : t('Show These Coordinates'), click: toggleCoords },
      ])
    },
    iconContext(event: MouseEvent): void {
      const { waypointIcon } = entry.waypoint
      openMenu(event, [
        { label: t('Properties'), click: showProperties },
        { type: 'separator' },
        {
          label: `${t('Remove')} ${waypointIcon?.name ?? ''}`,
          // The row that was clicked, whichever is selected by now.
          click: () => store.commit('updateWaypoint', { ...entry.waypoint, waypointIcon: undefined }),
        },
      ])
    },
    modMarkerContext(event: MouseEvent): void {
      const name = entry.waypoint.modType === 'modif' ? 'MODIF' : 'NEW NOTE'
      openMenu(event, [
        {
          label: `${t('Remove')} ${name}`,
          // `entry.waypoint` is read at the click, not when the menu opens, so an edit made in
          // between is kept.
          click: () => store.commit('updateWaypoint', { ...entry.waypoint, modType: undefined }),
        },
      ])
    },
    signalContext(event: MouseEvent): void {
      // Spread after the waypoint, so that these two fields replace its own.
      const hidden = { showSignalStrength: false, signalStrength: undefined }
      openMenu(event, [
        { label: t('Delete'), click: () => store.commit('updateWaypoint', { ...entry.waypoint, ...hidden }) },
      ])
    },
    openStageStart(): void {
      // An empty start time also falls back to the default, as `||` is used and not `??`.
      const currentTime = store.state.roadbook.roadbook.stageStartTime || DEFAULT_STAGE_START_TIME
      store.commit('openStageStartTimeModal', { currentTime })
    },
    openStageSpeed(stage: StageFacts): void {
      const { t_uuid: waypointUuid } = entry.waypoint
      const row = speedRowOf(stage, waypointUuid)
      // A waypoint without a speed row in this stage opens no dialog.
      if (!row) return
      // An override of 0 is kept, since `??` passes over only null and undefined.
      const currentSpeed = row.stageSpeedOverride ?? row.targetSpeedKmh ?? 0
      store.commit('openOrgNotesSpeedModal', { waypointUuid, isDss: row.rowType === 'dss', currentSpeed })
    },
    shiftSignalStrength: () => store.commit('shiftSignalStrength', entry.waypoint),
    changeGravel(end: 'top' | 'bottom'): void {
      const { gravelLine = { top: 0, bottom: 0 }, waypointid } = entry.waypoint
      // Steps to the next option and from the last back to 0. The other end keeps its value, and a
      // waypoint without a gravel line starts from 0 at both.
      const next = ((gravelLine[end] + 1) % GravelColumnOptions.__LENGTH) as GravelColumnOption
      store.commit('toggleGravel', { wpId: waypointid, gravel: { ...gravelLine, [end]: next } })
    },
    controlOrdinalContext(event: MouseEvent): void {
      openMenu(event, [
        {
          label: t('Hide Waypoint Numbers'),
          click: () => store.commit('toggleRoadbookSetting', 'showControlPointOrdinals'),
        },
      ])
    },
  }
}
