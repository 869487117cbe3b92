import type { StyleSpecification } from 'maplibre-gl'
import boldFont from '../../../../resources/fonts/Arimo-Bold.ttf?url'

/** The face of the waypoints' numbers. It comes with the program, so that they wait for no server. */
export const FONT_FACES = { 'Open Sans Bold': boldFont }

export const groundColour = (isDark: boolean): string => (isDark ? '#23272c' : '#eceae4')

/** A base of our own: the route alone, and tiles where there are any. */
export const plainStyle = (isDark: boolean): StyleSpecification => ({
  version: 8,
  sources: {},
  'font-faces': FONT_FACES,
  layers: [
    {
      id: 'ground',
      type: 'background',
      paint: { 'background-color': groundColour(isDark) },
    },
  ],
})
