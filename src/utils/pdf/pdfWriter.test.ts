/*
 * Drives the PDF writer with real typefaces from disk and checks its finished bytes and its text
 * measurements. A fixed stencil stands in for the painter of words that these typefaces lack, so
 * results do not depend on the machine's own fonts.
 */
import { readFileSync } from 'node:fs'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PdfWriter } from './pdfWriter'

const font = (name: string) => new Uint8Array(readFileSync(`resources/fonts/${name}`))
const fonts = {
  regular: font('Arimo-Regular.ttf'),
  bold: font('Arimo-Bold.ttf'),
  arabic: font('NotoSansArabic-Regular.woff'),
  arabicBold: font('NotoSansArabic-Bold.woff'),
}

/**
 * Eight columns in one row fill exactly one byte, and zero bits are ink: a solid block.
 */
const stencil = { left: 0, bottom: 0, width: 1, height: 1, columns: 8, rows: 1, stencil: new Uint8Array(1) }
const writer = () => new PdfWriter(fonts, { title: 'Print' }, () => ({ ...stencil, advance: 1 }))

test('the same calls give the same bytes at the same time, which the document names', async () => {
  // Only the date stands still; real timers go on for whatever `finish` awaits. Months count from
  // 0, so 6 is the 07 in the expected date.
  vi.useFakeTimers({ now: Date.UTC(2026, 6, 4, 21, 30), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const print = () => {
    const pdf = writer()
    pdf.addPage(200, 200)
    pdf.text('رالي الصحراء, 漢字 and more', 10, 10, { size: 10, width: 100, align: 'justify' })
    const icon = pdf.form('icon', { width: 10, height: 10 }, () => '<svg><text y="9">A 漢</text></svg>')
    pdf.svg(`<svg><image width="20" height="20" xlink:href="${icon}"/></svg>`, 0, 0)
    return pdf.finish()
  }
  const [first, second] = [await print(), await print()]
  expect(first.length).toBeGreaterThan(1000)
  expect(Buffer.compare(first, second)).toBe(0)
  // Latin-1 gives one character for each byte, so text can be sought among binary data.
  expect(Buffer.from(first).toString('latin1')).toContain('(D:20260704213000Z)')
})

test('a text takes the lines that fit its room, and breaks words that are wider', () => {
  const pdf = writer()
  pdf.addPage(200, 200)
  // One line's height is the unit below, which turns heights into line counts.
  const line = pdf.textHeight('A', { size: 10 })
  const heightOf = (text: string, height?: number) =>
    pdf.text(text, 0, 0, { size: 10, width: 50, height }) / line
  expect(heightOf('one\ntwo')).toBe(2)
  expect(heightOf('over the hills and far away')).toBe(3)
  expect(heightOf('over the hills and far away', 2 * line)).toBe(2)
  // An M is about 8.3 wide at size 10, so six fit into 50 and 13 break into 6, 6 and 1.
  expect(heightOf('M'.repeat(13))).toBe(3)
})

test('a text that is long for its room becomes smaller before a word is broken or cut off', () => {
  const pdf = writer()
  const room = { size: 10, width: 50, height: 24 }
  expect(pdf.fittingSize('far away', room)).toBe(10)
  // The first needs three lines at size 10, too high for 24; the second is a single word wider
  // than 50.
  for (const text of ['over the hills and far away', 'Schwarzwaldrallye']) {
    const size = pdf.fittingSize(text, room)
    expect(size).toBeGreaterThan(4.5)
    expect(size).toBeLessThan(10)
  }
})

test('a picture named by an address is neither read nor fetched', async () => {
  const pdf = writer()
  pdf.addPage(200, 200)
  pdf.svg('<svg><image width="9" height="9" href="package.json"/></svg>', 0, 0)
  expect((await pdf.finish()).length).toBeLessThan(2000)
})
