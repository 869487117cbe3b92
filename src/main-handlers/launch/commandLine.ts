import { resolve } from 'node:path'
import type { PageClick } from '@/menu/entry'
import { isNative } from '@/model/fileKinds'
import { FORMATS, isFormat } from '@/model/formats'
import { PAGE_SIZES } from '@/utils/print/pageLayout'

export type Step = PageClick['message']

/** The files that a launch can have written, by switch, with what a page does for each. */
const OUTPUTS: Record<string, (path: string, pageSize: string) => Step[]> = {
  pdf: (path, pageSize) => [
    ['pdf-preview', pageSize],
    ['pdf-complete', path],
  ],
  gpx: (filePath) => [['dispatch', 'exportGpxAs', { filePath }]],
  kmz: (filePath) => [['dispatch', 'exportKmzAs', { filePath }]],
  'plain-gpx': (filePath) => [['dispatch', 'exportGpxAs', { filePath, device: 'Plain GPX' }]],
  kml: (filePath) => [['dispatch', 'exportKmlAs', { filePath }]],
  tsd: (path) => [['prepare-tsd-sheet', path]],
}

/** Outputs that are texts of the route: they take neither a drawing nor a page. */
export type TextOutput = 'plain-gpx' | 'kml'

const isText = (name: string): name is TextOutput => name === 'plain-gpx' || name === 'kml'

export interface Output {
  path: string
  text?: TextOutput
  steps: Step[]
}

/** What a launch asks for. */
export interface Launch {
  file?: string
  /** The format that the roadbook is turned into; empty for its own. */
  format: string
  /** Of the PDF; empty for the one that was used last. */
  pageSize: string
  outputs: Output[]
  /** An output that is asked for without a path, as happens where a script's variable is empty. */
  pathless?: string
  /** End the program when everything is written. */
  quits: boolean
}

/** Nobody sits before a program that was started to write files or to end by itself. */
export const isUnattended = ({ outputs, pathless, quits }: Launch): boolean =>
  outputs.length > 0 || pathless !== undefined || quits

/** Texts of a route are written by the core alone, in less time than an editor takes to start. */
export const needsNoEditor = (launch: Launch): launch is Launch & { file: string } =>
  launch.quits && !!launch.file && !launch.format && launch.outputs.every(({ text }) => text)

/** A roadbook that was dropped on the program, or is named without a switch. */
const vl2ArgFrom = (texts: readonly string[]): string | undefined =>
  texts.find((text) => !text.startsWith('--') && isNative(text))

/**
 * Reads a command line. Relative paths count from the folder of the launch; without `--open` the
 * first roadbook among the plain arguments is opened.
 */
export function readLaunch(argv: unknown[], folder: string): Launch {
  const texts = argv.filter((argument) => typeof argument === 'string')
  const valuesOf = (name: string) =>
    texts.flatMap((text) => (text.startsWith(`--${name}=`) && text.slice(name.length + 3)) || [])
  const valueOf = (name: string) => valuesOf(name)[0] ?? ''

  const file = valueOf('open') || vl2ArgFrom(texts)
  const pageSize = valueOf('pagesize')
  const outputs = Object.entries(OUTPUTS).flatMap(([name, stepsFor]) => {
    const text = isText(name) ? name : undefined
    return valuesOf(name).map((value) => {
      const path = resolve(folder, value)
      return { path, text, steps: stepsFor(path, pageSize) }
    })
  })
  return {
    ...(file && { file: resolve(folder, file) }),
    format: valueOf('change-format'),
    pageSize,
    outputs,
    pathless: Object.keys(OUTPUTS).find(
      (name) => texts.includes(`--${name}`) || texts.includes(`--${name}=`),
    ),
    quits: texts.includes('--quit'),
  }
}

/** Why an unattended launch cannot do what it was asked for. */
export function launchProblem({ file, format, pageSize, outputs, pathless }: Launch): string | undefined {
  if (pathless) return `name the file to write with --${pathless}=FILE`
  if (!file) return 'name the roadbook with --open=FILE'
  // As after a misspelt switch.
  if (!outputs.length) return 'name a file to write, as with --gpx=FILE'
  // No export holds all that a recording or a roadbook does.
  if (outputs.some(({ path }) => path === file))
    return 'name another file to write than the one that is opened'
  if (new Set(outputs.map(({ path }) => path)).size < outputs.length)
    return 'name another file for each output'
  if (format && !isFormat(format)) return `"${format}" is not one of the formats ${FORMATS.join(', ')}`
  if (pageSize && !PAGE_SIZES.some((size) => size === pageSize))
    return `"${pageSize}" is not one of the page sizes ${PAGE_SIZES.join(', ')}`
  return undefined
}
