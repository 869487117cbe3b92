import { execFile } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, relative } from 'node:path'
import { strToU8 } from 'fflate'
import { expect, test } from 'vitest'
import { agreeToUpdate, installUpdate, prepareUpdate } from './update.js'

type Tree = Record<string, string>

const OLD: Tree = { 'package.json': '1', 'scripts/start.js': '1', 'src/a.ts': '1', 'src/gone/b.ts': '1' }
const NEW: Tree = { 'package.json': '2', 'scripts/start.js': '2', 'src/a.ts': '1', 'src/more/c.ts': '2' }
const PACKAGES: Tree = { 'node_modules/x/index.js': 'x' }

/** A program's folder in which the next start is to install the new version. */
async function agreedUpdate(): Promise<string> {
  const root = mkdtempSync(join(tmpdir(), 'program-'))
  for (const [name, text] of Object.entries({ ...OLD, ...PACKAGES })) {
    mkdirSync(dirname(join(root, name)), { recursive: true })
    writeFileSync(join(root, name), text)
  }
  const files = Object.entries(NEW).map(([name, text]) => [name, strToU8(text)])
  await prepareUpdate(root, Object.fromEntries(files))
  agreeToUpdate(root)
  return root
}

/** The program's files; what is left of an update is in nobody's way. */
function treeOf(root: string): Tree {
  const files = readdirSync(root, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile())
  const names = files.map((entry) => relative(root, join(entry.parentPath, entry.name)))
  const own = names.filter((name) => !/^(\.update|dist)\b/.test(name))
  return Object.fromEntries(own.map((name) => [name, readFileSync(join(root, name), 'utf8')]))
}

/**
 * A start that is killed before this step of its work with files; false where it has come to its end. The system
 * refuses to replace one file.
 */
const killedStart = (root: string, step: number, refused = ''): Promise<boolean> =>
  new Promise((resolve) => {
    const script = `
      import fs from 'node:fs'
      import { syncBuiltinESMExports } from 'node:module'
      let left = ${step}
      for (const name of ['mkdirSync', 'writeFileSync', 'renameSync', 'rmSync', 'fsyncSync']) {
        const real = fs[name]
        fs[name] = (...args) => {
          if (!left--) process.kill(process.pid, 'SIGKILL')
          if (name === 'renameSync' && args[1] === '${refused}') throw new Error('refused')
          return real(...args)
        }
      }
      syncBuiltinESMExports()
      const { installUpdate } = await import('${new URL('update.js', import.meta.url)}')
      installUpdate('${root}')`
    execFile(process.execPath, ['--input-type=module', '-e', script], (error) =>
      resolve(error?.signal === 'SIGKILL'),
    )
  })

/** What the start after a killed one makes of the program, for each step at which that can happen. */
async function outcomes(refused = ''): Promise<{ step: number; isKilled: boolean; program: Tree }[]> {
  const attempt = async (step: number) => {
    const root = await agreedUpdate()
    const isKilled = await killedStart(root, step, refused && join(root, refused))
    // What a start needs is there at any moment.
    expect(Object.keys(treeOf(root))).toEqual(expect.arrayContaining(['package.json', 'scripts/start.js']))
    // A lock would only hold this test up.
    rmSync(join(root, 'dist'), { recursive: true, force: true })
    installUpdate(root)
    const program = treeOf(root)
    rmSync(root, { recursive: true })
    return { step, isKilled, program }
  }
  const found = []
  for (let isKilled = true; isKilled; isKilled = found.every((outcome) => outcome.isKilled))
    found.push(...(await Promise.all(Array.from({ length: 10 }, (_, more) => attempt(found.length + more)))))
  return found
}

test('a start that is killed at any step is finished by the next one', async () => {
  for (const { step, program } of await outcomes())
    expect(program, `killed at step ${step}`).toEqual({ ...NEW, ...PACKAGES })
})

test('a version that cannot be installed is taken back whole, also by a later start', async () => {
  for (const { step, isKilled, program } of await outcomes('src/more/c.ts')) {
    const version = isKilled && program['package.json'] === '2' ? NEW : OLD
    expect(program, `killed at step ${step}`).toEqual({ ...version, ...PACKAGES })
  }
})
