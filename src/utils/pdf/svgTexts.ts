import { textRuns, type Script } from './textRuns'

const LATIN = /^[\x00-\u024F\u2010-\u2027]*$/
const TEXT = /(<(?:text|tspan)\b[^>]*[^/]>)([^<]+)(?=<)/g

/**
 * Sets each stretch of a text that has a script of its own in a `<tspan>` of that name as the typeface,
 * from left to right. The canvas, whose texts these are, takes lines to begin on the left.
 */
export function splitScripts(svg: string, scriptOf: (letter: string) => Script): string {
  if (LATIN.test(svg)) return svg
  return svg.replace(TEXT, (whole, tag: string, text: string) => {
    const runs = textRuns(unescape(text), scriptOf, 'ltr')
    if (runs.every(({ script }) => script === 'latin') && runs.length < 2) return whole
    const spans = runs.map(({ text, script }) =>
      script === 'latin'
        ? `<tspan xml:space="preserve">${escape(text)}</tspan>`
        : `<tspan xml:space="preserve" font-family="${script}">${escape(text)}</tspan>`,
    )
    return tag + spans.join('')
  })
}

const NAMED: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }

const unescape = (text: string): string =>
  text.replace(
    /&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi,
    (whole, decimal?: string, hex?: string, name?: string) => {
      if (name) return NAMED[name] ?? whole
      return String.fromCodePoint(decimal ? Number(decimal) : parseInt(hex!, 16))
    },
  )

const escape = (text: string): string => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)
