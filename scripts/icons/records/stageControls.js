/** Controls and zones of stage rallies. */
import { draw, mirror, place } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'
import { board, ended, speedLimit } from '../signs.js'

/** What stage rally controls have in common. */
const control = { control_point: true, show_on_map: true }
/**
 * The part of `control` that leaves out control_point, for records that show on the map without
 * counting as control points. Records spread it into their own literal, so this object stays
 * unchanged, and a show_on_map written above the spread would be overridden by it.
 */
const shown = { show_on_map: true }

/**
 * Thins the stroke to weight 6 while it shrinks a drawing, so that a second picture fits above it.
 * Y grows downwards, so 84 sits 12 below the middle line at 72; x is left to place.
 */
const small = (/** @type {string} */ drawing, size = 0.66, y = 84) => place(drawing, { size, y, weight: 6 })
/**
 * Kept as a bare picture because the opening icon frames it with board and the closing icon passes
 * it to ended. A change here alters both.
 */
const warmTyre = draw(symbol.heat, small(symbol.tyre, 0.72, 88))
/**
 * Shared by the HEV Zone icon and its end. The refuge icons set their own, smaller letters,
 * because a car has to fit beside or below them.
 */
const hev = letter('HEV', { w: 104, h: 50, weight: 10 })

/**
 * Most zones come as a pair, with board framing the opening picture and ended taking the same
 * picture for the close; the service zone closes with spannerAside instead. Four records spread
 * `control`: time control, start, finish and stop. Passage Control spreads `shown`, so it is not
 * flagged as a control point despite its title. The postRender texts such as
 * startSpecialStage('${dss}') sit in ordinary quotes, so the placeholder stays literal text here.
 * In backticks it would be evaluated while the module loads, and fail because no dss exists in
 * this scope.
 */
export const stageControls = [
  icon(
    'Time Control: End of Transit. Place 50-200 Meters Prior to Start of Special Stage',
    board('red', symbol.clock),
    {
      id: '20481666-2792-494d-a043-0edda3fc422e',
      key: 'stage time control',
      gpx_tags: '<timecontrol/>',
      smartTag: 'tc',
      postRender: 'timeControl()',
      section_header_type: 'transit',
      template: { x: 25, y: 50 },
      options: { zones: [] },
      ...control,
      was: [{ id: 'c156fa6a-4f71-4223-b8a0-ad0bd7bbe174' }, { id: 'bbf8aa83-6e11-45ba-80ba-a0ce55952e09' }],
    },
  ),
  icon('Start Special Stage. Place 50-200 Meters After Time Control', board('red', symbol.flag), {
    id: 'fe2cfdc7-14d8-48b9-aad4-68aae1c55174',
    gpx_tags: '<dss/>',
    smartTag: 'dss',
    postRender: "startSpecialStage('${dss}')",
    section_header_type: 'special',
    ...control,
    was: [{ id: '6d8427db-3869-4f16-8d49-8345ba8ec79b' }],
  }),
  icon('Finish Special Stage. Place 100-300 Meters Prior to Stop', board('red', symbol.chequeredFlag), {
    id: '741b31e3-7aae-402b-88fb-14191f8e55a6',
    gpx_tags: '<ass/>',
    smartTag: 'ass',
    postRender: "finishSpecialStage('${ass}')",
    ...control,
    was: [{ id: '7628bda8-deb7-4c2f-8dd0-8fbb20989e52' }],
  }),
  icon(
    'Stop Control: Place 100-300 Meters After Finish Special Stage. Begin Transit',
    board('red', letter('STOP', { w: 116, h: 48, weight: 9 })),
    {
      id: '362f1ef3-4b11-4fce-b128-78f39e8983fe',
      gpx_tags: '<stop>0</stop>',
      smartTag: 'stop',
      postRender: "stop('STOP')",
      ...control,
      was: [{ id: 'af196255-1017-44ec-a475-b007c43845ee' }],
    },
  ),
  icon('Passage Control', board('red', symbol.stamp), {
    id: '0aad5605-9c3c-4f43-9696-cdf35e26c637',
    smartTag: 'pc',
    ...shown,
    was: [{ id: 'cd8635cc-86cc-4150-a29c-d83f934269b9' }],
  }),
  icon('Fuel: Place to Calculate Fuel Range', board('blue', symbol.fuelPump), {
    id: '70a01a17-795e-4f67-aa6e-098fe8d5fc61',
    gpx_tags: '<fuel/>',
    ...shown,
    was: [{ id: 'a75f5516-e5b3-42df-aa19-845150056e24' }],
  }),
  icon('End Of Refuelling', ended(symbol.fuelPump), {
    id: 'f417fd1c-c2ad-4521-8b99-92c2a0f0532d',
    ...shown,
    was: [{ id: '2ea0275e-ccfd-4fc0-84fb-9e8197a2ec76' }],
  }),
  icon('Service Zone', board('blue', symbol.spanner), {
    id: '8014b3a4-96b4-4c8a-adcb-67e4e8eae067',
    gpx_tags: '<service/>',
    smartTag: 'service',
    ...shown,
  }),
  icon('End of Service Zone', ended(symbol.spannerAside), {
    id: 'ac876a6e-e9f5-4e77-b25e-23a8ec0d8c15',
    gpx_tags: '<serviceout/>',
    smartTag: 'service_out',
    ...shown,
  }),
  icon('Medical', draw('box R 8 8 128 128 16', symbol.cross), {
    id: '85f0f7a8-6dc7-4183-adca-c5a04c6c6abd',
    key: 'stage medical',
    ...shown,
    was: [{ id: '3a1d3a93-c8e8-4fe9-95e7-b4f1939fd8dc' }],
  }),
  icon('Begin Of Tire Service', board('blue', symbol.tyre), {
    id: '9d127015-882c-4438-8151-8667e393a77e',
    ...shown,
    was: [{ id: '7f5e0f46-0a07-47ad-b9d7-5d4c6ebf4fc4' }],
  }),
  icon('End Of Tire Service', ended(symbol.tyre), {
    id: '4f0b8a6f-3c41-4313-a597-4a582c614af8',
    ...shown,
    was: [{ id: 'da608e3b-ec46-4042-9d88-d9f33dc91f1d' }],
  }),
  icon('Tyre Warming Zone', board('orange', warmTyre), {
    id: '8470b397-d4eb-4da8-8632-2a082ef43dfc',
    ...shown,
  }),
  icon('End of Tyre Warming Zone', ended(warmTyre), { id: 'fe597f94-0f57-437c-87da-5474f4c01578', ...shown }),
  icon('Radio', board('blue', symbol.radioMast), {
    id: '42cb69d4-a78b-43c7-9367-a332ce79a447',
    postRender: 'coordinatesBox()',
    ...shown,
    was: [{ id: '1e73ade7-44fb-4f87-8f8b-18c9b67010e8' }],
  }),
  icon('HEV Zone', board('green', hev), { id: '4927155d-c3fa-4458-90a0-f89f24fbefc3', ...shown }),
  icon('End of HEV Zone', ended(hev), { id: 'a2167caa-d4c3-4c8d-9c19-59eb316bd4d9', ...shown }),
]

/**
 * Stacks the letters at y 42 over a car at y 92. The closing icon cannot reuse this stack, since
 * its bar needs the two pictures in opposite corners, hence the separate drawing below.
 */
const hevRefuge = draw(letter('HEV', { y: 42, w: 84, h: 36, weight: 8 }), small(symbol.car, 0.7, 92))
/** On either side of the bar that ends the zone. */
const noHevRefuge = draw(
  letter('HEV', { x: 50, y: 38, w: 58, h: 32, weight: 7 }),
  place(symbol.car, { x: 94, y: 104, size: 0.54 }),
)
/**
 * Already framed, unlike the bare pictures around it, so the Media Zone record passes it to icon
 * directly. Wrapping it in board there would draw a second frame.
 */
const media = board('yellow', symbol.camera)
/**
 * The letter sits at x 48 and the padlock at x 96, each 24 from the middle line at 72, which keeps
 * the pair balanced inside the blue board added later.
 */
const parcFerme = draw(
  letter('P', { x: 48, w: 50, h: 74, weight: 14 }),
  place(symbol.padlock, { x: 96, y: 78, size: 0.6 }),
)
/** A gear wheel: the scrutineers look at the car. */
const technical = draw(
  '<circle cx="72" cy="72" r="38" stroke-width="16" stroke-dasharray="15 14.850" stroke-linecap="butt"/>',
  '<circle cx="72" cy="72" r="24" stroke-width="18"/>',
)
/**
 * The rectangle runs from x 5 to 139 and from y 34 to 110, so it is centred on 72 both ways. The
 * colour becomes part of a style word, as in white-box, so it has to be one that draw knows.
 */
const plate = (/** @type {string} */ colour) => draw(`${colour}-box R 5 34 134 76 6`)
/**
 * Same extent as the plain plate, with the tip at x 5, y 72. Just the left-pointing outline is
 * stored; mirror turns it into the right-hand one, with its tip at x 139.
 */
const pointed = (/** @type {string} */ colour) => draw(`${colour}-box M34 34H139V110H34L5 72Z`)

/** A street sign: its plate leaves room for the name that is written over it. */
const streetSign = (side, colour, id, legacyId, more = {}) =>
  icon(
    `Street Sign${side && ` ${side}`}`,
    side === 'Left' ? pointed(colour) : side === 'Right' ? mirror(pointed(colour)) : plate(colour),
    { id, legacyId, key: `street sign ${legacyId}`, ...more, was: [{}] },
  )

/**
 * The speed limits are built from pairs and spread, so they land as separate icons in this order:
 * the pair starting with 30 gives the title Speed Limit 30, a speed tag holding 30 and the sign at
 * 0.82 size on a yellow board. Another limit needs just one more pair. Number and String leave the
 * values as they are and settle the mixed element type for a type checker.
 */
export const stageZones = [
  icon('HEV Refuge', board('green', hevRefuge), { id: 'ecb861b2-4edc-4713-b933-d4de52f4fd75', ...shown }),
  icon('End of HEV Refuge', ended(noHevRefuge), { id: 'e2dceeec-64b9-4f9c-9f6b-309ce222fe78', ...shown }),
  icon('Media Zone', media, { key: 'stage media zone', gpx_tags: '<media/>', retired: true, ...shown }),
  icon('End Of Zone', draw('sand-box R 8 8 128 128 16', 'line M30 114L114 30M22 86L86 22M58 122L122 58'), {
    id: 'b4ed5e6f-0aea-48ce-a58e-163eec77c6e4',
    ...shown,
    was: [{ id: '8d4d8dcc-c08c-4fc0-ad2d-8118e1159eaf' }],
  }),
  icon('Slow Zone', board('yellow', letter('SLOW', { w: 116, h: 48, weight: 8.5 })), {
    id: 'cfb57281-54f9-46dd-8104-8aa9ffe608fd',
    ...shown,
  }),
  ...[
    [30, '09a80303-779f-49c6-a2a9-d970149aba16'],
    [50, '12102d42-2c25-466c-b0c7-b24e414ebd8e'],
    [70, 'a02c7dd7-018e-40f3-acce-e8e2a10eb6d5'],
  ].map(([speed, id]) =>
    icon(`Speed Limit ${speed}`, board('yellow', place(speedLimit(Number(speed)), { size: 0.82 })), {
      id: String(id),
      gpx_tags: `<speed>${speed}</speed>`,
      ...shown,
    }),
  ),
  icon(
    'Virtual Chicane',
    board(
      'yellow',
      '<path stroke-width="11" d="M50 120V90L94 64V44"/><path fill="#000" d="M94 24L110 48H78Z"/><path stroke="#e2231a" stroke-width="13" stroke-linecap="butt" d="M20 48H66M78 92H124"/>',
    ),
    { id: '74632299-70b4-4dd9-9300-ef60fdc254bc', ...shown },
  ),
  icon(
    'Regroup',
    board(
      'blue',
      draw(
        'line M24 72H50M120 72H94M72 24V50M72 120V94',
        'solid M44 56L62 72L44 88ZM100 56L82 72L100 88ZM56 44L72 62L88 44ZM56 100L72 82L88 100Z',
      ),
    ),
    { gpx_tags: '<regroup/>', ...shown },
  ),
  icon('Parc Ferme', board('blue', parcFerme), { gpx_tags: '<parcferme/>', ...shown }),
]

/**
 * The fire icon recolours the flame by replacing the first "solid" in its drawing text; if that
 * word were gone, the flame would silently keep its own style. The wheel in both technical icons
 * has eight teeth: radius 38 gives a circumference of about 238.8, and a dash of 15 plus a gap of
 * 14.85 fits into it eight times. A new radius needs new dash lengths.
 */
export const stagePlaces = [
  icon('Helicopter', draw('box R 8 8 128 128 16', place(symbol.helicopter, { size: 0.84 })), {
    key: 'stage helicopter',
    ...shown,
  }),
  icon('Police', draw('box R 8 8 128 128 16', place(symbol.officer, { size: 0.88 })), {
    key: 'stage police',
    ...shown,
  }),
  icon('Fire', draw('box R 8 8 128 128 16', symbol.flame.replace('solid', 'red')), {
    key: 'stage fire',
    ...shown,
  }),
  icon('Technical Zone', board('blue', technical), { gpx_tags: '<techzone/>', smartTag: 'tz_in', ...shown }),
  icon('End of Technical Zone', ended(technical), {
    gpx_tags: '<techzoneout/>',
    smartTag: 'tz_out',
    ...shown,
  }),
  icon(
    'Remote Service Zone',
    board(
      'blue',
      draw(
        place(symbol.spanner, { x: 50, y: 58, size: 0.72 }),
        letter('R', { x: 102, y: 94, w: 40, h: 46, weight: 10 }),
      ),
    ),
    {
      smartTag: 'remote_service',
      ...shown,
    },
  ),
  icon('Petrol Station', draw('box R 8 8 128 128 16', symbol.fuelPump), {
    smartTag: 'petrol_station',
    ...shown,
  }),
]

/**
 * White and yellow signs share their titles, so the key built from the legacy number, such as
 * "street sign 184", tells them apart. A side other than Left or Right gets the plain plate. The
 * first white sign alone receives `shown`; the others take the empty default.
 */
export const streetSigns = [
  icon('Restricted Area', draw('red O 72 72 66', 'gap R 28 60 88 24 3'), {
    key: 'stage restricted area',
    ...shown,
  }),
  streetSign('Left', 'white', undefined, 184, shown),
  streetSign('Right', 'white', undefined, 185),
  streetSign('', 'white', undefined, 183),
  streetSign('Left', 'yellow', undefined, 181),
  streetSign('Right', 'yellow', undefined, 182),
  streetSign('', 'yellow', undefined, 180),
]

/**
 * The position in the list sets the level: the first id has index 0 and becomes Danger Level 1,
 * with one exclamation mark and a danger tag holding 1. Reordering the ids would attach them to
 * other levels.
 */
export const stageDangers = [
  'badfc358-3bbf-4049-bc41-cb6d394a5ba0',
  '83fadb3b-aa32-433c-b435-89bcddbf2efb',
  '212d3ec8-5d58-427f-bd0a-7ee504f9409a',
].map((id, i) =>
  icon(`Danger Level ${i + 1}`, symbol.exclamations(i + 1), { id, gpx_tags: `<danger>${i + 1}</danger>` }),
)

/**
 * A single icon, not a list like the other exports. Its four bars share the base line y 122 (96 +
 * 26, 74 + 48, 48 + 74, 20 + 102) and step 32 to the right. The convert_to text is in plain
 * quotes, so its placeholder is kept as written.
 */
export const signalStrength = icon(
  'Insert Signal Strength',
  'solid M16 96h22v26h-22zM48 74h22v48h-22zM80 48h22v74h-22zM112 20h22v102h-22z',
  { convert_to: '${signalStrength}' },
)
