import type { Fields } from '@/utils/data/unknownFields'
import { elementFields, icon, road, sign } from './elementForms'
import { type Form, keyword, list, number, record, scalar, text } from './forms'

/** A record whose empty members count as absent ones. */
function sparse(members: Record<string, Form>): Form {
  const form = record(members)
  return (value, reading) => {
    const fields = form(value, reading) as Fields | undefined
    for (const name in fields) if (fields[name] === null) fields[name] = undefined
    return fields
  }
}

const roadFields = Object.fromEntries(
  ['startX', 'startY', 'x1', 'y1', 'x2', 'y2', 'x3', 'y3', 'typeId', 'typeEnd', 'z'].map((name) => [
    name,
    number,
  ]),
)
const oldRoad = sparse(roadFields)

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

const place = sparse({ addressoption: number, addresslong: text, addresscustom: text })

const waypoint1 = sparse({
  lat: number,
  lon: number,
  ele: number,
  show: scalar,
  cellPhoneStage: number,
  td: oldRoad,
  roads: list(oldRoad),
  icons: list(sparse({ index: number, scale: number, x: number, y: number, angle: number })),
  freeLines: list(
    sparse({ points: list(record({ x: number, y: number }, 'x', 'y')), lineType: text, lineColor: text }),
  ),
  trayIcons: list(sparse({ index: number })),
  streetSignIcons: list(sparse({ index: number, contentText: text, typeSt: scalar })),
  waypointIcon: number,
  description: text,
  backgroundimage: sparse({ url: text }),
  gravelLine: sparse({ top: scalar, bottom: scalar }),
})

const data = sparse({
  settings: sparse({
    showStickMarkOnTulips: scalar,
    showcoordinates: scalar,
    showheadings: scalar,
    showAlternateDistance: scalar,
  }),
  fadeHundredthDigit: scalar,
  summary: sparse({ startlocation: place, endlocation: place }),
  descriptionCc: text,
  tcstartnumber: text,
  tcendnumber: text,
  tcend: text,
  section: text,
  day: text,
  timeallowed: text,
  ssheaderinfo: list(sparse({ ...header, start: number })),
  waypoints: list(waypoint1),
})

/** Version 1 kept its data as a text in some files. */
const dataOrText: Form = (value, reading) =>
  data(typeof value === 'string' ? (JSON.parse(value) as unknown) : value, reading)

export const route1Form = sparse({
  name: text,
  description: text,
  current_style: keyword,
  units: text,
  data: dataOrText,
})

const elements = list(elementFields)
const drawing = { icons: elements, lines: elements, texts: elements }

/** Versions 2 and 3 differ in their roads only; the members of both have names of their own. */
const anyRoad = sparse({ ...roadFields, ...road })

export const route2Or3Form = sparse({
  waypoints: list(
    sparse({
      waypointIcon: icon,
      tulip: sparse({
        ...drawing,
        track: sparse({ ...roadFields, roadIn: sparse(road), roadOut: sparse(road) }),
        roads: list(anyRoad),
      }),
      notes: sparse({ ...drawing, sign, backgroundImageUrl: text }),
    }),
  ),
  settings: sparse({}),
})
