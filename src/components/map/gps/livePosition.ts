import { Marker } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { gpsConnected, gpsHasValidFix, gpsIsRecording } from '@/stores/gps/types'
import { projectFixForward } from '@/utils/gps/projection'
import type { MapContext } from '../context'
import { CarCamera, type LonLat } from './carCamera'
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
  const { gps, view } = store.state
  const dot = new Marker({ element: locationDot() })
  const camera = new CarCamera(context)

  /** Carried on to this moment, as a marked waypoint is. */
  function place(): LonLat | undefined {
    if (!gpsHasValidFix(gps)) return undefined
    const { lat, lon } = projectFixForward(gps.fix!, Date.now())
    return [lon, lat]
  }
  const recentre = () => camera.flyTo(place(), RECENTRE_MS)

  function follow(): void {
    const now = place()
    if (!now) return
    dot.setLngLat(now)
    camera.goAlong(now)
  }

  let timer: ReturnType<typeof setInterval> | undefined
  function leave(): void {
    clearInterval(timer)
    dot.remove()
  }
  // A new connection asks for the car; a tunnel does not, nor a recording that gets its receiver back.
  watch(
    () => gpsIsRecording(gps) || gpsConnected(gps) || gps.connectionState === 'stale',
    () => camera.await(),
  )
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
    (tool) => tool && camera.leave(),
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
    () => gps.recording.status === 'recording' && camera.flyTo(place(), START_MS, RECORDING_ZOOM),
    { immediate: true },
  )

  validation(context, place, recentre)
}
