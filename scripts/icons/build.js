/**
 * Builds the icon catalogue (src/icon_manifest.json) with its pictures (resources/icons), the markers of the
 * safety plan (resources/safety-icons) and the lexicon that ends a printed roadbook (resources/lexicon).
 * With --sheets it also lays the icons out, tab by tab, in .cache/icon-sheets to look at.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import { buildCatalogue } from './catalogue.js'
import { picture } from './draw.js'
import { inkOf } from './ink.js'
import { lexiconPages } from './lexicon.js'
import { safetyPictures } from './safetyPictures.js'

const root = fileURLToPath(new URL('../..', import.meta.url))
const lexicon = join(root, 'resources/lexicon')

/** One record a line: a changed icon is one changed line. */
function manifestText({ tab_groups, icons }) {
  const lines = (list) => list.map((item) => `    ${JSON.stringify(item)}`).join(',\n')
  const groups = tab_groups.map(({ icons: members, ...group }) => {
    const head = JSON.stringify(group).slice(0, -1)
    return `    ${head},"icons":[\n${members.map((m) => `      ${JSON.stringify(m)}`).join(',\n')}\n    ]}`
  })
  return `{\n  "tab_groups": [\n${groups.join(',\n')}\n  ],\n  "icons": [\n${lines(icons)}\n  ]\n}\n`
}

/** Writes a file only when it says something new. */
function write(path, content) {
  const bytes = Buffer.from(content)
  try {
    if (readFileSync(path).equals(bytes)) return
  } catch {
    // not there yet
  }
  writeFileSync(path, bytes)
}

/** Makes the folder hold these pictures and no others; a PNG is drawn from its SVG. @param {Map<string, string>} files */
function writePictures(name, files) {
  const folder = join(root, 'resources', name)
  mkdirSync(folder, { recursive: true })
  for (const [file, svg] of files)
    write(join(folder, file), file.endsWith('.svg') ? svg : new Resvg(svg).render().asPng())
  for (const file of readdirSync(folder)) if (!files.has(file)) rmSync(join(folder, file))
}

const { manifest, pictures } = buildCatalogue()
write(join(root, 'src/icon_manifest.json'), manifestText(manifest))
const files = new Map(
  pictures.map(({ id, svg, drawing }) => [`${id}.${svg ? 'svg' : 'png'}`, picture(drawing)]),
)
writePictures('icons', files)
// These icons take the place of another program's pictures.
const inkFile = join(root, 'src/serializers/rivernotes/pictures/iconInk.json')
const measured = Object.keys(JSON.parse(readFileSync(inkFile, 'utf8'))).map((src) => [
  src,
  inkOf(files.get(src.slice('/icons/'.length)) ?? ''),
])
write(inkFile, `${JSON.stringify(Object.fromEntries(measured), null, 2)}\n`)
// A KMZ and a PDF take the PNG.
const markers = Object.entries(safetyPictures).map(([id, drawing]) => [id, picture(drawing)])
writePictures(
  'safety-icons',
  new Map(
    markers.flatMap(([id, svg]) => [
      [`${id}.svg`, svg],
      [`${id}.png`, svg],
    ]),
  ),
)
mkdirSync(lexicon, { recursive: true })
lexiconPages(manifest, files).forEach((page, i) => write(join(lexicon, `FIA-Lexicon-${i + 1}.svg`), page))
const longest = Math.max(...[...files.values()].map((svg) => svg.length))
console.log(
  `${manifest.icons.length} icons, ${files.size} pictures, the longest drawing ${longest} characters`,
)

if (process.argv.includes('--sheets')) {
  const { writeMarkerSheet, writeSheets } = await import('./sheets.js')
  writeSheets(manifest, files, join(root, '.cache/icon-sheets'))
  writeMarkerSheet(markers, join(root, '.cache/icon-sheets'))
}
