import { ref } from 'vue'

/** Pixels of the screen in one of the page. */
export const pixelRatio = ref(devicePixelRatio)

/** A window taken to another screen has other pixels at the same size: no resize tells of it. */
function follow(): void {
  pixelRatio.value = devicePixelRatio
  matchMedia(`(resolution: ${devicePixelRatio}dppx)`).addEventListener('change', follow, { once: true })
}
follow()
