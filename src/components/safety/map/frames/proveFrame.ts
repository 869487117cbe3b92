/*
 * Runs a round trip on request: an emitted 'safety-view-frame' selects a waypoint, fits its
 * target, reads the resulting view, jumps away, fits that view again and logs the difference in
 * scale. The order matters, since the second fit and the percentage both rest on the frame read
 * after the first fit. The listener lasts as long as the Vue scope in which it was registered.
 */
import { onScopeDispose } from 'vue'
import type { MapContext } from '@/components/map/context'
import { emitter } from '@/emitter'
import { itemsOf } from '@/model/safety/items'
import { sleep } from '@/utils/data/sleep'
import { captureTargetFor } from '@/utils/safetyPlan/frames'
import { cameraOf } from './camera'
import type { PrintFrames } from './printFrames'

/**
 * Shows a post's stored area, goes away and comes back from another zoom, and tells on the console how
 * far the ground is off. For whoever works on frames: nothing is stored.
 */
export function followFrameProof({ map, store }: MapContext, frames: PrintFrames): void {
  const { roadbook } = store.state
  const tell = (text: string) => console.warn(`[safety-frame] ${text}`)

  async function test({ index }: { index: number }): Promise<void> {
    const waypoint = roadbook.roadbook.waypoints[index]
    if (!waypoint) return tell('view: no waypoint or planner')
    store.commit('waypointSelected', index)
    const target = captureTargetFor(waypoint, itemsOf(waypoint))
    tell(`view: stored=${'frame' in target ? JSON.stringify(target.frame) : 'none (automatic)'}`)
    await frames.fitTarget(target, true)
    tell(`view: landed ${JSON.stringify(cameraOf(map))}`)
    const frame = frames.currentViewFrame()
    if (!frame.scale) return tell('view: no scale could be measured')

    map.jumpTo({ center: [frame.lon + 0.03, frame.lat + 0.01], zoom: 12 })
    await sleep(1500)
    // Half a zoom lower than the view just read: in metres to a pixel, a fit that went by the zoom
    // alone would come out about 41% off (2 ** 0.5 = 1.414).
    const replayed = {
      ...frame,
      bearing: frame.bearing ?? 0,
      pitch: frame.pitch ?? 0,
      zoom: frame.zoom - 0.5,
    }
    await frames.fitTarget({ frame: replayed }, false)
    const { scale } = frames.currentViewFrame()
    // A shown 1.02 against a stored 1.00 gives 2.00.
    const off = scale ? ((scale / frame.scale - 1) * 100).toFixed(2) : '?'
    tell(`roundtrip: stored scale=${frame.scale.toFixed(4)} shown scale=${scale?.toFixed(4)} (${off}% off)`)
  }
  const answer = (post: { index: number }) => void test(post)
  onScopeDispose(emitter.on('safety-view-frame', answer))
}
