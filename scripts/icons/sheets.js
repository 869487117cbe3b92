/** Contact sheets: every icon of a tab at 144, 50 and 25 pixels, on white and as in a dark window. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { Resvg } from '@resvg/resvg-js'

/**
 * Forty tiles in 8 columns make 5 rows, so a full sheet measures 1520 by 1050.
 */
const [columns, width, height, perSheet] = [8, 190, 210, 40]

/**
 * Takes off the outer svg element, so that a drawing can stand in a group of the sheet. The
 * closing tag is matched with its newline, so the files must end in one.
 */
const inner = (/** @type {string} */ svg) => svg.replace(/^<svg[^>]*>/, '').replace('</svg>\n', '')
/**
 * The ampersand goes first, or the one in a fresh &lt; would be escaped again.
 */
const text = (/** @type {string} */ value) => value.replace(/&/g, '&amp;').replace(/</g, '&lt;')

/** @param {{ name: string, order: number }} icon @param {string} svg @param {number} index */
function tile({ name, order }, svg, index) {
  // Index 10 falls in column 2 of row 1: x 380, y 210.
  const [x, y] = [(index % columns) * width, Math.floor(index / columns) * height]
  const at = (left, top, size) =>
    `<g transform="translate(${x + left} ${y + top}) scale(${size / 144})">${inner(svg)}</g>`
  // The grey patch is painted before the icon of 25 that stands on it. A name breaks at a space
  // within 24 characters, or is cut there if it has none, and shows two lines at most.
  return (
    `<rect x="${x + 4}" y="${y + 4}" width="182" height="202" fill="#fff" stroke="#ddd"/>` +
    `<rect x="${x + 156}" y="${y + 84}" width="28" height="36" fill="#c9ced6"/>` +
    at(8, 8, 128) +
    at(138, 26, 46) +
    at(157.5, 89, 25) +
    `<text x="${x + 8}" y="${y + 160}" font-family="DejaVu Sans" font-size="13">${order}</text>` +
    name
      .match(/.{1,24}(?:\s|$)|.{24}/g)
      .slice(0, 2)
      .map(
        (line, i) =>
          `<text x="${x + 8}" y="${y + 178 + i * 15}" font-family="DejaVu Sans" font-size="12">${text(line)}</text>`,
      )
      .join('')
  )
}

export function writeSheets(manifest, files, folder) {
  mkdirSync(folder, { recursive: true })
  const byId = new Map(manifest.icons.map((icon) => [icon.id, icon]))
  const inTabs = new Set(manifest.tab_groups.flatMap((tab) => tab.icons.map(({ id }) => id)))
  // Sorts a copy, since sort would reorder the manifest's own list. The tab's order replaces the
  // one in the icon's record.
  const groups = manifest.tab_groups.map((tab) => ({
    name: tab.name,
    icons: [...tab.icons]
      .sort((a, b) => a.order - b.order)
      .map(({ id, order }) => ({ ...byId.get(id), order })),
  }))
  // Superseded icons are left out; the others get their index as order, for tile to print.
  const rest = manifest.icons.filter((icon) => !inTabs.has(icon.id) && !icon.superceded_by)
  groups.push({ name: 'In no tab', icons: rest.map((icon, order) => ({ ...icon, order })) })
  // A group without icons writes no sheet.
  for (const { name, icons } of groups)
    for (let first = 0; first < icons.length; first += perSheet) {
      const shown = icons.slice(first, first + perSheet)
      const [w, h] = [columns * width, Math.ceil(shown.length / columns) * height]
      const tiles = shown.map((icon, i) => tile(icon, files.get(icon.src.slice('/icons/'.length)), i))
      const sheet = `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}"><rect width="${w}" height="${h}" fill="#fff"/>${tiles.join('')}</svg>`
      // Road & Stage Rally gives road-stage-rally-1.png.
      const file = `${name.toLowerCase().replace(/\W+/g, '-')}-${first / perSheet + 1}.png`
      writeFileSync(
        join(folder, file),
        new Resvg(sheet, { font: { loadSystemFonts: true } }).render().asPng(),
      )
    }
}

/** The safety plan's markers, large, and as they stand on an aerial picture: 32 pixels, side by side. */
export function writeMarkerSheet(markers, folder) {
  const place = (/** @type {string} */ svg, x, y, size) =>
    `<g transform="translate(${x} ${y}) scale(${size / 144})">${inner(svg)}</g>`
  // Twelve large markers fill a row of 1320, and six rows end at 660, above the band at 676. The
  // small ones stand 36 to a row, two rows in the band. Both have room for 72; more needs a taller
  // sheet.
  const tiles = markers.map(([id, svg], i) => {
    const [x, y] = [(i % 12) * 110, Math.floor(i / 12) * 110]
    return (
      place(svg, x + 11, y + 6, 80) +
      `<text x="${x + 4}" y="${y + 102}" font-family="DejaVu Sans" font-size="9">${id}</text>` +
      place(svg, 4 + (i % 36) * 36, 684 + Math.floor(i / 36) * 40, 32)
    )
  })
  const sheet = `<svg xmlns="http://www.w3.org/2000/svg" width="1320" height="764"><rect width="1320" height="764" fill="#fff"/><rect y="676" width="1320" height="88" fill="#5b6b4a"/>${tiles.join('')}</svg>`
  writeFileSync(
    join(folder, 'safety-markers.png'),
    new Resvg(sheet, { font: { loadSystemFonts: true } }).render().asPng(),
  )
}
