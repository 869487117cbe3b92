import { holdKeys } from '../shell/layers'

/**
 * Reports every move of the pointer until it is let go, also outside the element that was pressed. Escape gives the
 * drag up: `takeBack` puts things back as they were.
 */
export function followPointer(
  press: PointerEvent,
  onMove: (move: PointerEvent) => void,
  takeBack: () => void,
): void {
  const handle = press.currentTarget as HTMLElement
  handle.setPointerCapture(press.pointerId)
  handle.addEventListener('pointermove', onMove)
  const releaseKeys = holdKeys({
    escape() {
      takeBack()
      handle.releasePointerCapture(press.pointerId)
    },
  })
  const end = () => {
    releaseKeys()
    handle.removeEventListener('pointermove', onMove)
  }
  handle.addEventListener('lostpointercapture', end, { once: true })
}
