/**
 * `npm run bench [-- --check] [word]`: a line for every figure of `bench/`, its value beside its limit.
 * With `--check` a figure over its limit fails the run; a word picks the figures whose file names hold it.
 */
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { parseArgs } from 'node:util'
import { build } from './build.js'
import { root, setUp } from './setup.js'

const ROUNDS = 15

const { values, positionals } = parseArgs({
  options: { check: { type: 'boolean', default: false } },
  allowPositionals: true,
})

/** The shortest time: other programs on the machine only ever add to it. @param {number[]} times */
const shortest = (times) => Math.min(...times)

/** @param {() => unknown} work What it answers as a number counts as its time. */
async function time(work) {
  const started = performance.now()
  const own = await work()
  return typeof own === 'number' && own > 1 ? own : performance.now() - started
}

/** @param {string[]} names Compiles the figures, in whose place plain modules then run at full speed. */
async function compile(names) {
  const { build: bundle } = await import('vite')
  const { default: vue } = await import('@vitejs/plugin-vue')
  const outDir = join(root, 'dist/bench')
  const input = Object.fromEntries(names.map((name) => [name, join(root, 'bench', `${name}.ts`)]))
  const output = { entryFileNames: '[name].js' }
  await bundle({
    root,
    configFile: false,
    logLevel: 'warn',
    define: { __ORGANIZER_SUITE__: 'false' },
    plugins: [vue()],
    resolve: { alias: { '@': join(root, 'src') } },
    build: { ssr: true, outDir, emptyOutDir: true, rolldownOptions: { input, output } },
  })
}

/** @param {import('../bench/shared/figure').RatioFigure} figure */
async function measureRatio({ name, limit, prepare }) {
  const { bare, ours } = await prepare()
  for (const work of [bare, ours, bare, ours]) await work()
  /** @type {[number[], number[]]} */
  const times = [[], []]
  for (let round = 0; round < ROUNDS; round++) {
    const started = performance.now()
    await bare()
    const between = performance.now()
    await ours()
    times[0].push(between - started)
    times[1].push(performance.now() - between)
  }
  const ratio = shortest(times[1]) / shortest(times[0])
  return { name, value: `× ${ratio.toFixed(2)}`, limit: `× ${limit}`, isOver: ratio > limit }
}

/** @param {import('../bench/shared/figure').TimeFigure} figure */
async function measureTime({ name, limitMs, prepare }) {
  const { run, end } = await prepare()
  await run()
  const times = []
  for (let round = 0; round < 5; round++) times.push(await time(run))
  await end?.()
  const value = shortest(times)
  return { name, value: `${value.toFixed(0)} ms`, limit: `${limitMs} ms`, isOver: value > limitMs }
}

setUp()
build()
const files = readdirSync(join(root, 'bench'))
  .filter((file) => /\.(ts|js)$/.test(file))
  .filter((file) => positionals.every((word) => file.includes(word)))
const compiled = files.filter((file) => file.endsWith('.ts')).map((file) => file.slice(0, -3))
if (compiled.length) await compile(compiled)

let over = 0
for (const file of files) {
  const path = file.endsWith('.ts')
    ? join(root, 'dist/bench', file.replace('.ts', '.js'))
    : join(root, 'bench', file)
  const { default: figure } = await import(pathToFileURL(path).href)
  const { name, value, limit, isOver } = await ('limit' in figure
    ? measureRatio(figure)
    : measureTime(figure))
  if (isOver) over++
  console.log(`${isOver ? '✗' : '✓'} ${name.padEnd(62)} ${value.padStart(9)}   at most ${limit}`)
}
process.exitCode = values.check && over ? 1 : 0
