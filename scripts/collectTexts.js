/**
 * Writes the table of English texts, from which the other languages are translated: every text that
 * the code hands to `t()`, and the names of the icons. Run it when texts have changed.
 */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './setup.js'

const CALL = /\bt\(\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)"|`([^`$\\]*)`)/g
const sources = join(root, 'src')

/** @param {string} text */
const unescape = (text) =>
  text.replace(/\\(u[\da-f]{4}|.)/gi, (_, code) => (code.length > 1 ? JSON.parse(`"\\${code}"`) : code))

const texts = new Set()
for (const file of readdirSync(sources, { recursive: true, encoding: 'utf8' })) {
  if (!/\.(ts|vue)$/.test(file) || file.endsWith('.test.ts')) continue
  for (const [, single, double, template] of readFileSync(join(sources, file), 'utf8').matchAll(CALL))
    texts.add(unescape(single ?? double ?? template ?? ''))
}
const { icons, tab_groups } = JSON.parse(readFileSync(join(sources, 'icon_manifest.json'), 'utf8'))
for (const { name, disabled } of [...tab_groups, ...icons]) if (!disabled) texts.add(name)
texts.delete('')

const folder = join(root, 'resources/locales/en')
mkdirSync(folder, { recursive: true })
const records = [...texts].sort().map((id) => `  ${JSON.stringify({ id, content: id })}`)
writeFileSync(join(folder, 'translation.json'), `[\n${records.join(',\n')}\n]\n`)
console.log(`${texts.size} texts`)
