import { onBeforeUnmount, shallowRef, watch } from 'vue'
import type { Format, Waypoint } from '@/model/types'
import { ROADBOOK_SCROLL_CONTAINER_ID } from './scrolling'

/** The other rows wait for a pause in the editing, in milliseconds, and then follow so many at a time. */
const PAUSE_MS = 100
const ROWS_AT_A_TIME = 50

/** Whether a row is on screen, or less than a screen's height away. */
function findRowsInView(): (uuid: string) => boolean {
  const container = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)
  if (!container) return () => true
  const { top, bottom, height } = container.getBoundingClientRect()
  const near = [...container.querySelectorAll<HTMLElement>('.waypoint')].filter((row) => {
    const place = row.getBoundingClientRect()
    return place.bottom > top - height && place.top < bottom + height
  })
  const uuids = new Set(near.map(({ dataset }) => dataset.uuid))
  return (uuid) => uuids.has(uuid)
}

/**
 * An edit changes the distances of all rows after it, which takes long in a long roadbook. The rows in
 * view show it at once, the others a moment later. Gives what a waypoint's row shows for now.
 */
export function useLateRows(
  list: () => { rows: Waypoint[]; format: Format },
): (waypoint: Waypoint) => Waypoint {
  const late = shallowRef(new Map<string, Waypoint>())
  let timer: ReturnType<typeof setTimeout> | undefined

  const shownOf = (waypoint: Waypoint) => late.value.get(waypoint.t_uuid) ?? waypoint
  const follow = () => {
    late.value = new Map([...late.value].slice(ROWS_AT_A_TIME))
    if (late.value.size) timer = setTimeout(follow)
  }
  watch(list, (now, before) => {
    const isInView = findRowsInView()
    const shown = new Map(before.rows.map((waypoint) => [waypoint.t_uuid, shownOf(waypoint)]))
    const isLate = (waypoint: Waypoint) => {
      const old = shown.get(waypoint.t_uuid)
      return old && old !== waypoint && now.format === before.format && !isInView(waypoint.t_uuid)
    }
    late.value = new Map(now.rows.filter(isLate).map(({ t_uuid }) => [t_uuid, shown.get(t_uuid)!]))
    clearTimeout(timer)
    if (late.value.size) timer = setTimeout(follow, PAUSE_MS)
  })
  onBeforeUnmount(() => clearTimeout(timer))
  return shownOf
}
