/**
 * Writes the table of English texts, from which the other languages are translated: every text that
 * the code hands to `t()`, the menu's labels, and the names of the icons. Run it when texts have changed.
 */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './setup.js'

const CALL = /\bt\(\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)"|`([^`$\\]*)`)/g
/** A file that translates what it keeps in tables, as the menu's do. */
const TRANSLATES_TABLES = /\bt\([a-z][\w.]*\)|import .*\bMenuEntry\b.* from '\.\/entry'/
const TABLE_TEXT = /'((?:[A-Z]|\d,|@ )(?:[^'\\]|\\.)*)'/g
/** Files whose sentences are translated where they are shown. */
const KEEPS_SENTENCES = /formatChange\.ts$|zoneHolds\.ts$/
const SENTENCE = /'([A-Za-z][^']* [^']*[a-z.])'/g
const LABEL = /\blabel: '((?:[^'\\]|\\.)+)'/g
const NO_TEXT = /^(CmdOrCtrl|Shift|Ctrl)\+|^[A-Z][a-z]*([A-Z][a-z]*)+$|^[A-Z_.]+$|^Arrow/
const sources = join(root, 'src')

/** @param {string} text */
const unescape = (text) =>
  text.replace(/\\(u[\da-f]{4}|.)/gi, (escape, code) =>
    /^([nrt]|u....)$/i.test(code) ? JSON.parse(`"${escape}"`) : code,
  )

const texts = new Set()
for (const file of readdirSync(sources, { recursive: true, encoding: 'utf8' })) {
  if (!/\.(ts|vue)$/.test(file) || file.endsWith('.test.ts')) continue
  const source = readFileSync(join(sources, file), 'utf8')
  for (const [, single, double, template] of source.matchAll(CALL))
    texts.add(unescape(single ?? double ?? template ?? ''))
  if (KEEPS_SENTENCES.test(file)) for (const [, text = ''] of source.matchAll(SENTENCE)) texts.add(text)
  if (!TRANSLATES_TABLES.test(source)) continue
  for (const [, text = ''] of source.matchAll(LABEL)) texts.add(unescape(text))
  for (const [, text = ''] of source.matchAll(TABLE_TEXT)) if (!NO_TEXT.test(text)) texts.add(unescape(text))
}
const { icons, tab_groups } = JSON.parse(readFileSync(join(sources, 'icon_manifest.json'), 'utf8'))
for (const { name, disabled } of [...tab_groups, ...icons]) if (!disabled) texts.add(name)
texts.delete('')

const folder = join(root, 'resources/locales/en')
mkdirSync(folder, { recursive: true })
const records = [...texts].sort().map((id) => `  ${JSON.stringify({ id, content: id })}`)
writeFileSync(join(folder, 'translation.json'), `[\n${records.join(',\n')}\n]\n`)
console.log(`${texts.size} texts`)
