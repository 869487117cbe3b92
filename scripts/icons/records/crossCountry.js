/** Headings, dangers, services and marks of cross-country rallies. */
import { draw, mirror, place } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'
import { board, ended, information, prohibition } from '../signs.js'
import * as shared from './shared.js'

/**
 * Some records spread this among other details and others take it as their whole details. It is
 * one object for all of them, so a change to it reaches each.
 */
const shown = { show_on_map: true }

/** The yellow box that headings are printed in. */
const cap = (/** @type {string} */ below) =>
  draw(
    '<path fill="#fdef48" stroke-width="6" d="M10 26H134V118H10Z"/>',
    letter('CAP', { y: below ? 56 : 72, w: 96, h: 42, weight: 9 }),
    below && letter(below, { y: 98, h: 26, weight: 7 }),
  )

/**
 * The quotes must stay plain: ${cap} is a placeholder that goes into the record as text. Between
 * backticks it would be filled in here, with the source of the function cap above.
 */
const heading = { gpx_tags: '<cap>${cap}</cap>', show_on_map: false }

/**
 * The letter under the word tells the kinds apart, and convert_to puts the same letter on a line
 * of its own, as ${cap}, a line break and A. The entries in was give only the fields that differ,
 * with undefined for one that is absent there. The lexicon leaves out names that contain CAP after
 * a space, which covers all three CAP records; a name that began with CAP would be printed.
 */
export const headings = [
  icon('Exit CAP', cap(''), {
    convert_to: '${cap}',
    cap_type: 'cap',
    ...heading,
    was: [{ name: 'CAP Heading' }],
  }),
  icon('Average CAP', cap('A'), {
    convert_to: '${cap}\nA',
    cap_type: 'cap_avg',
    recalculate: true,
    ...heading,
    was: [{ name: 'CAP Average', convert_to: '${cap}A', recalculate: undefined }],
  }),
  icon('Calculated CAP (HP only)', cap('C'), {
    convert_to: '${cap}\nC',
    cap_type: 'cap_calc',
    recalculate: true,
    ...heading,
    was: [{ name: 'CAP Calculated', convert_to: '${cap}C', recalculate: undefined }],
  }),
  icon(
    'Straight on main road',
    draw(
      '<path stroke-width="22" stroke-linecap="butt" d="M72 132V50"/>',
      'solid M72 6L104 52H40Z',
      'line M72 96L26 70M72 96L118 70',
    ),
  ),
  icon(
    'Straight on main track',
    draw('line M60 134V52M84 134V52', 'solid M72 6L104 50H40Z', 'line M60 96L22 72M84 96L122 72'),
  ),
  icon('Do Not Take', 'red-bold M26 26L118 118M118 26L26 118'),
]

/**
 * The border is 10 wide and centred on its path, so it reaches x 3 to 141 and stays inside the 144
 * of the drawing. Three marks span 103, from 20.5 to 123.5; at 0.84 that is about 87, which fits
 * the 118 between the borders.
 */
const inBox = (/** @type {number} */ level) =>
  draw(
    '<path fill="#fff" stroke="#e2231a" stroke-width="10" d="M8 18H136V126H8Z"/>',
    place(symbol.exclamations(level), { y: 76, size: 0.84 }),
  )

/**
 * A row's place sets its level, so rows must not be reordered. Within a row the order is the id
 * and former id of the plain sign, then those of the boxed one; a swap would give a sign the
 * other's identity without any error. flatMap puts the pairs in one list: level 1 plain, level 1
 * boxed, level 2 plain and so on.
 */
export const dangers = [
  [
    'bffeadbd-116b-49a7-921e-20dff8deec4b',
    '4b905705-6d8f-4e19-9285-ae4ffe22d37e',
    '2992697a-90ab-4a84-a721-512309d757ff',
    'b0d688b7-e8c7-4fad-9ebf-867cfcceb5d0',
  ],
  [
    'a6c80c12-49b1-4e68-a21f-a6d48ef0a0ed',
    'd4dc5fdc-7e97-4215-99f0-43d133918c3e',
    '576884ff-4ca3-4ffd-be7c-580a62db85ad',
    'b67c7a0d-4fff-4c59-9728-c2f1c3957ade',
  ],
  [
    'fab72ac2-f809-4ddc-9a7a-c9a24768bb4e',
    '80bc812a-2cbf-4127-92ab-220c77d21963',
    '10bbbf0f-4703-4c7d-a53a-68ee9c5216cc',
    '6c71471b-c35d-471f-b84d-66baa10fa616',
  ],
].flatMap(([id, oldId, globalId, oldGlobalId], i) => {
  // The index starts at 0 and the levels at 1. The level is also the number of marks: for 2,
  // exclamations sets them at x 54 and 90, evenly about 72.
  const level = i + 1
  // Here the backticks are meant: the level is known now and goes in as a number, unlike ${cap} in
  // the headings. Both signs of a level share the tag.
  const fields = { gpx_tags: `<danger>${level}</danger>` }
  // The second name starts with Global, which the lexicon leaves out, so only the plain sign of
  // each level can be printed there.
  return [
    icon(`Danger Level ${level}`, symbol.exclamations(level), {
      id,
      ...fields,
      was: [{ id: oldId }],
    }),
    icon(`Global Danger Level ${level} In The Note`, inBox(level), {
      id: globalId,
      ...fields,
      was: [{ id: oldGlobalId }],
    }),
  ]
})

const assistance = { gpx_tags: '<assistance/>', smartTag: 'service' }
/**
 * Made once because the zone's start and its end both show it. The tick follows the tyre, so that
 * it lies on top where the two meet.
 */
const marking = draw(place(symbol.tyre, { x: 62, y: 62, size: 0.78 }), 'bold M84 112L98 124L122 88')
/**
 * The zone's start and end share this arrow. For the end, the whole prohibition sign is made
 * smaller before it goes into ended.
 */
const noPassage = place(symbol.arrowUp, { size: 0.72 })

/**
 * A start and its end mostly share a picture, but End of Assistance Service takes spannerAside,
 * whose jaws the bar leaves whole. Fire is the flame with its first word changed from solid to
 * red; replace changes only the first match and would do nothing, without an error, if that word
 * were gone. Medical Vehical Point and End of Assistance Service are keys of MEANINGS in the
 * lexicon, so a new name here needs a new key there.
 */
export const services = [
  icon('Fuel Zone', board('blue', symbol.fuelPump), {
    id: 'e5167bd4-314b-47d3-ba23-708182be76a9',
    gpx_tags: '<fuel/>',
    ...shown,
    was: [{ id: 'f892c4c3-fea5-46d5-9342-502d1a52bbe1' }],
  }),
  icon('End of Fuel Zone', ended(symbol.fuelPump), { id: '72715d3b-7ada-4c72-beaf-10c173301e55', ...shown }),
  icon('Assistance Service', board('blue', symbol.spanner), {
    id: '0cc28adf-0d6a-4ced-9e6c-afee347867b7',
    ...assistance,
    ...shown,
    was: [
      { id: 'cbcbeedc-3579-4ebd-aa0f-bb42da3f0acb' },
      { id: '5c46c795-1553-436e-8cea-6ca0fedaf241', name: 'Start of Assistance Zone' },
    ],
  }),
  icon('End of Assistance Service', ended(symbol.spannerAside), {
    id: 'ab8e770e-c5b3-4715-a3de-5fc00282ae57',
    gpx_tags: '<serviceout/>',
    smartTag: 'service_out',
    ...shown,
  }),
  icon('Tyre Marking Zone', board('blue', marking), {
    id: '8285e1b0-bf6c-4222-b30e-461540a03e83',
    gpx_tags: '<tyre_marking/>',
    ...shown,
    was: [
      { id: '3baf354e-dd84-4560-a433-b2eb6d44c509' },
      { id: '8f64e382-33a3-4254-abcd-b922aab3abba', name: 'Tire Mark Check Zone' },
    ],
  }),
  icon('End of Tyre Marking Zone', ended(marking), { id: '66d4ada2-5720-4825-8aea-d15d04c1b00f', ...shown }),
  icon('Radio Point', board('blue', symbol.radioMast), {
    id: '2416f1bf-0278-4a15-ae0f-288e8473cd63',
    gpx_tags: '<radio/>',
    ...shown,
    was: [{ id: 'fbb0f324-b582-4915-89c1-800234b6b5d2' }, { id: '096e745c-0689-49ad-b151-37ad8e876320' }],
  }),
  icon('Medical Vehical Point', draw('box R 8 8 128 128 16', symbol.cross), {
    id: 'aa9dbd7f-9bd9-4a48-a870-baacd246ec7a',
    gpx_tags: '<medical/>',
    ...shown,
    was: [
      { id: 'e3e13eeb-f26c-4a08-9b44-33b3bc8992ee' },
      { id: 'df0e7937-9d65-4a5b-a894-258b94ade515', name: 'Ambulance' },
    ],
  }),
  icon('No Passage Zone - End', ended(place(prohibition(noPassage), { size: 0.76 })), {
    id: '7c065d29-4b3c-4125-903b-15d7075c8371',
    ...shown,
  }),
  icon('No Passage Zone', prohibition(noPassage, true), {
    id: '1ce00307-fd2f-49d5-9fb9-8ca3a4b447fb',
    ...shown,
  }),
  icon('Restricted Area', draw('red O 72 72 66', 'gap R 28 60 88 24 3'), shown),
  icon('Police', symbol.officer, { gpx_tags: '<police/>', ...shown, was: [{}] }),
  icon('Helicopter', symbol.helicopter, { gpx_tags: '<helicopter/>', ...shown, was: [{}] }),
  icon('Fire', symbol.flame.replace('solid', 'red'), { gpx_tags: '<fire/>', ...shown, was: [{}] }),
  shared.marshalPost,
  shared.spectators,
  icon(
    'Diesel Fuel',
    board(
      'blue',
      draw(
        place(symbol.fuelPump, { x: 54, size: 0.8 }),
        letter('D', { x: 112, y: 92, w: 32, h: 44, weight: 9 }),
      ),
    ),
    shown,
  ),
  icon(
    'Drinking Water',
    board(
      'blue',
      draw(
        'solid M34 46H82A20 20 0 0 1 102 66V74H82V70A6 6 0 0 0 76 64H34ZM50 30H70V46H50Z',
        'solid M92 84C100 96 106 102 106 110A14 14 0 0 1 78 110C78 102 84 96 92 84Z',
      ),
    ),
    shown,
  ),
  icon('Toilets', information(letter('WC', { w: 100, h: 60, weight: 12, color: '#fff' })), shown),
]

/**
 * In Village the middle house overlaps its neighbours, so a gap shape 6 wider on each side (38 to
 * 106 around 44 to 100) is painted between them and keeps the three apart. Both prologue signs
 * make the flag smaller and move it up to leave room for the letters at y 112.
 */
export const places = [
  icon('Animal', symbol.cow, { show_on_map: false, key: 'animal on the way' }),
  icon(
    'Village',
    draw(
      'solid M4 122V84L30 60L56 84V122ZM88 122V84L114 60L140 84V122Z',
      'gap M38 128V64L72 30L106 64V128Z',
      'solid M44 122V66L72 38L100 66V122Z',
      'gap M62 122V94H82V122ZM22 92h14v14h-14zM108 92h14v14h-14z',
    ),
    { show_on_map: false },
  ),
  icon('Bivouac', board('green', place(symbol.tent, { size: 0.84 })), shown),
  shared.recalibrateTrip,
  icon(
    'Start Prologue',
    board(
      'yellow',
      draw(place(symbol.flag, { y: 52, size: 0.6 }), letter('PROL', { y: 112, w: 104, h: 30 })),
    ),
    {
      gpx_tags: '<prologue/>',
      ...shown,
    },
  ),
  icon(
    'Finish Prologue',
    board(
      'yellow',
      draw(place(symbol.chequeredFlag, { y: 52, size: 0.58 }), letter('PROL', { y: 112, w: 104, h: 30 })),
    ),
    {
      gpx_tags: '<endprologue/>',
      ...shown,
    },
  ),
  shared.distanceArrow,
  shared.straightDistanceArrow,
  shared.elevation,
  shared.qrGps,
  shared.qrUrl,
  shared.levelCrossing,
]

/** A bend with the short cut across its inside, crossed out. */
const cutDanger = draw(
  '<path stroke-width="12" d="M124 136V78A56 56 0 0 0 68 22H8"/>',
  '<path stroke-dasharray="12 14" stroke-width="8" d="M108 136C100 96 60 50 8 40"/>',
  'red-bold M20 82L66 128M66 82L20 128',
)
/**
 * The paint is the word that opens each shorthand string, so red-bold gives red-bold M40 134V24.
 * The road, the branch and the arrowhead all take it.
 */
const leave = (/** @type {string} */ paint) =>
  draw(`${paint} M40 134V24`, `${paint} M40 92C40 60 72 58 104 58`, `${paint} M88 38L110 58L88 78`)
/**
 * Written as an SVG path because it sets dashes of its own. It therefore wants a colour such as
 * #e2231a, not a paint word as leave and narrow do.
 */
const faint = (/** @type {string} */ colour) =>
  `<path stroke="${colour}" stroke-width="11" stroke-dasharray="4 20" d="M40 134C40 84 104 84 104 10"/>`
/**
 * The two sides mirror each other about x 72. The way between them shrinks from 92 (26 to 118) to
 * 36 (54 to 90) and widens again.
 */
const narrow = (/** @type {string} */ paint) =>
  draw(`${paint} M26 128V102L54 84V60L26 42V16M118 128V102L90 84V60L118 42V16`)

/**
 * The lexicon drops an ending such as (Red In Tulip), in capitals or not, so Quit / Leave (Red In
 * Tulip) prints as Quit / Leave. (Left) and (Right) do not match that pattern and stay, which
 * keeps the two cut dangers apart in print.
 */
export const tulipMarks = [
  icon('Cut Danger (Left)', cutDanger),
  icon('Cut Danger (Right)', mirror(cutDanger)),
  icon('Quit / Leave (Red In Tulip)', leave('red-bold'), { key: 'leave red' }),
  icon('Less Visible (Red in Tulip)', faint('#e2231a'), { id: '5978fd85-b87f-43bf-be40-4887ed5b305f' }),
  icon('Narrow (Red In Tulip)', narrow('red-bold'), { key: 'narrow red' }),
  icon(
    'Oncoming Traffic',
    draw(place(symbol.arrowUp, { x: 102, size: 0.9 }), place(symbol.arrowDown, { x: 42, size: 0.9 })),
  ),
  icon('Dust', draw(symbol.dust, place(symbol.car, { x: 98, y: 84, size: 0.62 }))),
  icon('Silent Zone', draw('solid M20 54H42L72 28V116L42 90H20Z', 'red-bold M92 54L124 90M124 54L92 90')),
  icon('Media Point', board('yellow', symbol.camera), { gpx_tags: '<media/>', ...shown }),
  icon(
    'Skull',
    draw(
      'solid M28 60A44 44 0 0 1 116 60C116 78 108 88 98 92V118H46V92C36 88 28 78 28 60Z',
      'gap O 54 62 12',
      'gap O 90 62 12',
      'gap M72 76L80 92H64Z',
      'cut M62 104V118M82 104V118',
    ),
  ),
]

/** The plate beside the distance box: the middle band of the picture fills it. */
const plate = (/** @type {string} */ colour, /** @type {string[]} */ ...lines) =>
  draw(
    `${colour} M0 38H144V106H0Z`,
    ...lines.map((text, i) =>
      letter(text, {
        y: 72 + (i - (lines.length - 1) / 2) * 31,
        w: 130,
        h: lines.length > 1 ? 25 : 40,
        weight: lines.length > 1 ? 6.5 : 9,
      }),
    ),
  )

/**
 * One line of text on a plate stands at y 72 with height 40; two, as NEW and NOTE, stand at 72 -
 * 15.5 = 56.5 and 87.5 with height 25. Only the two plates are set in the distbox position; the
 * cancelled note is a full picture without one. The lexicon shortens all three by their exact
 * names.
 */
export const openingCar = [
  icon('Modification From Opening Car', plate('yellow', 'MODIF'), {
    id: '8ffca071-5860-4d1b-a3bc-928792f8c57f',
    type: 'modif',
    position: 'distbox',
    was: [{ id: '456302f4-715b-4b46-803f-761072c6e779' }],
  }),
  icon('New Note From Opening Car', plate('cyan', 'NEW', 'NOTE'), {
    id: 'cc4624d5-b46f-40cb-bacc-6ccf1a8150de',
    type: 'newnote',
    position: 'distbox',
    was: [{ id: '2413ea78-cbe5-413b-9808-54e3c5af6b45' }],
  }),
  icon(
    'Cancelled Note From Opening Car',
    draw('box R 26 8 92 128 4', 'line M46 38H98M46 62H98M46 86H98M46 110H76', 'red-bold M14 122L130 22'),
  ),
]

export const categories = [
  icon('Motorbikes Only', symbol.motorbike),
  icon('Cars Only', symbol.car),
  icon('Side-By-Sides Only', symbol.buggy),
  icon('Trucks Only', symbol.lorry),
]
