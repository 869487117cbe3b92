/**
 * Runs in a sandboxed frame, together with a script from the network: it knows positions and headings
 * and nothing else of the program.
 */
import type { FromPanorama, Place, ToPanorama } from './messages'
import { loadStreetView, type Panorama, type StreetViewLibrary } from './streetViewService'

const POINTER_REST_MS = 100

const tell = (message: FromPanorama) => parent.postMessage(message, '*')
let panorama: Panorama | undefined
let service: InstanceType<StreetViewLibrary['StreetViewService']> | undefined
let lastCheck = 0

/** Answers whether there are pictures to show; undefined when another place was asked for meanwhile. */
function checkCoverage(location: Place): Promise<boolean | undefined> {
  const check = ++lastCheck
  return new Promise((resolve) => {
    const answered = service?.getPanorama({ location }, (data, status) => {
      if (check !== lastCheck) return resolve(undefined)
      tell({ kind: 'coverage', isCovered: status === 'OK' })
      resolve(status === 'OK' && Boolean(data?.copyright))
    })
    // It has told the reason already.
    answered?.catch(() => {})
  })
}

async function follow(place: Place, heading: number): Promise<void> {
  if (!(await checkCoverage(place))) return
  if (!panorama) return
  panorama.setPosition(place)
  // How far up or down one looks has nothing to do with the tilt of the map.
  panorama.setPov({ heading, pitch: panorama.getPov().pitch })
}

async function open({ server, key, place, heading }: ToPanorama & { kind: 'open' }): Promise<void> {
  const { StreetViewPanorama, StreetViewService } = await loadStreetView(server, key)
  service = new StreetViewService()
  const shown = new StreetViewPanorama(document.body, {
    position: place,
    disableDefaultUI: true,
    enableCloseButton: false,
    panControl: false,
    fullscreenControl: false,
    zoomControl: true,
    motionTracking: false,
    motionTrackingControl: false,
  })
  panorama = shown
  shown.addListener('pov_changed', () => {
    tell({ kind: 'turned', heading: shown.getPov().heading % 360 })
  })
  shown.addListener('position_changed', () => {
    const now = shown.getPosition()
    if (now) tell({ kind: 'moved', lat: now.lat(), lng: now.lng() })
  })
  await follow(place, heading)
}

addEventListener('message', ({ source, data }) => {
  if (source !== parent) return
  const message = data as ToPanorama
  if (message.kind === 'open') open(message).catch(() => tell({ kind: 'failed' }))
  else if (message.kind === 'follow') void follow(message.place, message.heading)
  else {
    void checkCoverage(message.place)
    panorama?.setPosition(message.place)
  }
})

let lastMove = 0
addEventListener('pointermove', ({ timeStamp, buttons }) => {
  if (timeStamp - lastMove < POINTER_REST_MS) return
  lastMove = timeStamp
  tell({ kind: 'pointer', isPressed: buttons !== 0 })
})
addEventListener('pointerup', () => tell({ kind: 'pointer', isPressed: false }), true)
window.gm_authFailure = () => tell({ kind: 'failed' })
tell({ kind: 'ready' })
