import { onBeforeUnmount, onMounted, watch, type Ref } from 'vue'
import { CELL_CLASS } from '@/components/cell/cell'
import { onWaypointNotice, tellWaypoint } from '@/components/cell/events'
import { cmdOrCtrl } from '@/components/basic/cmdOrCtrl'
import { emitter } from '@/emitter'
import type { Format } from '@/model/types'
import { selectWholeRoute } from '@/stores/roadbook/selectedRange'
import { useStore } from '@/stores/useStore'
import type { Command } from '@/utils/route/commands/command'
import type { Entry } from './entry'
import { focusDrawing, handOnFocus, takeFocus } from './rowFocus'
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

/** A single click waits this long for a second one, in milliseconds. */
const DOUBLE_CLICK_MS = 250

/** Of all rows' clicks only the last waits: an earlier one would take selection and keys back from it. */
let pending: ReturnType<typeof setTimeout> | undefined

/** The last press was beside the drawings: copied, cut and pasted are whole waypoints then. */
let areRowsMeant = false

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
    if (!props.selected || props.marked) store.commit('waypointSelected', entry.waypoint.waypointid)
  }

  function click(): void {
    clearTimeout(pending)
    pending = setTimeout(() => {
      pending = undefined
      if (!element.value) return
      select()
      if (view.autoTulipReview) emitter.emit('atr-navigate', entry.waypoint)
      else store.commit('scrollMapTo', entry.waypoint.waypointid)
    }, DOUBLE_CLICK_MS)
  }

  /** A second click or a key comes after the first, which would take the selection back from it. */
  function settleClick(): void {
    if (pending === undefined) return
    clearTimeout(pending)
    pending = undefined
    select()
  }

  function dblclick(): void {
    settleClick()
    store.commit('scrollMapToWithZoom', entry.waypoint.waypointid)
  }

  function mousedown(event: MouseEvent): void {
    preserveRoadbookScroll(() => view.scrollRoadbookTo >= 0)
    areRowsMeant = !(event.target as Element).closest('.cell')
    if (!areRowsMeant) return
    // Beside the drawings nothing takes the keys, and a double click would select the text under it.
    event.preventDefault()
    focusDrawing(element.value!, CELL_CLASS.tulip)
  }

  /** Keeps the keys that are meant for the whole row from the drawing that has the focus. */
  function keydownCapture(event: KeyboardEvent): void {
    if (!areRowsMeant) return
    settleClick()
    if (cmdOrCtrl(event) && event.key.toLowerCase() === 'a') {
      event.preventDefault()
      selectWholeRoute(store)
    } else if (cmdOrCtrl(event)) {
      // The page answers those of the clipboard.
      if (!/^[cxv]$/i.test(event.key)) return
      if (!props.marked) select()
    } else if (event.key === 'Delete' || event.key === 'Backspace') {
      event.preventDefault()
      if (event.repeat) return
      if (!props.marked) select()
      void store.dispatch('deleteSelectedWaypoint')
    } else if (event.key === 'Escape') store.commit('clearBoundingBoxSelection')
    else return
    event.stopPropagation()
  }

  function drawingSelect(): void {
    areRowsMeant = false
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

  onMounted(() => (props.selected || props.scrollTo) && scrollMeToTop())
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
    (selected) => selected && element.value && takeFocus(element.value),
    { flush: 'post' },
  )
  return { click, dblclick, mousedown, keydownCapture, drawingSelect }
}
