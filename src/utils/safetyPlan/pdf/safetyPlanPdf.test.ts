/*
 * Renders whole plans with real fonts and checks what was written and how far down it reached,
 * without looking at the PDF's bytes. A writer that records each text stands in for the plain one,
 * and a builder makes plans with one post and any number of marshals, signs and covered rows. The
 * cases push these numbers up until lists have to be cut or carried over to further pages.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { PdfWriter } from '@/utils/pdf/pdfWriter'
import type { RowDrawing, SafetyPlanDocument } from '../document/types'
import { renderSafetyPlan } from './renderSafetyPlan'

/**
 * The path is relative, so the tests have to run from the directory that holds resources.
 */
const font = (name: string) => new Uint8Array(readFileSync(`resources/fonts/${name}`))
const fonts = { regular: font('Arimo-Regular.ttf'), bold: font('Arimo-Bold.ttf') }

/** Keeps every text with the lowest point that it reaches. */
class ReadablePdf extends PdfWriter {
  readonly texts: string[] = []
  lowest = 0

  override text(...[text, x, y, style]: Parameters<PdfWriter['text']>): number {
    this.texts.push(text)
    // The parent still does the writing and gives the height that the text took, which depends on
    // wrapping and can't be known before.
    const height = super.text(text, x, y, style)
    this.lowest = Math.max(this.lowest, y + height)
    return height
  }
}

const distances = { fromStart: '1.00 km', fromPrev: '0.50 km', toFinish: '9.00 km', offset: null }
/**
 * The speed is a fraction on purpose: the page has to show it rounded, as 60.
 */
const context = {
  avgSpeed: 59.6,
  firstDue: '07:12',
  isStageStart: true,
  controlOpens: null,
  organizerNote: '',
}

/**
 * The empty fields show that the summary leaves them out together with their labels.
 */
const marshal = { rank: 0, callSign: 'K1', phone: '1', whatsapp: '', email: '' }
const rosterOf = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ ...marshal, role: 'Steward', name: `Marshal ${index}` }))
/**
 * Signs of kind label are drawn as a letter, so the legend needs no pictures.
 */
const legendOf = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    key: String(index),
    kind: 'label' as const,
    name: `Sign ${index}`,
    count: 1,
  }))

/**
 * The page has no renderRow, so every plan built here also goes through the plainer roadbook row.
 */
function planWith(marshals: number, signs: number, coveredRows: RowDrawing[] = []): SafetyPlanDocument {
  const roster = rosterOf(marshals)
  // Without lines the columns of the summary show NONE.
  const groups = [
    { category: 'safety' as const, count: 1, lines: [] },
    { category: 'media' as const, count: 0, lines: [] },
  ]
  const assets = { marshals, count: signs, groups }
  return {
    title: 'Stage',
    stageLength: '10.00 km',
    units: 'metric',
    generatedAt: '2026-01-02',
    posts: [
      {
        ...{ index: 0, ordinal: 1, postNumber: '7', postName: 'Ford', stageText: 'SS1', stageName: 'Stage' },
        ...{ distances, context, approachSpeed: '', spectators: '', marshals, radio: 'M', signal: 3 },
        ...{ dataType: '', lat: 45, lon: 6, coordText: '45\n6', elevation: '–', notes: 'Note. '.repeat(400) },
        ...{ areaDetails: [], marshalRoster: roster, mapImage: null, callouts: [], frameSource: 'auto' },
        bounds: { north: 45, south: 45, east: 6, west: 6 },
        ...{ tulipSvg: null, notesSvg: null, coveredIndices: [], coversText: '', organizerNote: '' },
        ...{ qrImage: null, legend: legendOf(signs), coveredRows },
        summary: { total: signs, markers: 0, zones: 0, tapes: 0, labels: signs },
      },
    ],
    assets: { ...assets, posts: [{ postNumber: '7', postName: 'Ford', assets, roster }], stage: null },
  }
}

async function print(plan: SafetyPlanDocument) {
  const pdf = new ReadablePdf(fonts, { title: 'Plan' })
  await renderSafetyPlan(pdf, plan, 'Letter')
  return pdf
}

// From an empty post up to lists far beyond one page; only the last case has covered rows.
test.each([
  [0, 0, 0],
  [3, 5, 0],
  [60, 100, 0],
  [400, 100, 12],
])('%i marshals, %i signs and %i further rows stay on their pages', async (marshals, signs, covered) => {
  const ends: number[] = []
  // push gives the new length, which is never 0, so the expression goes on to 90, the height that
  // the row reports. The end of each row is noted on the way.
  const row: RowDrawing = (_, { y }) => Promise.resolve(ends.push(y + 90) && 90)
  const pdf = await print(planWith(marshals, signs, Array<RowDrawing>(covered).fill(row)))
  // A Letter page is 792 points high. The 0 keeps Math.max from giving -Infinity when there are no
  // rows; the count shows that each covered row was drawn exactly once.
  expect([ends.length, Math.max(0, ...ends) < 792 - 28 - 16]).toEqual([covered, true])
  // The footer is the lowest of all.
  expect(pdf.lowest).toBeLessThan(792 - 28)
  expect(pdf.texts).toEqual(expect.arrayContaining(['STAGE START', '60 km/h', '3/4', 'No map capture']))
  // The footers are written last, when the number of pages is final, so the last page has to name
  // that same number.
  const pages = pdf.pageCount
  expect(pdf.texts).toContain(`Page ${pages} of ${pages} · Stage · Safety Plan`)
  // Whoever has no room on the post's page is named in the summary.
  for (const { name } of rosterOf(marshals))
    expect(pdf.texts.some((text) => text.startsWith(`Steward – ${name} `))).toBe(true)
})

test('a long list of what the stage needs goes on on the next page', async () => {
  const plan = planWith(0, 0)
  const asset = { key: '', kind: 'icon' as const, count: 1, metres: 0, rank: 3 }
  // Ninety rows of 10 points are more than a page of 792 can hold.
  const lines = Array.from({ length: 90 }, (_, index) => ({ ...asset, name: `Asset ${index}` }))
  const [safety, media] = plan.assets.groups
  // Only the totals get the long list; the post's own block keeps its empty groups.
  const pdf = await print({ ...plan, assets: { ...plan.assets, groups: [{ ...safety!, lines }, media!] } })
  expect(pdf.texts).toEqual(expect.arrayContaining(['Asset 89 ×1', 'TOTAL FOR THE STAGE (continued)']))
  // One page for the post and two for the summary.
  expect([pdf.pageCount, pdf.lowest < 792 - 28]).toEqual([3, true])
})

test('a plan without posts says so on its one page', async () => {
  // The assets still name a post, but without pages for posts the summary is not drawn at all,
  // which leaves a single page.
  const pdf = await print({ ...planWith(0, 0), posts: [] })
  expect(pdf.pageCount).toBe(1)
  expect(pdf.texts).toContain('No posts carry safety items or a safety record yet.')
})
