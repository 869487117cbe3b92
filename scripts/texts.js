/**
 * Keeps the tables of texts in `resources/locales`: every text that the code hands to `t()` or marks with
 * `phrase()`, the menu's labels, and the names of the icons.
 *
 *   node scripts/texts.js           writes the English table, takes texts that are gone out of the other
 *                                   languages, and lists what these lack in `.cache/texts/<language>.json`.
 *                                   A list of their translations, in the same order, is taken in from
 *                                   `.cache/texts/<language>.done.json`
 *   node scripts/texts.js --check   fails where a text is missing, left over, or has other placeholders
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './setup.js'

const CALL = /\b(?:t|translate|phrase)\(\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)"|`([^`$\\]*)`)/g
const IN_MENU = /^menu\b/
const TABLE_TEXT = /'((?:[A-Z]|\d,|@ )(?:[^'\\]|\\.)*)'/g
const LABEL = /\blabel: '((?:[^'\\]|\\.)+)'/g
const NO_TEXT = /^(CmdOrCtrl|Shift|Ctrl)\+|^[A-Z][a-z]*([A-Z][a-z]*)+$|^[A-Z\d_.]+$|^Arrow/
const sources = join(root, 'src')

/** @param {string} text */
const unescape = (text) =>
  text.replace(/\\(u[\da-f]{4}|.)/gi, (escape, code) =>
    /^([nrt]|u....)$/i.test(code) ? JSON.parse(`"${escape}"`) : code,
  )

/** Every text of the program, in English. */
function collect() {
  /** @type {Set<string>} */
  const texts = new Set()
  for (const file of readdirSync(sources, { recursive: true, encoding: 'utf8' })) {
    if (!/\.(ts|vue)$/.test(file) || file.endsWith('.test.ts')) continue
    const source = readFileSync(join(sources, file), 'utf8')
    for (const [, single, double, template] of source.matchAll(CALL))
      texts.add(unescape(single ?? double ?? template ?? ''))
    if (!IN_MENU.test(file)) continue
    for (const [, text = ''] of source.matchAll(LABEL)) texts.add(unescape(text))
    for (const [, text = ''] of source.matchAll(TABLE_TEXT))
      if (!NO_TEXT.test(text)) texts.add(unescape(text))
  }
  const { icons, tab_groups } = JSON.parse(readFileSync(join(sources, 'icon_manifest.json'), 'utf8'))
  for (const { name, disabled } of [...tab_groups, ...icons]) if (!disabled) texts.add(name)
  texts.delete('')
  return [...texts].sort()
}

/** The interface's languages, as the program offers them. */
const [, languages = ''] =
  /availableLocales = \[([^\]]*)\]/.exec(readFileSync(join(sources, 'configs/i18n.ts'), 'utf8')) ?? []
const locales = [...languages.matchAll(/'([^']+)'/g)].map(([, locale = '']) => locale)

/** @param {string} locale */
const tablePath = (locale) => join(root, 'resources/locales', locale, 'translation.json')

/** @param {string} locale @returns {Map<string, string>} */
function readTable(locale) {
  if (!existsSync(tablePath(locale))) return new Map()
  /** @type {{ id: string, content: string }[]} */
  const records = JSON.parse(readFileSync(tablePath(locale), 'utf8'))
  return new Map(records.map(({ id, content }) => [id, content]))
}

/** One text a line, in the order of the English ones. @param {string} locale @param {[string, string][]} texts */
function writeTable(locale, texts) {
  mkdirSync(join(tablePath(locale), '..'), { recursive: true })
  const records = texts.map(([id, content]) => `  ${JSON.stringify({ id, content })}`)
  writeFileSync(tablePath(locale), `[\n${records.join(',\n')}\n]\n`)
}

/** @param {string} text */
const placeholders = (text) => (text.match(/\{\{?\s*\w+\s*\}?\}/g) ?? []).sort().join()

const texts = collect()
const others = locales.filter((locale) => locale !== 'en')

if (process.argv.includes('--check')) {
  let faults = 0
  for (const locale of locales) {
    const table = readTable(locale)
    const wrong = {
      'is missing': texts.filter((text) => !table.get(text)),
      'is left over': [...table.keys()].filter((text) => !texts.includes(text)),
      'has other placeholders': [...table]
        .filter(([id, content]) => placeholders(id) !== placeholders(content))
        .map(([id]) => id),
    }
    for (const [fault, found] of Object.entries(wrong)) {
      faults += found.length
      for (const text of found.slice(0, 5)) console.log(`${locale}: ${JSON.stringify(text)} ${fault}`)
      if (found.length > 5) console.log(`${locale}: … and ${found.length - 5} more`)
    }
  }
  if (faults) console.log('Run `node scripts/texts.js`, and translate what it lists.')
  process.exitCode = faults ? 1 : 0
} else {
  writeTable(
    'en',
    texts.map((text) => [text, text.replace(/##.*$/, '')]),
  )
  const lists = join(root, '.cache/texts')
  mkdirSync(lists, { recursive: true })
  for (const locale of others) {
    const table = readTable(locale)
    const list = join(lists, `${locale}.json`)
    const done = join(lists, `${locale}.done.json`)
    if (existsSync(done)) {
      /** @type {string[]} */
      const asked = JSON.parse(readFileSync(list, 'utf8'))
      /** @type {string[]} */
      const given = JSON.parse(readFileSync(done, 'utf8'))
      if (given.length !== asked.length) throw new Error(`${done}: ${given.length} of ${asked.length} texts`)
      asked.forEach((text, index) => table.set(text, given[index] ?? ''))
      rmSync(done)
    }
    const missing = texts.filter((text) => !table.get(text))
    if (table.size)
      writeTable(
        locale,
        texts.flatMap((text) => (table.get(text) ? [[text, table.get(text) ?? '']] : [])),
      )
    writeFileSync(list, `${JSON.stringify(missing, null, 1)}\n`)
    if (missing.length) console.log(`${locale}: ${missing.length} to translate`)
  }
  console.log(`${texts.length} texts`)
}
