/** Characters that HTML knows by name, as far as route makers type them. */
const NAMED: Record<string, string> = {
  ...{ nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" },
  ...{ lsquo: '‘', rsquo: '’', sbquo: '‚', ldquo: '“', rdquo: '”', bdquo: '„', laquo: '«', raquo: '»' },
  ...{ ndash: '–', mdash: '—', hellip: '…', bull: '•', middot: '·', shy: '', iexcl: '¡', iquest: '¿' },
  ...{ deg: '°', plusmn: '±', times: '×', frac14: '¼', frac12: '½', frac34: '¾', euro: '€' },
  ...{ larr: '←', uarr: '↑', rarr: '→', darr: '↓', harr: '↔' },
  ...{ szlig: 'ß', aelig: 'æ', AElig: 'Æ', oelig: 'œ', OElig: 'Œ', oslash: 'ø', Oslash: 'Ø' },
}

/** The accents in names such as "eacute", to be put behind their letter. */
const ACCENTS: Record<string, string> = {
  grave: '\u0300',
  acute: '\u0301',
  circ: '\u0302',
  tilde: '\u0303',
  uml: '\u0308',
  ring: '\u030a',
  caron: '\u030c',
  cedil: '\u0327',
}

const ACCENTED = new RegExp(`^([a-z])(${Object.keys(ACCENTS).join('|')})$`, 'i')

function characterNamed(name: string): string | undefined {
  if (Object.hasOwn(NAMED, name)) return NAMED[name]
  const [, letter, accent] = ACCENTED.exec(name) ?? []
  return letter && accent && ACCENTS[accent] && (letter + ACCENTS[accent]).normalize('NFC')
}

/** A text of HTML with its characters in place of their names and numbers; unknown ones stay. */
export function withCharacters(html: string): string {
  return html.replace(
    /&(?:#(\d{1,6})|#x([\da-f]{1,5})|([a-z\d]+));/gi,
    (reference, decimal?: string, hex?: string, name = '') => {
      if (decimal || hex) return String.fromCodePoint(decimal ? Number(decimal) : parseInt(hex!, 16))
      return characterNamed(name) ?? characterNamed(name.toLowerCase()) ?? reference
    },
  )
}
