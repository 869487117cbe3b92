import { ROAD_OUT_LENGTH } from '@/constants'
import type { Point } from '@/model/elements'

/** The app draws its tulips around this point, with an arm that ends 9 units below the upper edge. */
const TULIP_JSON_CENTER = 90
const ARM_END = 9

/** Drawing units for one of the app's: its arm becomes the program's road-out. */
export const TULIP_GEOM_SCALE = ROAD_OUT_LENGTH / (TULIP_JSON_CENTER - ARM_END)

/** A point of the app's drawing, relative to the junction. */
export const fromJunction = (x: number, y: number): Point => ({
  x: (x - TULIP_JSON_CENTER) * TULIP_GEOM_SCALE,
  y: (y - TULIP_JSON_CENTER) * TULIP_GEOM_SCALE,
})
