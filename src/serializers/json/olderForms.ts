/*
 * Builds the forms for routes of versions 1 to 3. They mend values in place and keep the old
 * layout, so a route still has its old shape when they are done. Members that no form here names
 * go through plain and are kept as far as it can take them.
 */
import { elementFields, icon, road, sign } from './elementForms'
import { type Form, keyword, list, number, record, scalar, text } from './forms'

const roadFields = Object.fromEntries(
  ['startX', 'startY', 'x1', 'y1', 'x2', 'y2', 'x3', 'y3', 'typeId', 'typeEnd', 'z'].map((name) => [
    name,
    number,
  ]),
)
const oldRoad = record(roadFields)

const header = {
  routeRevised: text,
  section: text,
  day: text,
  sSName: text,
  time: text,
  tcStartNumber: text,
  tcEndNumber: text,
  tcStart: text,
  tcEnd: text,
}

const place = record({ addressoption: number, addresslong: text, addresscustom: text })

/**
 * Each member may be missing except the x and y of a free line's point: a point that lacks one is
 * dropped, and the line keeps the others.
 */
const waypoint1 = record({
  lat: number,
  lon: number,
  ele: number,
  show: scalar,
  cellPhoneStage: number,
  td: oldRoad,
  roads: list(oldRoad),
  icons: list(record({ index: number, scale: number, x: number, y: number, angle: number })),
  freeLines: list(
    record({ points: list(record({ x: number, y: number }, 'x', 'y')), lineType: text, lineColor: text }),
  ),
  trayIcons: list(record({ index: number })),
  streetSignIcons: list(record({ index: number, contentText: text, typeSt: scalar })),
  waypointIcon: number,
  description: text,
  backgroundimage: record({ url: text }),
  gravelLine: record({ top: scalar, bottom: scalar }),
})

const data = record({
  settings: record({
    showStickMarkOnTulips: scalar,
    showcoordinates: scalar,
    showheadings: scalar,
    showAlternateDistance: scalar,
  }),
  fadeHundredthDigit: scalar,
  summary: record({ startlocation: place, endlocation: place }),
  descriptionCc: text,
  tcstartnumber: text,
  tcendnumber: text,
  tcend: text,
  section: text,
  day: text,
  timeallowed: text,
  ssheaderinfo: list(record({ ...header, start: number })),
  waypoints: list(waypoint1),
})

/** Version 1 kept its data as a text in some files. */
const dataOrText: Form = (value, reading) =>
  data(typeof value === 'string' ? (JSON.parse(value) as unknown) : value, reading)

/**
 * A data text that isn't JSON throws and ends the whole reading, instead of being counted as
 * skipped.
 */
export const route1Form = record({
  name: text,
  description: text,
  current_style: keyword,
  units: text,
  data: dataOrText,
})

/**
 * Asks for no type and fills nothing in, unlike the form for elements in drawings of the current
 * version.
 */
const elements = list(elementFields)
const drawing = { icons: elements, lines: elements, texts: elements }

/** Versions 2 and 3 differ in their roads only; the members of both have names of their own. */
const anyRoad = record({ ...roadFields, ...road })

/**
 * Requires nothing: a list or drawing that is missing stays missing, so whoever takes the result
 * must expect gaps.
 */
export const route2Or3Form = record({
  waypoints: list(
    record({
      waypointIcon: icon,
      tulip: record({
        ...drawing,
        track: record({ ...roadFields, roadIn: record(road), roadOut: record(road) }),
        roads: list(anyRoad),
      }),
      notes: record({ ...drawing, sign, backgroundImageUrl: text }),
    }),
  ),
  settings: record({}),
})
