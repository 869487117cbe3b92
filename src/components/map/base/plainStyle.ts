import type { StyleSpecification } from 'maplibre-gl'
import boldFont from '../../../../resources/fonts/Arimo-Bold.ttf?url'

/** The face of the waypoints' numbers. It comes with the program, so that they wait for no server. */
export const FONT_FACES = { 'Open Sans Bold': boldFont }

export const groundColour = (isDark: boolean): string => (isDark ? '#23272c' : '#eceae4')

/** Above the horizon of a tilted map. */
export const SKY: StyleSpecification['sky'] = {
  'sky-color': '#6aa5e0',
  'horizon-color': '#dfeaf3',
  'fog-color': '#e8eef2',
  'sky-horizon-blend': 0.6,
  'fog-ground-blend': 0.9,
}

/** A base of our own: the route alone, and tiles where there are any. */
export const plainStyle = (isDark: boolean): StyleSpecification => ({
  version: 8,
  sources: {},
  'font-faces': FONT_FACES,
  sky: SKY,
  layers: [
    {
      id: 'ground',
      type: 'background',
      paint: { 'background-color': groundColour(isDark) },
    },
  ],
})
