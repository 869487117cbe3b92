import { CELL_FONT } from './render/text'

/** One of each script that has a file of its own. */
const LETTERS = 'aا'

let ready: Promise<unknown> | undefined

/** Texts are measured when they are drawn, so the typeface has to be there before. */
export function cellFontsReady(): Promise<unknown> {
  ready ??= Promise.all(
    ['400', '700'].map((weight) => document.fonts.load(`${weight} 18px ${CELL_FONT}`, LETTERS)),
  )
  return ready
}
