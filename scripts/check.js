/** `npm test`: installs what is missing, then checks types, style, unused code, units and the running program. */
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { build } from './build.js'
import { root, setUp } from './setup.js'

const reports = join(root, 'dist', 'reports')

/**
 * Runs a package's command; its output is shown when it has ended, so that steps can run side by side.
 * @param {string} title @param {string} command Path from node_modules. @param {string[]} args
 * @returns {Promise<boolean>}
 */
function step(title, command, args, env = {}) {
  const started = Date.now()
  const child = spawn(process.execPath, [join(root, 'node_modules', command), ...args], {
    cwd: root,
    env: { ...process.env, NO_COLOR: '1', ...env },
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (data) => (output += data))
  return new Promise((resolve) =>
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      if (output.trim()) console.log(output.trimEnd())
      console.log(`${code === 0 ? '✓' : '✗'} ${title} (${seconds} s)\n`)
      resolve(code === 0)
    }),
  )
}

/** @param {string} name @returns {Record<string, unknown>} */
function readReport(name) {
  try {
    return JSON.parse(readFileSync(join(reports, name), 'utf8'))
  } catch {
    return {}
  }
}

setUp()
build()
mkdirSync(reports, { recursive: true })

const results = await Promise.all([
  step('types', 'vue-tsc/bin/vue-tsc.js', ['--noEmit']),
  step('lint', 'eslint/bin/eslint.js', ['.']),
  step('format', 'prettier/bin/prettier.cjs', ['--check', '--log-level=warn', '.']),
  step('texts in all languages', '../scripts/texts.js', ['--check']),
  step('unused code', 'knip/bin/knip.js', ['--no-progress']),
  step('unit tests', 'vitest/vitest.mjs', [
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${join(reports, 'unit.json')}`,
  ]),
])
results.push(
  await step('end-to-end tests', '@playwright/test/cli.js', ['test', '--reporter=list,json'], {
    PLAYWRIGHT_JSON_OUTPUT_NAME: join(reports, 'e2e.json'),
  }),
)

const unit = readReport('unit.json')
const {
  expected = 0,
  flaky = 0,
  unexpected = 0,
} = /** @type {Record<string, number>} */ (readReport('e2e.json').stats ?? {})
console.log(`unit: ${unit.numPassedTests ?? 0} passed, ${unit.numFailedTests ?? 0} failed`)
console.log(`e2e: ${expected + flaky} passed, ${unexpected} failed`)
process.exitCode = results.every(Boolean) ? 0 : 1
