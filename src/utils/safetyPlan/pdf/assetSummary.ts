import type { Units } from '@/model/types'
import type {
  AssetLine,
  AssetSummary,
  MarshalRosterLine,
  PostAssets,
  SafetyPlanDocument,
} from '../document/types'
import { INK, LABEL, line, MARGIN, newPage, NONE, rule, type Sheet } from './sheet'

const FEET_PER_METRE = 3.28084
const ROW = 10
/** Above the rows of a block: its title and the headings of its columns. */
const HEAD = 24

function assetLine({ name, count, metres }: AssetLine, units: Units): string {
  const length = units === 'statute' ? `${Math.round(metres * FEET_PER_METRE)} ft` : `${Math.round(metres)} m`
  return `${name} ×${count}${metres > 0 ? ` · ${length}` : ''}`
}

export function marshalSummaryLine(marshal: MarshalRosterLine): string {
  const { role, name, callSign, phone, whatsapp, email } = marshal
  return [
    name ? `${role} – ${name}` : role,
    callSign && `Call sign ${callSign}`,
    phone && `Phone ${phone}`,
    whatsapp && `WhatsApp ${whatsapp}`,
    email && `Email ${email}`,
  ]
    .filter(Boolean)
    .join(' · ')
}

interface AssetBlock {
  /** A heading that stays with the block. */
  above?: string
  title: string
  aside?: string
  assets: AssetSummary
  roster?: readonly MarshalRosterLine[]
  emphasis?: boolean
}

/** What the stage needs as a whole and at each post. */
export function renderAssetSummary(sheet: Sheet, { title, units, assets }: SafetyPlanDocument): void {
  const { content, bottom } = sheet
  const { posts, stage, marshals, count } = assets
  newPage(sheet)
  let y = MARGIN
  line(sheet, 'ASSET SUMMARY', MARGIN, y, content, { size: 14, bold: true })
  line(sheet, title, MARGIN, y + 17, content, { size: 9, color: LABEL })
  const facts = [
    `Marshals required: ${marshals}`,
    `Posts: ${posts.length}`,
    `Items: ${count}`,
    ...(stage ? [`${stage.count} item(s) on no post`] : []),
  ]
  line(sheet, facts.join('   ·   '), MARGIN, y + 34, content, { size: 9, bold: true })
  y += 50

  const heading = ({ title, aside = '', emphasis }: AssetBlock, isContinued = false) => {
    if (emphasis) rule(sheet, MARGIN, y, content, 1.2, INK)
    else rule(sheet, MARGIN, y, content)
    const style = { size: 8, bold: true }
    line(sheet, isContinued ? `${title} (continued)` : title, MARGIN, y + 3, 0.7 * content, style)
    line(sheet, aside, MARGIN + 0.7 * content, y + 3, 0.3 * content, { ...style, align: 'right' })
    y += 14
  }

  const block = (one: AssetBlock) => {
    const { groups } = one.assets
    const { roster = [] } = one
    const rows = Math.max(1, ...groups.map(({ lines }) => lines.length))
    const height = HEAD + rows * ROW + 6 + (roster.length ? 4 + (roster.length + 1) * ROW : 0)
    // The first block follows the summary's heading, however long it is.
    if (!one.emphasis && y + height + (one.above ? 16 : 0) > bottom) {
      newPage(sheet)
      y = MARGIN
    }
    if (one.above) {
      line(sheet, one.above, MARGIN, y + 6, content, { size: 5.5, bold: true, color: LABEL })
      y += 16
    }
    heading(one)
    /** Only a block that is longer than its page gets there. */
    const makeRoom = () => {
      if (y + ROW <= bottom) return
      newPage(sheet)
      y = MARGIN
      heading(one, true)
    }
    const width = content / groups.length
    const eachGroup = (write: (group: (typeof groups)[number]) => { text: string; style: object }) =>
      groups.forEach((group, column) => {
        const { text, style } = write(group)
        line(sheet, text, MARGIN + column * width, y, width - 6, { size: 7.5, ...style })
      })
    const small = { size: 5.5, bold: true, color: LABEL }
    eachGroup(({ category, count }) => ({
      text: `${category === 'media' ? 'MEDIA' : 'SAFETY FEATURES'} · ${count}`,
      style: small,
    }))
    y += ROW
    for (let row = 0; row < rows; row++) {
      makeRoom()
      eachGroup(({ lines }) => {
        const asset = lines[row]
        if (asset) return { text: assetLine(asset, units), style: {} }
        return { text: row ? '' : NONE, style: { color: LABEL } }
      })
      y += ROW
    }
    y += 6
    if (!roster.length) return
    makeRoom()
    line(sheet, `MARSHALS · ${roster.length}`, MARGIN, y, content, small)
    y += ROW
    for (const marshal of roster) {
      makeRoom()
      line(sheet, marshalSummaryLine(marshal), MARGIN, y, content, { size: 7.5 })
      y += ROW
    }
    y += 4
  }

  block({ title: 'TOTAL FOR THE STAGE', assets, emphasis: true })
  posts.forEach((post, index) => block({ ...postBlock(post), ...(index === 0 && { above: 'BY POST' }) }))
  if (stage) block({ title: 'ON NO POST', assets: stage })
}

const postBlock = ({ postNumber, postName, assets, roster }: PostAssets): AssetBlock => ({
  title: `POST ${postNumber}${postName ? ` – ${postName}` : ''}`,
  aside: `Marshals ${assets.marshals}`,
  assets,
  roster,
})
