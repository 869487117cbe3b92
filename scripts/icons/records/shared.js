/** Icons that stand in more than one tab, and those that the program adds by itself. */
import { draw, place } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'

/**
 * Spread into three earlier versions of resetDistance. The spread is shallow, so the three entries
 * refer to the same options object. The quotes must stay single: ${reset} is kept as text, and its
 * word matches the key in options.
 */
const resetVersion = { gpx_tags: '<reset>${reset}</reset>', options: { reset: 0 } }

/**
 * The lower arc and its arrowhead are the upper ones turned by half about 72,72: 112,52 becomes
 * 32,92, and the corner 126,30 becomes 18,114. Move a point in one and its partner has to move the
 * opposite way, or the ring looks lopsided around the 'km'.
 */
export const recalibrateTrip = icon(
  'Recalibrate Trip',
  draw(
    'line M112 52A46 46 0 0 0 30 58M32 92A46 46 0 0 0 114 86',
    'solid M126 30V66H92ZM18 114V78H52Z',
    letter('km', { w: 50, h: 34, weight: 7 }),
  ),
  {
    legacyId: 886639,
    show_on_map: false,
    was: [{ name: 'Distance Tick Mark', alone: true }],
  },
)

/**
 * The tag now holds a fixed 0, whereas the three earlier ids go with a tag that takes its number
 * from options. Those ids appear nowhere else here, so dropping one loses the tie to that version.
 * The name has to keep its exact wording, because retired.js finds the drawing by it and throws if
 * it is gone.
 */
export const resetDistance = icon(
  'Reset to Distance to Zero',
  draw('solid R 8 40 128 64 8', letter('0.00', { w: 108, h: 42, weight: 9, color: '#fff' })),
  {
    id: '308c7365-bc3f-451b-9e98-531e9015024f',
    gpx_tags: '<openrally:reset>0</openrally:reset>',
    show_on_map: false,
    was: [
      { id: '1772644f-06b6-4d72-8896-1361a537ac27', ...resetVersion },
      { id: '8bdc04d8-4464-4664-ac45-2a9127900546', ...resetVersion },
      { id: 'bf354f18-5e8a-49c1-92aa-95636f3867a3', ...resetVersion },
    ],
  },
)

/**
 * The bent line is both hands of the watch, with its corner on the centre of the dial at 72,80.
 * The ${tsd} in single quotes is kept as text. Two retired icons, 'Chrono' and 'Insert Time Speed
 * Distance Time', borrow this drawing by name, so a new name has to be carried over to retired.js.
 */
export const timeToWaypoint = icon(
  'Insert Time To Waypoint Distance',
  draw('box O 72 80 48', 'solid R 62 10 20 18', 'line M72 54V80L90 92M112 34L120 42'),
  {
    position: 'tsd',
    convert_to: '${tsd}',
    target: 'tulip',
    template: { x: 154, y: 120 },
    was: [{ target: undefined }, { target: undefined }],
  },
)

/**
 * The ring of radius 40 starts at y 32 and the upper tick runs from 12 to 44, so each tick crosses
 * the ring and stops 12 units inside it, clear of the dot in the middle. As above, ${gps} is text
 * and not a template.
 */
export const gpsInfo = icon(
  'Insert GPS Location Info',
  draw('line O 72 72 40', 'line M72 12V44M72 100V132M12 72H44M100 72H132', 'solid O 72 72 9'),
  { convert_to: '${gps}' },
)

/** The corners of a QR code, some of its dots, and what it holds. */
const qr = (/** @type {string} */ caption) =>
  draw(
    'solid M14 8h40v40h-40zM90 8h40v40h-40zM14 84h40v40h-40z',
    'gap M22 16h24v24h-24zM98 16h24v24h-24zM22 92h24v24h-24z',
    'solid M28 22h12v12h-12zM104 22h12v12h-12zM28 98h12v12h-12z',
    'solid M62 8h10v20h-10zM76 20h8v16h-8zM62 38h16v12h-16zM14 56h16v10h-16zM38 56h10v20h-10z',
    'solid M106 56h24v10h-24zM114 72h16v8h-16z',
    letter(caption, { x: 95, y: 106, w: 74, h: 36, weight: 8 }),
  )

/**
 * Has the same picture as 'Lat Lon QRCode' in loose; the name and the other fields tell the two
 * apart, so a change to qr() shows in both.
 */
export const qrGps = icon('QR GPS', qr('GPS'))
/**
 * Here and in loose each URL icon writes out its own options object, so setting the url of one
 * does not reach the others.
 */
export const qrUrl = icon('QR URL', qr('URL'), { options: { url: '' } })

/**
 * The arrow stands at x 110 and its foot stops at y 58, well above the slope, which is at y 105
 * there, so the two shapes stay apart when drawn small.
 */
export const elevation = icon(
  'Elevation',
  draw('solid M6 136L54 52L78 96L92 74L128 136Z', 'line M110 58V12M94 28L110 12L126 28'),
  { noReuse: true },
)

/**
 * A dash of 0.1 with round line ends shows as a dot as wide as the stroke, here 9, one every 15.1
 * units. With butt ends, which other drawings ask for explicitly, it would shrink to a hairline.
 */
export const distanceArrow = icon(
  'Distance Arrow',
  draw(
    '<path stroke-dasharray=".1 15" stroke-width="9" d="M34 34C58 52 58 92 34 110"/>',
    'solid M8 10L44 16L22 44ZM8 134L44 128L22 100Z',
    letter('50m', { x: 100, y: 72, w: 78, h: 36, weight: 8 }),
  ),
  { is_flexible: true, number_of_dots: 3 },
)

/**
 * The line is 58 units long and the pattern repeats every 14.6, so dots fall at y 44, 58.6, 73.2
 * and 87.8; a fifth would need 58.4. The number_of_dots field is set apart from this and does not
 * follow from the picture.
 */
export const straightDistanceArrow = icon(
  'Straight Distance Arrow',
  draw(
    '<path stroke-dasharray=".1 14.5" stroke-width="9" d="M72 44V102"/>',
    'solid M72 8L90 40H54ZM72 136L54 104H90Z',
  ),
  { is_flexible: true, number_of_dots: 2 },
)

/**
 * This icon and the next ask outright to be shown on the map, the opposite of recalibrateTrip and
 * resetDistance, which set the same field to false.
 */
export const marshalPost = icon('Marshal Post', symbol.marshal, { show_on_map: true })
export const spectators = icon('Spectator Area', symbol.people, { show_on_map: true })

/**
 * White bars 12 wide lie over red ones 24 wide and leave a red edge of 6 on each side. They also
 * stop about 7 units short at each end, so the edge closes around the tips. That holds only with
 * butt ends: round ones would lengthen the white by 6 and nearly swallow it. The white comes
 * second as one path, which keeps the middle of the cross clear. The nature list holds this same
 * icon, so an edit reaches that tab too.
 */
export const levelCrossing = icon(
  'Level Crossing',
  draw(
    '<path stroke="#e2231a" stroke-width="24" stroke-linecap="butt" d="M14 30L130 100M130 30L14 100"/>',
    '<path stroke="#fff" stroke-width="12" stroke-linecap="butt" d="M20 33.500L124 96.500M124 33.500L20 96.500"/>',
    'line M72 92V136',
  ),
)

/**
 * Spread into the first two icons of loose. The others there do without it, so being in that list
 * does not by itself imply noReuse.
 */
const noTab = { noReuse: true }

/** In no tab: the program puts them into drawings, or old roadbooks hold them. */
export const loose = [
  icon('Lat Lon QRCode', qr('GPS'), { id: '3a385f19-8437-4f78-92ab-1bd0e3c6d8d2', ...noTab }),
  icon('Custom URL', qr('URL'), {
    id: 'f47ac10b-58cc-4372-a567-0e02b2c3d479',
    options: { url: '' },
    ...noTab,
  }),
  icon('QR Code', qr('URL'), { options: { url: '' } }),
  icon(
    'Building',
    draw(
      'box M22 124V30H78V124Z',
      'box M78 124V62H122V124Z',
      'solid M36 44h10v14h-10zM54 44h10v14h-10zM36 70h10v14h-10zM54 70h10v14h-10zM94 78h12v14h-12z',
    ),
    {
      id: 'c5689b0b-f9b5-4f95-ac60-1779d7b1c2fb',
      key: 'buildings',
      was: [{ name: 'Buildings2' }],
    },
  ),
  icon(
    'Building',
    draw(
      'box M36 124V22H108V124Z',
      'solid M52 38h12v14h-12zM80 38h12v14h-12zM52 64h12v14h-12zM80 64h12v14h-12zM62 94h20v30h-20z',
    ),
    {
      id: '9401b346-c4cc-4c5b-8810-f51b02e8d2b5',
      key: 'building',
      was: [{ name: 'Buildings1' }],
    },
  ),
  icon(
    'Tunnel',
    draw(
      'solid M14 122V72A58 58 0 0 1 130 72V122Z',
      'gap M40 122V76A32 32 0 0 1 104 76V122Z',
      'line M72 122V108M72 94V82',
    ),
    {
      id: 'cdf041be-43df-429e-8325-dfb5866dd234',
      png: true,
    },
  ),
  icon(
    'Antenna',
    draw(
      'line M72 44L44 126M72 44L100 126M56 92H88M50 110H94M72 44V30',
      'line M44 10A30 30 0 0 0 44 50M100 10A30 30 0 0 1 100 50',
      'solid O 72 30 9',
    ),
    {
      id: '0f7cf4e7-49e3-42dd-abe4-1495f161cfd5',
    },
  ),
  icon(
    'Camp',
    draw(
      place(symbol.tent, { x: 62, y: 76, size: 0.86 }),
      'line M112 28V112',
      'solid M112 28H138L130 38L138 48H112Z',
    ),
    {
      id: 'b3a48d70-9dd7-40a9-a5c4-f0733a06a9dd',
    },
  ),
]
