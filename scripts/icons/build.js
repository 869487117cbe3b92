/**
 * Builds the icon catalogue (src/icon_manifest.json) and its pictures (resources/icons).
 * With --sheets it also lays the icons out, tab by tab, in .cache/icon-sheets to look at.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import { buildCatalogue } from './catalogue.js'
import { picture } from './draw.js'

const root = fileURLToPath(new URL('../..', import.meta.url))
const folder = join(root, 'resources/icons')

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

const { manifest, pictures } = buildCatalogue()
mkdirSync(folder, { recursive: true })
write(join(root, 'src/icon_manifest.json'), manifestText(manifest))
const files = new Map(
  pictures.map(({ id, svg, drawing }) => [`${id}.${svg ? 'svg' : 'png'}`, picture(drawing)]),
)
for (const [name, svg] of files)
  write(join(folder, name), name.endsWith('.svg') ? svg : new Resvg(svg).render().asPng())
for (const name of readdirSync(folder)) if (!files.has(name)) rmSync(join(folder, name))
const longest = Math.max(...[...files.values()].map((svg) => svg.length))
console.log(
  `${manifest.icons.length} icons, ${files.size} pictures, the longest drawing ${longest} characters`,
)

if (process.argv.includes('--sheets')) {
  const { writeSheets } = await import('./sheets.js')
  writeSheets(manifest, files, join(root, '.cache/icon-sheets'))
}
