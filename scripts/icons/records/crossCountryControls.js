/** Controls, zones and waypoints of cross-country rallies. */
import { draw } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'
import { board, code, twoCodes, waypoint } from '../signs.js'

/**
 * control spreads this before the details of a single record, so a record may still override it.
 */
const shown = { show_on_map: true }
/**
 * Double quotes keep ${open} and ${clear} as text for the record. When a template below takes in
 * radii, only radii itself is filled in; what it contains is not evaluated again. Between
 * backticks both names would be looked up here, where the module defines neither.
 */
const radii = "open='${open}' clear='${clear}'"

/**
 * A control that becomes the waypoint's own icon.
 * @param {string} name
 * @param {string} drawing
 * @param {string} type
 * @param {{ open?: number, clear?: number, time?: number, options?: object } & import('../icon.js').IconDetails} [details]
 */
const control = (name, drawing, type, { open = 1000, clear = 90, time, options, ...more } = {}) =>
  icon(name, drawing, {
    type,
    position: 'wpm',
    gpx_tags: `<${type} ${radii}/>`,
    options: { ...(open && { open }), clear, ...(time && { time }), ...options },
    ...shown,
    ...more,
  })

/**
 * Records made by control get their tag from the type unless they bring one: Check Point has type
 * cp but writes a checkpoint element. Radii that are not given fall back to 1000 and 90, so Start
 * Selective Section ends up with open 1000 and clear 200, and the arrival with 800 and 90. Time
 * Control, Stop and those after them call icon directly, because they have no radii; they must
 * therefore spread shown themselves, and Stop writes its own options.
 */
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
    smartTag: 'pc',
    map_color: '#f580eb',
    was: [
      {
        id: 'c523e545-3de9-4131-98a3-c96b577e1120',
        name: 'Passage Control',
        gpx_tags: '<checkpoint/>',
        smartTag: undefined,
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
      letter('STOP', { w: 114, h: 46, weight: 9, color: '#fff' }),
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
        'box M46 32H98C98 58 80 62 80 72C80 82 98 86 98 112H46C46 86 64 82 64 72C64 62 46 58 46 32Z',
        'bold M42 30H102M42 114H102',
        'solid M58 52H86L72 68ZM54 108C56 94 72 92 72 84C72 92 88 94 90 108Z',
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

/**
 * Two kinds of placeholder meet here: radii is filled in now, while the backslash keeps ${time} as
 * text. Without it, loading the module would fail, as no time is defined here.
 */
const transfer = `<dt ${radii}>\${time}</dt>`
/**
 * Needed because the types are sn and dn: without this tag, control would name the element after
 * the type and leave out the time.
 */
const neutralization = `<neutralization ${radii}>\${time}</neutralization>`
/**
 * The comma belongs to the string, as it is added straight after another tag: transfer +
 * opensSpeedZone gives the dt element, a comma and the dz element.
 */
const opensSpeedZone = `,<dz ${radii}/>`
/**
 * Both finishes add this. Neutralisation and transfer each have two starts, with and without a
 * speed limit, but one finish, which serves either.
 */
const closesSpeedZone = `,<fz ${radii}/>`
/**
 * Meant to be spread into the details of control, which takes time out and puts it in the options:
 * Start Transfer gets open 1000, clear 90 and time 600. Spread into a plain icon call, it would
 * stay outside the options.
 */
const tenMinutes = { time: 600 }

/**
 * The type does not single out a record: both transfer starts are dt, and their ids, names and
 * tags tell them apart. twoCodes takes pairs of a code and its colour, in the same order as the
 * tags: DT, then DZ. The names with a speed limit are keys of MEANINGS in the lexicon, which
 * prints them shorter.
 */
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
  control('Start Neutralisation With Speed Limit', twoCodes(['DN', 'yellow'], ['DZ', 'orange']), 'dn', {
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
  control('Start Transfer With Speed Limit', twoCodes(['DT', 'cyan'], ['DZ', 'orange']), 'dt', {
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

/**
 * Control WP gives open as 0 on purpose: the default of 1000 applies only when open is undefined,
 * and control leaves a 0 out, so its options hold just clear 300. Dropping the line would bring
 * back 1000. Options given by a record are added last, next to the radii and not in their place:
 * Precise WP gets open 1000, clear 20 and show false. Former versions in was may name options too,
 * and there Eclipse WP writes out both radii.
 */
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
    clear: 20,
    no_print: true,
    options: { show: false },
  }),
]
