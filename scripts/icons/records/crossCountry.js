/** Controls, waypoints and zones of cross-country rallies. */
import { draw, mirror, place } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'
import { board, code, ended, prohibition, waypoint, withSpeed } from '../signs.js'
import * as shared from './shared.js'

const shown = { show_on_map: true }
const radii = "open='${open}' clear='${clear}'"

/** A control that becomes the waypoint's own icon. */
const control = (name, drawing, type, { open = 1000, clear = 90, time, options, ...more } = {}) =>
  icon(name, drawing, {
    type,
    position: 'wpm',
    gpx_tags: `<${type} ${radii}/>`,
    options: { ...(open && { open }), clear, ...(time && { time }), ...options },
    ...shown,
    ...more,
  })

/** The yellow box that headings are printed in. */
const cap = (/** @type {string} */ below) =>
  draw(
    '<path fill="#fdef48" stroke-width="6" d="M10 26H134V118H10Z"/>',
    letter('CAP', { y: below ? 56 : 72, w: 96, h: 42, weight: 9 }),
    below && letter(below, { y: 98, h: 26, weight: 7 }),
  )

const heading = { gpx_tags: '<cap>${cap}</cap>', show_on_map: false }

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
      '<path stroke-width="22" stroke-linecap="butt" d="M72 134V50"/>',
      'solid M72 6L104 52H40Z',
      'line M72 96L26 70M72 96L118 70',
    ),
  ),
  icon(
    'Straight on main track',
    draw('line M60 134V52M84 134V52', 'solid M72 6L104 50H40Z', 'line M60 96L22 72M84 96L122 72'),
  ),
  icon(
    'Insert Signal Strength',
    'solid M16 96h22v26h-22zM48 74h22v48h-22zM80 48h22v74h-22zM112 20h22v102h-22z',
    { convert_to: '${signalStrength}' },
  ),
]

const exclamations = (/** @type {number} */ level) =>
  letter('!'.repeat(level), { h: 94, w: 104, weight: 20, color: '#e2231a' })
const inBox = (/** @type {number} */ level) =>
  draw(
    '<path fill="#fff" stroke="#e2231a" stroke-width="10" d="M8 20H136V124H8Z"/>',
    letter('!'.repeat(level), { h: 78, w: 92, weight: 17, color: '#e2231a' }),
  )

export const dangers = [
  [
    1,
    'bffeadbd-116b-49a7-921e-20dff8deec4b',
    '4b905705-6d8f-4e19-9285-ae4ffe22d37e',
    '2992697a-90ab-4a84-a721-512309d757ff',
    'b0d688b7-e8c7-4fad-9ebf-867cfcceb5d0',
  ],
  [
    2,
    'a6c80c12-49b1-4e68-a21f-a6d48ef0a0ed',
    'd4dc5fdc-7e97-4215-99f0-43d133918c3e',
    '576884ff-4ca3-4ffd-be7c-580a62db85ad',
    'b67c7a0d-4fff-4c59-9728-c2f1c3957ade',
  ],
  [
    3,
    'fab72ac2-f809-4ddc-9a7a-c9a24768bb4e',
    '80bc812a-2cbf-4127-92ab-220c77d21963',
    '10bbbf0f-4703-4c7d-a53a-68ee9c5216cc',
    '6c71471b-c35d-471f-b84d-66baa10fa616',
  ],
].flatMap(([level, id, oldId, globalId, oldGlobalId]) => {
  const fields = { gpx_tags: `<danger>${level}</danger>` }
  return [
    icon(`Danger Level ${level}`, exclamations(Number(level)), { id, ...fields, was: [{ id: oldId }] }),
    icon(`Global Danger Level ${level} In The Note`, inBox(Number(level)), {
      id: globalId,
      ...fields,
      was: [{ id: oldGlobalId }],
    }),
  ]
})

export const controls = [
  control('Start Selective Section', board('red', symbol.flag), 'dss', {
    id: '0a1d95e6-3bef-45ff-b605-4f2bcf7735d9',
    clear: 200,
    map_color: '#ec2227',
    was: [{ id: 'e36cbf3e-be7f-4cde-b58b-676127a393b6', name: 'Start Special Stage', map_color: '#C0463A' }],
  }),
  control('Arrival Selective Section', board('red', symbol.chequeredFlag), 'ass', {
    id: 'e252bf77-328c-4148-a71d-1c2f19a7e8a8',
    open: 800,
    map_color: '#C0463A',
    was: [{ id: 'ec316c9b-0dcf-4823-ace0-1ed5c570f16f', name: 'Finish Special Stage' }],
  }),
  control('Check Point', board('pink', letter('CP', { w: 96, h: 62, weight: 13 })), 'cp', {
    id: 'f7b3f980-2a69-4ab6-a87f-318b2514ea6a',
    gpx_tags: `<checkpoint ${radii}/>`,
    map_color: '#f580eb',
    was: [
      {
        id: 'c523e545-3de9-4131-98a3-c96b577e1120',
        name: 'Passage Control',
        gpx_tags: '<checkpoint/>',
        map_color: '#C446D1',
      },
    ],
  }),
  icon('Time Control', board('red', symbol.clock), {
    id: '6acd1428-ce6c-4a89-adfe-148da58f685a',
    gpx_tags: '<timecontrol>${time}</timecontrol>',
    smartTag: 'tc',
    ...shown,
    was: [{ id: '5240b705-e16f-44b5-b915-8c897c964f2a' }],
  }),
  icon(
    'Stop',
    draw(
      'red M46 8H98L136 46V98L98 136H46L8 98V46Z',
      letter('STOP', { w: 106, h: 46, weight: 10, color: '#fff' }),
    ),
    {
      id: '0f906096-c042-414a-89df-3be57460304c',
      gpx_tags: '<stop>${time}</stop>',
      options: { time: 5 },
      ...shown,
      was: [{ id: '4be33b71-5aa3-4a5b-a1c9-e075fbe3b5e5', name: 'Stop Control' }],
    },
  ),
  icon(
    'Waiting For Restart',
    board(
      'yellow',
      draw(
        'solid M40 26H104V36L78 72L104 108V118H40V108L66 72L40 36Z',
        'gap M54 40H90L72 62ZM72 84L90 106H54Z',
        'solid M62 48H82L72 60ZM72 94L84 106H60Z',
      ),
    ),
    {
      id: '2d96919f-b735-4d27-a2ae-03e0ee1e666e',
      gpx_tags: '<waiting_for_restart/>',
      ...shown,
      was: [{ id: '9e518cb9-871f-41cc-bea9-8ebe2d673aa2' }],
    },
  ),
  icon('Stop For Restart', board('yellow', 'solid M36 32H56V112H36ZM68 32L118 72L68 112Z'), {
    id: '9057991e-bdd7-44db-9a5c-e002aa613140',
    gpx_tags: '<stop_for_restart/>',
    smartTag: 'stop_for_restart',
    ...shown,
    was: [{ id: '7f8bcb0c-eafc-48b7-a6e3-9fd6da1e066b' }],
  }),
  icon('End Zone', draw('sand-box R 8 8 128 128 16', 'line M30 114L114 30M22 86L86 22M58 122L122 58'), {
    id: '21195996-1f59-48f3-b977-911b6f63742b',
    ...shown,
    was: [{ id: '1e02044b-9e19-45df-90d1-897c34744d65', name: 'End Control Zone' }],
  }),
]

const transfer = `<dt ${radii}>\${time}</dt>`
const neutralization = `<neutralization ${radii}>\${time}</neutralization>`
const opensSpeedZone = `,<dz ${radii}/>`
const closesSpeedZone = `,<fz ${radii}/>`
const tenMinutes = { time: 600 }

export const zones = [
  control('Start Speed Limit', code('DZ', 'orange'), 'dz', {
    id: 'abcf7797-9827-44b1-b061-2e3230c33b5d',
    map_color: '#f99520',
    was: [{ id: '1a9f0ed6-26a9-4c23-8ab1-1342fd58b144', name: 'Start of Zone', map_color: '#E08F57' }],
  }),
  control('Finish Speed Limit', code('FZ', 'green'), 'fz', {
    id: '854d3cb4-cee2-4648-aa48-a48ab985a09c',
    map_color: '#3db54a',
    was: [{ id: 'b1601b5b-68cc-442b-9e1f-07069fc919a7', name: 'End of Zone', map_color: '#A9CC71' }],
  }),
  control('Start Neutralisation', code('DN', 'yellow'), 'sn', {
    id: '65f3d599-ea98-4cfd-93de-7487de5f61c8',
    gpx_tags: neutralization,
    ...tenMinutes,
    was: [
      { id: '94967e54-8868-475a-b3d2-a4f8451f9d02', gpx_tags: '<neutralization>${time}</neutralization>' },
      {
        id: 'cf7e1fff-352f-44f9-acbe-26ad972698d5',
        name: 'Start Of Neutralisation',
        gpx_tags: '<neutralization>${time}</neutralization>',
      },
    ],
  }),
  control('Start Neutralisation With Speed Limit', withSpeed(code('DN', 'yellow')), 'dn', {
    id: 'e48d729b-a79b-4311-ae60-36c4c8454402',
    gpx_tags: neutralization + opensSpeedZone,
    ...tenMinutes,
  }),
  control('Finish Neutralisation', code('FN', 'grey'), 'fn', {
    id: '0e832ea0-e186-495c-98f9-8e75d73fd242',
    gpx_tags: `<fn ${radii}/>${closesSpeedZone}`,
    map_color: '#D0CECF',
    was: [
      { id: '15c9e7dd-a724-48d4-a7b5-2c3f96fc53bb', name: 'Finish Of Neutralisation', gpx_tags: '<fn/>' },
    ],
  }),
  control('Start Transfer', code('DT', 'cyan'), 'dt', {
    id: '5e689743-964e-4823-afdb-c0444c1f8a40',
    gpx_tags: transfer,
    ...tenMinutes,
    was: [{ id: 'b57bfb87-53f8-4cf8-961d-c2211f27d179' }],
  }),
  control('Start Transfer With Speed Limit', withSpeed(code('DT', 'cyan')), 'dt', {
    id: '98fede84-efa1-4368-871f-e32c6ce6bda7',
    gpx_tags: transfer + opensSpeedZone,
    ...tenMinutes,
    was: [{ id: 'e2f45259-570a-4d45-8072-1b3fa14620fc' }],
  }),
  control('Finish Transfer', code('FT', 'grey'), 'ft', {
    id: '3d5b6aef-f01c-456e-9797-a5c9d69f9ee0',
    gpx_tags: `<ft ${radii}/>${closesSpeedZone}`,
  }),
]

export const waypoints = [
  control('Safety WP', waypoint('S', '#f2716d'), 'wps', {
    id: '95e8e77e-6422-4401-a1bc-7f48712df130',
    clear: 30,
    map_color: '#ec2227',
    bgcolor: '#fdcecf',
    was: [{ id: '95ae0499-e350-4d21-8ecf-13a3c164cdb9', name: 'Waypoint Safety', map_color: '#EB3524' }],
  }),
  control('Control WP', waypoint('C', '#fcee23'), 'wpc', {
    id: '76d4219b-966b-4920-a773-fa2981c48437',
    open: 0,
    clear: 300,
    map_color: '#fcee23',
    bgcolor: '#fdffbe',
    was: [{ id: '1a18fa9f-fc97-4691-b435-bce60d6bf73e', name: 'Waypoint Hidden', map_color: '#FFF652' }],
  }),
  control('Visible WP', waypoint('V', '#5bffff'), 'wpv', {
    id: 'd08fc9f2-8d64-4708-877d-a66437746f8b',
    map_color: '#5bffff',
    bgcolor: '#c2fefe',
    was: [
      {
        id: 'cf24b082-5dd5-4ce7-8551-ab198c873f6c',
        name: 'Waypoint Visible',
        position: undefined,
        map_color: '#4DADE9',
      },
    ],
  }),
  control('Eclipse WP', waypoint('E', '#5bffff'), 'wpe', {
    id: '5f8c8069-9c50-4ae1-913f-11d2adb8a12b',
    map_color: '#5bffff',
    bgcolor: 'transparent',
    was: [
      {
        id: '927830fa-8311-4415-866e-a0470df24304',
        name: 'Waypoint Eclipse',
        map_color: '#4DADE9',
        options: { open: 3000, clear: 90 },
      },
    ],
  }),
  control('Masked WP', waypoint('M', '#5bffff'), 'wpm', {
    id: '69c431e6-c020-442f-94d2-42aaa9f9d55f',
    open: 800,
    map_color: '#5bffff',
    bgcolor: '#c2fefe',
    was: [{ id: 'dfe2a74b-3f89-4bf4-96b8-efda41350a1e', name: 'Waypoint Masked', map_color: '#4DADE9' }],
  }),
  control('Navigation WP', waypoint('N', '#ff7bfc'), 'wpn', {
    id: '13ca5a7c-624d-4d0a-9792-0138420c7e2e',
    map_color: '#ff20fb',
    bgcolor: '#ff20fb',
    was: [{ id: 'dc5a3cf6-766d-4a94-9d49-cfe61eec873a', name: 'Waypoint Navigation', position: undefined }],
  }),
  control('Precise WP', waypoint('P', '#dfe1e3'), 'wpp', {
    id: 'c913f0e8-a3a1-4ca3-abae-4ca2d9f6facf',
    no_print: true,
    options: { show: false },
  }),
]

const assistance = { gpx_tags: '<assistance/>', smartTag: 'service' }
const marking = draw(place(symbol.tyre, { x: 62, y: 62, size: 0.78 }), 'bold M84 112L98 124L122 88')
const noPassage = prohibition('', false).replace('#fff', '#fff') + draw('red R 30 60 84 24 3')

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
  icon('End of Assistance Service', ended(symbol.spanner), {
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
  icon('Radio Point', board('blue', symbol.flash), {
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
  icon('No Passage Zone - End', ended(place(noPassage, { size: 0.7 })), {
    id: '7c065d29-4b3c-4125-903b-15d7075c8371',
    ...shown,
  }),
  icon('No Passage Zone', noPassage, { id: '1ce00307-fd2f-49d5-9fb9-8ca3a4b447fb', ...shown }),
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
        place(symbol.fuelPump, { x: 56, size: 0.9 }),
        letter('D', { x: 108, y: 88, w: 30, h: 40, weight: 9, color: '#fff' }),
      ),
    ),
    shown,
  ),
  icon(
    'Drinking Water',
    board(
      'blue',
      draw(
        'gap M34 46H82A20 20 0 0 1 102 66V74H82V70A6 6 0 0 0 76 64H34ZM50 30H70V46H50Z',
        'gap M92 84C100 96 106 102 106 110A14 14 0 0 1 78 110C78 102 84 96 92 84Z',
      ),
    ),
    shown,
  ),
  icon('Sweep Truck', draw(place(symbol.lorry, { y: 60, size: 0.9 }), 'line M12 118H100M24 128H112'), shown),
]

export const places = [
  icon(
    'Animal',
    draw(
      'solid M16 50L36 44L44 58H104L122 66V86L114 84V120H102V92H58V120H46V86L36 68L18 66Z',
      'line M34 44L26 32',
    ),
    { show_on_map: false, key: 'animal on the way' },
  ),
  icon(
    'Village',
    draw(
      'box M10 120V76L36 52L62 76V120Z',
      'box M82 120V76L108 52L134 76V120Z',
      'box M44 120V58L72 26L100 58V120Z',
      'solid M62 88H82V120H62Z',
    ),
    { show_on_map: false },
  ),
  icon('Bivouac', board('green', place(symbol.tent, { size: 0.84 })), shown),
  shared.recalibrateTrip,
  icon(
    'Start Prologue',
    board(
      'yellow',
      draw(
        place(symbol.flag, { x: 56, size: 0.84 }),
        letter('P', { x: 106, y: 98, w: 34, h: 44, weight: 10 }),
      ),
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
      draw(
        place(symbol.chequeredFlag, { x: 56, size: 0.8 }),
        letter('P', { x: 106, y: 104, w: 34, h: 40, weight: 10 }),
      ),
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

const cutDanger = draw(
  'line M104 130V96A58 58 0 0 0 46 38H14',
  'dash M104 130L14 38',
  'red M30 82H52V126H30Z',
)
const leave = (/** @type {string} */ paint) =>
  draw(`${paint} M40 134V24`, `${paint} M40 92C40 60 72 58 104 58`, `${paint} M88 38L110 58L88 78`)
const faint = (/** @type {string} */ colour) =>
  `<path stroke="${colour}" stroke-width="11" stroke-dasharray="4 20" d="M40 134C40 84 104 84 104 10"/>`
const narrow = (/** @type {string} */ paint) =>
  draw(`${paint} M26 128V102L54 84V60L26 42V16M118 128V102L90 84V60L118 42V16`)

export const tulipMarks = [
  icon('Cut Danger (Left)', cutDanger),
  icon('Cut Danger (Right)', mirror(cutDanger)),
  icon('Quit / Leave (Red In Tulip)', leave('red-bold'), { key: 'leave red' }),
  icon('Less Visible (Red in Tulip)', faint('#e2231a'), { id: '5978fd85-b87f-43bf-be40-4887ed5b305f' }),
  icon('Narrow (Red In Tulip)', narrow('red-bold'), { key: 'narrow red' }),
  icon('Do Not Take', 'red-bold M26 26L118 118M118 26L26 118'),
  icon(
    'Oncoming Traffic',
    draw(place(symbol.arrowUp, { x: 102, size: 0.9 }), place(symbol.arrowDown, { x: 42, size: 0.9 })),
  ),
  icon('Dust', 'solid M20 96A20 20 0 0 1 34 62A30 30 0 0 1 90 48A24 24 0 0 1 122 84A14 14 0 0 1 112 100H30Z'),
  icon('Silent Zone', draw('solid M20 54H42L72 28V116L42 90H20Z', 'red-bold M92 54L124 90M124 54L92 90')),
  icon('Media Point', board('yellow', symbol.camera), { gpx_tags: '<media/>', ...shown }),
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
    draw('box R 26 12 92 120 4', 'fine M44 38H100M44 58H100M44 78H100M44 98H80', 'red-bold M14 122L130 22'),
  ),
]

export const categories = [
  icon('Motorbikes Only', symbol.motorbike),
  icon('Cars Only', symbol.car),
  icon('Side-By-Sides Only', symbol.buggy),
  icon('Trucks Only', symbol.lorry),
]
