import './trackDistance.css'
import { Popup, type LngLat } from 'maplibre-gl'
import { onScopeDispose } from 'vue'
import { t } from '@/configs/i18nPage'
import { distancesAt } from '@/utils/map/distancesAt'
import type { MapContext } from '../context'

/** The pointer has to rest so long before the distances show. */
const REST_MS = 1000
const USUALLY_ABOVE = 8
/** Where there is no room above the pointer, the distances stand below it. */
const BELOW = 24
/** Of the map's upper edge, where its field for searches stands. */
const TAKEN = 42

export interface TrackDistancePopup {
  /** Shows the distances at a place, at the next frame; so many pixels above it. */
  follow(place: LngLat, above?: number): void
  hide(): void
}

/** Where the pointer rests on the route, how far it is from the start and to the finish. */
export function trackDistance({ map, store, pointer, fields, track }: MapContext): TrackDistancePopup {
  const { view, roadbook } = store.state
  let popup: Popup | undefined
  let place: LngLat | undefined
  let offset = USUALLY_ABOVE
  let timer: number | undefined
  let frame: number | undefined

  function show(): void {
    frame = undefined
    if (!place || !track.length) return
    const hit = pointer.hitAt(place)
    const isEntry = hit?.kind === 'point' && roadbook.roadbook.waypoints[hit.index]!.show
    const distances = distancesAt(roadbook.roadbook, place.wrap(), isEntry ? hit.index : undefined)
    const rows = document.createElement('dl')
    for (const [name, figure] of [
      [t('FROM START:'), distances.fromStart],
      [t('FROM PREVIOUS:'), distances.fromPrevious],
      [t('TO FINISH:'), distances.toFinish],
    ]) {
      const term = document.createElement('dt')
      const value = document.createElement('dd')
      term.textContent = name!
      value.textContent = figure!
      rows.append(term, value)
    }
    if (!popup) {
      const created = new Popup({
        closeButton: false,
        anchor: 'bottom',
        className: 'track-distance',
        focusAfterOpen: false,
      })
      created.on('close', () => popup === created && (popup = undefined))
      popup = created
    }
    popup.setDOMContent(rows).setLngLat(place)
    if (!popup.isOpen()) popup.addTo(map)
    const { offsetHeight: height } = popup.getElement()
    const hasRoom = map.project(place).y - offset - height > TAKEN
    popup.setOffset([0, hasRoom ? -offset : BELOW + height])
  }

  function hide(): void {
    clearTimeout(timer)
    if (frame !== undefined) cancelAnimationFrame(frame)
    frame = place = undefined
    popup?.remove()
  }

  function follow(now: LngLat, above = USUALLY_ABOVE): void {
    if (!view.showTrackDistanceHover) return
    place = now
    offset = above
    frame ??= requestAnimationFrame(show)
  }

  map.on('mousemove', ({ lngLat }) => {
    if (fields.cursorStateCaptured || !view.showTrackDistanceHover) return
    if (!pointer.hovered) return hide()
    if (popup) return follow(lngLat)
    clearTimeout(timer)
    timer = window.setTimeout(() => follow(lngLat), REST_MS)
  })
  map.on('mouseout', hide)
  map.on('mousedown', hide)
  onScopeDispose(hide)
  return { follow, hide }
}
