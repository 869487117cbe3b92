/*
 * Feeds the reader roadbooks with random wrong values in them and checks that each one either
 * opens or is refused with a message that names the trouble. The texts are freshly serialized
 * routes and stored files of versions 1 to 4; every round damages a newly parsed copy, so wounds
 * don't add up. What opens must then get through saving, recalculation, the safety plan and the
 * exports without throwing.
 */
import { readFileSync } from 'node:fs'
import { beforeEach, expect, it, vi } from 'vitest'
import { FORMATS } from '@/model/formats'
import { catalogue } from '@/model/icons/catalogue'
import { recalculateDistances } from '@/utils/route/recalculation/recalculate'
import { safetyPlanChecklist } from '@/utils/safetyPlan/checklist'
import { assetSummaryFor } from '@/utils/safetyPlan/document/assets'
import { legendFor } from '@/utils/safetyPlan/document/legend'
import { allSafetyItems } from '@/model/safety/items'
import { makeRoute, randomNumbers } from '../../../test/fixtures/makeRoute'
import { makeSafetyRoute } from '../../../test/fixtures/safetyRoute'
import { fiaExportFromRoadbook } from '@/fiaDataset/exportRoadbook'
import { serialize as serializeKmz } from '@/serializers/kmz/serialize'
import { serialize as serializeGpx } from '@/serializers/openrally/serialize'
import { deserialize } from './deserialize'
import { serialize } from './serialize'

const ROUNDS = Number(process.env.FUZZ_ROUNDS ?? 40)

const fixture = (version: number) =>
  readFileSync(new URL(`../../../test/fixtures/roadbooks/version${version}.vl2`, import.meta.url), 'utf8')

const sources = [
  ...FORMATS.map((format) => serialize(makeRoute({ points: 12, waypoints: 6, format }))),
  serialize(makeSafetyRoute({ points: 4, waypoints: 1 })),
  ...[1, 2, 3, 4].map(fixture),
]

/**
 * Values that get past a careless check: '12px' parses as 12, 'constructor' is found on every
 * plain object, twice 1e308 is Infinity, and the Map has no entries to read.
 */
const JUNK = [
  null,
  true,
  0,
  -1,
  1e308,
  '',
  'NaN',
  '12px',
  'constructor',
  [],
  {},
  [[]],
  [null],
  { x: 1 },
  { dataType: 'Map' },
]

const noPicture = () => Promise.resolve(null)
const artwork = { icon: noPicture, safetyIcon: noPicture, sideBySide: noPicture, etCard: noPicture }

const EVENT = {
  eventId: '1',
  eventName: 'Dunes',
  startDate: '2026-01-02',
  endDate: '2026-01-02',
  location: 'Erfoud',
  iocCountryCode: 'MAR',
  timeZone: 'Africa/Casablanca',
}

type Holder = Record<string, unknown>

function holders(value: unknown, found: Holder[] = []): Holder[] {
  if (typeof value !== 'object' || value === null) return found
  found.push(value as Holder)
  for (const member of Object.values(value)) holders(member, found)
  return found
}

/** Puts wrong values into the document, and members where they do not belong. */
function damage(text: string, random: () => number): string {
  const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
  const file = JSON.parse(text) as Holder
  // Starts below the file itself, so its route stays an object. Taken once, before the first
  // wound, so a later one may land in a part that is already cut out.
  const all = holders(file.route)
  // One to five wounds: 2.5 gives three, at 2.5, 1.5 and 0.5.
  for (let wounds = 1 + random() * 4; wounds > 0; wounds--) {
    const holder = pick(all)
    const name = pick(Object.keys(holder).concat(random() < 0.1 ? 'elements' : []))
    // An empty record or array may yield no name and is then left alone. The clone keeps a holder
    // from ending up inside itself, which JSON.stringify can't write.
    if (name !== undefined) holder[name] = random() < 0.2 ? structuredClone(pick(all)) : pick(JUNK)
  }
  return JSON.stringify(file)
}

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

it.each(sources.map((text, index) => [index, text] as const))(
  'opens what is left of damaged file %i, to be saved and exported, or says why not',
  async (index, text) => {
    // Seed 1 and file 3 give 103, so a failing file can be run again with the same damage.
    const random = randomNumbers(Number(process.env.FUZZ_SEED ?? 1) * 100 + index)
    for (let round = 0; round < ROUNDS; round++) {
      const damaged = damage(text, random)
      let opened
      try {
        opened = deserialize(damaged, catalogue)
      } catch (error) {
        // An error that names neither, such as a failed property access halfway through the
        // reader, fails the test.
        expect((error as Error).message, damaged).toMatch(/roadbook|JSON/)
        continue
      }
      try {
        const saved = serialize(opened.route)
        // The first save may differ from the damaged text, but from then on nothing may change.
        expect(serialize(deserialize(saved, catalogue).route)).toBe(saved)
        recalculateDistances(opened.route, { translate: (words) => words, organizerSuite: true })
        safetyPlanChecklist(opened.route)
        const items = allSafetyItems(opened.route)
        legendFor(items, { lat: 45, lon: 6 })
        assetSummaryFor([{ postNumber: '1', postName: '', marshals: 0, items }], [])
        await serializeKmz(opened.route, { artwork })
        await serializeGpx(opened.route, { capturePicture: async () => 'data:' })
        fiaExportFromRoadbook(opened.route, EVENT)
      } catch (error) {
        throw new Error(`Round ${round}: ${damaged}`, { cause: error })
      }
    }
  },
)
