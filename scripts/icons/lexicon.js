/** The two pages at the end of a printed roadbook that tell what its signs mean. */

/** Points. The pages are as wide as the roadbook's rows, beside which they are bound. */
const PAGE = { width: 402, height: 590, top: 12, columns: 6, heading: 14 }
const SIGN = { largest: 21, gap: 3 }
const TEXT = { size: 6, lead: 6.3 }

/** The palette's tabs for a cross-country roadbook, by page. */
const PAGES = [
  ['Cross Country', 'Note', 'Terrain'],
  ['Landmarks', 'Signs', 'Speed'],
]
/** What only its author places: texts, codes and tools. */
const NO_SIGN = /^Insert |^QR |^Recalibrate|^Elevation$|Distance Arrow|^Global | CAP/

/** The speed that stands for all others. */
const SPEED = /^(?:End )?Speed Limit (\d+)$/
const SPEEDS = { 'Speed Limit 50': 'Speed limit, in km/h', 'End Speed Limit 50': 'End of the speed limit' }
/** Meanings in print, where the catalogue's name is long or misspelt; released names are kept there. */
const MEANINGS = {
  Mountian: 'Mountain',
  Cemetary: 'Cemetery',
  'Medical Vehical Point': 'Medical Vehicle Point',
  'Start Neutralisation With Speed Limit': 'Neutralisation, Speed Limit',
  'Start Transfer With Speed Limit': 'Transfer, Speed Limit',
  'End of Assistance Service': 'End of Assistance',
  'Modification From Opening Car': 'Modified by Opening Car',
  'Cancelled Note From Opening Car': 'Cancelled by Opening Car',
  'New Note From Opening Car': 'New Note by Opening Car',
  'Railway Crossing With Barrier': 'Railway With Barrier',
  'Railway Crossing Without Barrier': 'Railway, No Barrier',
}
/** Where in the row a sign stands needs no word. */
const PLACE = / \((?:Red|Black) In \w+\)$/i

/** Widths of the roadbook's typeface, in shares of its size, a little too wide rather than too narrow. */
const widthOf = (text) =>
  Array.from(text, (letter) => {
    if (/[iljtfrI.,'/ ()-]/.test(letter)) return 0.31
    if (/[mwMW]/.test(letter)) return 0.86
    return /[A-Z]/.test(letter) ? 0.7 : 0.55
  }).reduce((sum, width) => sum + width, 0) * TEXT.size

function linesOf(text, room) {
  const lines = ['']
  for (const word of text.split(' ')) {
    const longer = `${lines.at(-1)} ${word}`.trim()
    if (widthOf(longer) <= room || !lines.at(-1)) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}

const inner = (svg) => svg.replace(/^<svg[^>]*>/, '').replace(/<\/svg>\s*$/, '')
const escape = (text) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;')

/** Signs of a tab with their meanings; those that mean the same stand side by side. */
function entriesOf({ icons }, byId, files) {
  const entries = new Map()
  for (const { id } of [...icons].sort((a, b) => a.order - b.order)) {
    const { name, src } = byId.get(id)
    if (NO_SIGN.test(name) || (SPEED.test(name) && !SPEEDS[name])) continue
    const meaning = SPEEDS[name] ?? MEANINGS[name] ?? name.replace(PLACE, '')
    entries.set(meaning, [...(entries.get(meaning) ?? []), files.get(src.slice('/icons/'.length))])
  }
  return [...entries].flatMap(([meaning, signs]) => signs.map((sign) => ({ meaning, sign })))
}

function cell({ meaning, sign }, x, y, width, height) {
  const size = Math.min(SIGN.largest, height - 1.2)
  const left = x + size + SIGN.gap
  const lines = linesOf(meaning, width - size - SIGN.gap - 2)
  const first = y + (height - lines.length * TEXT.lead) / 2 + TEXT.lead * 0.78
  const texts = lines.map(
    (line, i) => `<text x="${left}" y="${(first + i * TEXT.lead).toFixed(2)}">${escape(line)}</text>`,
  )
  return (
    `<g transform="translate(${x} ${(y + (height - size) / 2).toFixed(2)}) scale(${(size / 144).toFixed(5)})">${inner(sign)}</g>` +
    texts.join('')
  )
}

/** @returns {string[]} One drawing a page. */
export function lexiconPages(manifest, files) {
  const byId = new Map(manifest.icons.map((icon) => [icon.id, icon]))
  const rowsIn = ({ entries }) => Math.ceil(entries.length / PAGE.columns)
  return PAGES.map((names) => {
    const page = names.map((name) => {
      const tab = manifest.tab_groups.find((one) => one.name === name)
      return { name, entries: entriesOf(tab, byId, files) }
    })
    const rows = page.reduce((sum, group) => sum + rowsIn(group), 0)
    const height = (PAGE.height - PAGE.top - page.length * PAGE.heading) / rows
    const width = PAGE.width / PAGE.columns
    let y = PAGE.top
    const parts = page.map(({ name, entries }) => {
      const heading = `<rect x="0" y="${y}" width="${PAGE.width}" height="11"/><text x="4" y="${y + 8.2}" font-size="8" font-weight="bold" fill="#fff">${name.toUpperCase()}</text>`
      y += PAGE.heading
      const cells = entries.map((entry, i) =>
        cell(entry, (i % PAGE.columns) * width, y + Math.floor(i / PAGE.columns) * height, width, height),
      )
      y += rowsIn({ entries }) * height
      return heading + cells.join('')
    })
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${PAGE.width}" height="${PAGE.height}" font-family="Helvetica" font-size="${TEXT.size}">${parts.join('\n')}</svg>\n`
  })
}
