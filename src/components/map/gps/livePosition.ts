import { Marker } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { gpsHasValidFix, gpsIsRecording } from '@/stores/gps/types'
import { projectFixForward } from '@/utils/gps/projection'
import type { MapContext } from '../context'
import './livePosition.css'
import { validation } from './validation'

/** While a track is recorded, nobody needs to see single stones. */
const RECORDING_ZOOM = 16
const MAX_ZOOM = 20
const STEP_MS = 200
const RECENTRE_MS = 500
const START_MS = 800

function locationDot(): HTMLElement {
  const element = document.createElement('div')
  element.className = 'gps-location-marker'
  element.innerHTML = '<div class="gps-location-pulse"></div><div class="gps-location-dot"></div>'
  return element
}

/** Shows where the car is, keeps the camera with it, and has the roadbook follow while it is validated. */
export function livePosition(context: MapContext): void {
  const { map, store, fields } = context
  const { gps } = store.state
  const dot = new Marker({ element: locationDot() })
  /** An animated move is under way until then. */
  let isMovingUntil = 0
  let zoomAhead: number | undefined

  /** Carried on to this moment, as a marked waypoint is. */
  function place(): [lon: number, lat: number] | undefined {
    if (!gpsHasValidFix(gps)) return undefined
    const { lat, lon } = projectFixForward(gps.fix!, Date.now())
    return [lon, lat]
  }

  /** An animation for each fix would never get to its end: the camera goes along in small steps. */
  function follow(): void {
    const now = place()
    if (!now) return
    dot.setLngLat(now)
    if (fields.gpsFollow && !fields.userPointerDown && Date.now() >= isMovingUntil) map.setCenter(now)
  }

  /** Keeps the zoom of a move that it cuts short, as when a waypoint is marked right at the start. */
  function ease(duration: number, zoom = Date.now() < isMovingUntil ? zoomAhead : undefined): void {
    const center = place()
    fields.gpsFollow = true
    if (!center && zoom === undefined) return
    isMovingUntil = Date.now() + duration
    zoomAhead = zoom
    map.easeTo({ ...(center && { center }), ...(zoom !== undefined && { zoom }), duration, essential: true })
  }
  const recentre = () => ease(RECENTRE_MS)

  let timer: ReturnType<typeof setInterval> | undefined
  function leave(): void {
    clearInterval(timer)
    dot.remove()
  }
  watch(
    () => gpsHasValidFix(gps),
    (isActive) => {
      leave()
      if (!isActive) return
      fields.gpsFollow = true
      dot.setLngLat(place()!).addTo(map)
      timer = setInterval(follow, STEP_MS)
    },
    { immediate: true },
  )
  onScopeDispose(leave)
  map.on('dragstart', () => (fields.gpsFollow = false))
  // What is measured or selected must hold still.
  watch(
    () => fields.tool,
    (tool) => {
      if (tool) fields.gpsFollow = false
    },
  )

  watch(
    () => gps.markSeq,
    () => {
      fields.gpsLastMarkAt = Date.now()
      recentre()
    },
  )
  watch(() => gps.recenterSeq, recentre)

  watch(
    () => gpsIsRecording(gps),
    (isRecording) => {
      map.setMaxZoom(isRecording ? RECORDING_ZOOM : MAX_ZOOM)
      if (gps.recording.status === 'recording') ease(START_MS, RECORDING_ZOOM)
    },
    { immediate: gpsIsRecording(gps) },
  )

  validation(context, place, recentre)
}
