import { onBeforeUnmount, onMounted, watch, type Ref } from 'vue'
import { CELL_CLASS } from '@/components/cell/cell'
import { onWaypointNotice, tellWaypoint } from '@/components/cell/events'
import { emitter } from '@/emitter'
import type { Format } from '@/model/types'
import { useStore } from '@/stores/useStore'
import type { Command } from '@/utils/route/commands/command'
import type { Entry } from './entry'
import { focusDrawing, handOnFocus, leaveFocus, takeFocus } from './rowFocus'
import { clickSoon, meanRows, settleClick } from './rowKeys'
import { preserveRoadbookScroll, scrollRowToTop } from './scrolling'

/** What the list gives to each of its rows. */
export interface RowProps {
  /** `t_uuid` of its waypoint. */
  uuid: string
  selected: boolean
  /** One of several that are selected together. */
  marked: boolean
  /** Of the row's drawings. */
  tabindex: 0 | -1
  /** The list has been asked to show this row. */
  scrollTo: boolean
  format: Format
  first: boolean
  last: boolean
}

/**
 * What rows of every discipline do: selecting, and keeping the list where the user reads. Gives the
 * gestures on the row's paper.
 */
export function useRow(
  props: RowProps,
  entry: Entry,
  element: Readonly<Ref<HTMLElement | null>>,
  roomAbove = 0,
) {
  const store = useStore()
  const { view } = store.state

  function select(): void {
    if (element.value && (!props.selected || props.marked))
      store.commit('waypointSelected', entry.waypoint.waypointid)
  }

  function click(): void {
    clickSoon(select, () => {
      if (!element.value) return
      if (view.autoTulipReview) emitter.emit('atr-navigate', entry.waypoint)
      else store.commit('scrollMapTo', entry.waypoint.waypointid)
    })
  }

  function dblclick(): void {
    settleClick()
    store.commit('scrollMapToWithZoom', entry.waypoint.waypointid)
  }

  function mousedown(event: MouseEvent): void {
    preserveRoadbookScroll(() => view.scrollRoadbookTo >= 0)
    const isBesideDrawings = !(event.target as Element).closest('.cell')
    meanRows(isBesideDrawings)
    if (!isBesideDrawings) return
    // Beside the drawings nothing takes the keys, and a double click would select the text under it.
    event.preventDefault()
    focusDrawing(element.value!, CELL_CLASS.tulip)
  }

  /** Opens the properties of the waypoint's icon, beside it where the row draws one. */
  function showWaypointProperties(drop?: Command): void {
    const { waypointIcon, t_uuid } = entry.waypoint
    if (!waypointIcon || !element.value) return
    const shown = element.value.querySelector('.waypointIcon') ?? element.value
    const { left, top } = shown.getBoundingClientRect()
    store.commit('showPropertiesPane', {
      t_uuid,
      obj: waypointIcon,
      css: { left: `${left + 100}px`, top: `${Math.max(0, top - 100)}px` },
      drop,
    })
  }

  const scrollMeToTop = () => element.value && scrollRowToTop(element.value, roomAbove)

  onMounted(() => {
    if (props.selected || props.scrollTo) scrollMeToTop()
    if (props.selected && element.value) takeFocus(element.value)
  })
  const release = onWaypointNotice('show-property-pane-', props.uuid, showWaypointProperties)
  onBeforeUnmount(release)
  onBeforeUnmount(() => element.value && handOnFocus(element.value))
  watch(
    () => props.scrollTo,
    (asked) => asked && scrollMeToTop(),
    { flush: 'post' },
  )
  watch(
    () => props.selected,
    (selected) => selected || tellWaypoint('deselect-all-', props.uuid),
  )
  // Once the row before has let go of its text, whose drawing then has the focus.
  watch(
    () => props.selected,
    (selected) => element.value && (selected ? takeFocus : leaveFocus)(element.value),
    { flush: 'post' },
  )
  return { click, dblclick, mousedown, drawingSelect: () => meanRows(false) }
}
