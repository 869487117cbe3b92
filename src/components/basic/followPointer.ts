/** Reports every move of the pointer until it is let go, also outside the element that was pressed. */
export function followPointer(press: PointerEvent, onMove: (move: PointerEvent) => void): void {
  const handle = press.currentTarget as HTMLElement
  handle.setPointerCapture(press.pointerId)
  handle.addEventListener('pointermove', onMove)
  handle.addEventListener('lostpointercapture', () => handle.removeEventListener('pointermove', onMove), {
    once: true,
  })
}
