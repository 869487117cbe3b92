import type { Map as MapLibreMap } from 'maplibre-gl'
import { sleep } from '@/utils/data/sleep'

/** Where the map is seen from. */
export interface CameraView {
  center: [lng: number, lat: number]
  zoom: number
  bearing: number
  pitch: number
}

/** Goes with the events of moves that show a frame, to tell them from all others. */
export const FRAME_MOVE = { isFrameMove: true }

/** Resolves with the event, or when it takes too long. */
export function eventOf(
  map: MapLibreMap,
  name: 'render' | 'idle' | 'moveend',
  atMostMs: number,
): Promise<void> {
  return new Promise((resolve) => {
    const done = () => {
      clearTimeout(timer)
      map.off(name, done)
      resolve()
    }
    const timer = setTimeout(done, atMostMs)
    map.on(name, done)
    if (name !== 'moveend') map.triggerRepaint()
  })
}

/** Asks again and again until the answer was yes three times in a row, or the time is over. */
async function steadily(isGood: () => boolean, everyMs: number, until: number): Promise<void> {
  let good = 0
  while (good < 3 && performance.now() < until) {
    await sleep(everyMs)
    good = isGood() ? good + 1 : 0
  }
}

export function cameraOf(map: MapLibreMap): CameraView {
  const { lng, lat } = map.getCenter()
  return { center: [lng, lat], zoom: map.getZoom(), bearing: map.getBearing(), pitch: map.getPitch() }
}

/**
 * A jump to where the camera already is does nothing; the small detour has the zoom counted anew from the
 * ground that is loaded by now.
 */
function applyCamera(map: MapLibreMap, view: CameraView): void {
  const [lng, lat] = view.center
  map.jumpTo({ ...view, center: [lng + 0.000002, lat], zoom: view.zoom - 0.0001 }, FRAME_MOVE)
  map.jumpTo(view, FRAME_MOVE)
}

const TILES_MS = 10_000

async function tilesSettled(map: MapLibreMap): Promise<void> {
  const until = performance.now() + TILES_MS
  await eventOf(map, 'render', 500)
  await steadily(() => map.areTilesLoaded(), 120, until)
}

/** Metres; undefined where the map is flat. */
const groundAt = (map: MapLibreMap): number | undefined => {
  const terrain = map.getTerrain()
  if (!terrain) return undefined
  return (map.queryTerrainElevation(map.getCenter()) ?? 0) / (terrain.exaggeration ?? 1)
}

const PASSES = 4
const SAME_GROUND_M = 0.5

/** Brings the camera there, again for finer ground that comes late, as long as it is wanted there. */
export async function settleCamera(map: MapLibreMap, view: CameraView, isWanted = () => true): Promise<void> {
  let before: number | undefined
  for (let pass = 0; pass < PASSES && isWanted(); pass++) {
    applyCamera(map, view)
    await tilesSettled(map)
    const ground = groundAt(map)
    const isUnchanged =
      ground === undefined || (before !== undefined && Math.abs(ground - before) < SAME_GROUND_M)
    before = ground
    if (pass > 0 && isUnchanged) break
  }
  if (isWanted()) applyCamera(map, view)
}

const IDLE_MS = 20_000

/** Until the picture is complete. */
export async function waitForIdle(map: MapLibreMap): Promise<void> {
  const until = performance.now() + IDLE_MS
  await eventOf(map, 'idle', IDLE_MS)
  await steadily(() => map.areTilesLoaded() && !map.isMoving(), 150, until)
  await sleep(350)
  await eventOf(map, 'idle', Math.max(1000, until - performance.now()))
}
