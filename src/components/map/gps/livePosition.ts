import { Marker, type LngLat, type MapLibreEvent } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { gpsConnected, gpsHasValidFix, gpsIsRecording } from '@/stores/gps/types'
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

/** Pixels by which the ground's height can shift a tilted map that is only zoomed or turned. */
const SHIFT = 10

/** Told with the camera's events where the move is ours. */
const OURS = { isOurs: true }
type Move = MapLibreEvent & Partial<typeof OURS>

function locationDot(): HTMLElement {
  const element = document.createElement('div')
  element.className = 'gps-location-marker'
  element.innerHTML = '<div class="gps-location-pulse"></div><div class="gps-location-dot"></div>'
  return element
}

/** Shows where the car is, keeps the camera with it, and has the roadbook follow while it is validated. */
export function livePosition(context: MapContext): void {
  const { map, store, fields } = context
  const { gps, view } = store.state
  const dot = new Marker({ element: locationDot() })
  /** Until somebody moves the map elsewhere; then again once the car is asked for. */
  let isFollowing = true
  /** Where the camera was when it was with the car last. */
  let centre: LngLat | undefined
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
    if (isFollowing && !fields.userPointerDown && !map.isMoving() && !fields.isCapturing)
      map.setCenter(now, OURS)
  }

  /** The wheel zooms about the pointer, and the car stays wanted. */
  let isByWheel = false
  map.on('movestart', () => (isByWheel = map.scrollZoom.isActive()))
  map.on('moveend', ({ isOurs }: Move) => {
    if (!centre && !isOurs) return
    const now = map.getCenter()
    if (centre && !isOurs && !isByWheel && map.project(centre).dist(map.project(now)) > SHIFT)
      isFollowing = false
    else centre = now
  })
  map.on('dragstart', () => {
    if (centre) isFollowing = false
  })

  /** Keeps the zoom of a move that it cuts short, as when a waypoint is marked right at the start. */
  function ease(duration: number, zoom = Date.now() < isMovingUntil ? zoomAhead : undefined): void {
    const center = place()
    isFollowing = true
    if ((!center && zoom === undefined) || fields.isCapturing) return
    isMovingUntil = Date.now() + duration
    zoomAhead = zoom
    const camera = { ...(center && { center }), ...(zoom !== undefined && { zoom }) }
    map.easeTo({ ...camera, duration, essential: true }, OURS)
  }
  const recentre = () => ease(RECENTRE_MS)

  // A new connection asks for the car; a tunnel does not, nor a recording that gets its receiver back.
  watch(
    () => gpsIsRecording(gps) || gpsConnected(gps) || gps.connectionState === 'stale',
    () => {
      isFollowing = true
      centre = undefined
    },
  )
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
      dot.setLngLat(place()!).addTo(map)
      follow()
      timer = setInterval(follow, STEP_MS)
    },
    { immediate: true },
  )
  onScopeDispose(leave)
  // What is measured or selected must hold still.
  watch(
    () => fields.tool,
    (tool) => {
      if (tool) isFollowing = false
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

  // Posts and their pictures need every stone.
  watch(
    () => gpsIsRecording(gps) && !view.geoSafetyModeActive && !fields.isCapturing,
    (isDriving) => map.setMaxZoom(isDriving ? RECORDING_ZOOM : MAX_ZOOM),
    { immediate: true, flush: 'sync' },
  )
  watch(
    () => gpsIsRecording(gps),
    () => gps.recording.status === 'recording' && ease(START_MS, RECORDING_ZOOM),
    { immediate: true },
  )

  validation(context, place, recentre)
}
