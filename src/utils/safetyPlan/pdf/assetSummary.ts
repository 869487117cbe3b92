/*
 * Writes the plan's asset summary: first the totals for the stage, then a block for each post,
 * then the items that belong to no post. Every block has a column for each asset category and,
 * where there is one, a roster of marshals below. A single running y is shared by all the writing
 * methods, and each moves it down past what it wrote, so their order is the order on the page. A
 * block that doesn't fit moves to a new page as a whole, and one that is longer than a page is
 * continued row by row.
 */
import type { Units } from '@/model/types'
import { metresOrFeet } from '@/utils/route/trackDistance/formatDistances'
import type {
  AssetLine,
  AssetSummary,
  MarshalRosterLine,
  PlanAssets,
  PostAssets,
  SafetyPlanDocument,
} from '../document/types'
import { INK, LABEL, line, MARGIN, newPage, NONE, rule, type Sheet } from './sheet'

const ROW = 10
/** Above the rows of a block: its title and the headings of its columns. */
const HEAD = 24

/**
 * The length appears only where there is one: an asset counted twice without metres reads "Name
 * ×2".
 */
function assetLine({ name, count, metres }: AssetLine, units: Units): string {
  return `${name} ×${count}${metres > 0 ? ` · ${metresOrFeet(metres, units)}` : ''}`
}

/**
 * Joins what is known of a marshal and drops empty fields with their labels, so that a steward
 * with only a call sign reads "Steward – Marshal 0 · Call sign K1".
 */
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
  /**
   * Repeated with "(continued)" at the top of each further page that the block takes.
   */
  title: string
  aside?: string
  assets: AssetSummary
  roster?: readonly MarshalRosterLine[]
  /**
   * Marks the block of totals: it gets the heavier rule and is never moved to a new page before it
   * starts.
   */
  emphasis?: boolean
}

/** What the stage needs as a whole and at each post. */
export function renderAssetSummary(sheet: Sheet, { title, units, assets }: SafetyPlanDocument): void {
  const { posts, stage } = assets
  const summary = new Summary(sheet, units)
  summary.begin(title, assets)
  summary.block({ title: 'TOTAL FOR THE STAGE', assets, emphasis: true })
  posts.forEach((post, index) =>
    summary.block({ ...postBlock(post), ...(index === 0 && { above: 'BY POST' }) }),
  )
  if (stage) summary.block({ title: 'ON NO POST', assets: stage })
}

const postBlock = ({ postNumber, postName, assets, roster }: PostAssets): AssetBlock => ({
  title: `POST ${postNumber}${postName ? ` – ${postName}` : ''}`,
  aside: `Marshals ${assets.marshals}`,
  assets,
  roster,
})

const SMALL = { size: 5.5, bold: true, color: LABEL }

/** Writes blocks one below the other, on as many pages as they take. */
class Summary {
  /**
   * Where the next thing is written, measured from the top of the current page. It has to go back
   * to MARGIN whenever a page is added.
   */
  private y = MARGIN

  constructor(
    private readonly sheet: Sheet,
    private readonly units: Units,
  ) {
    // The summary starts on a page of its own, so y is right from the beginning.
    newPage(sheet)
  }

  begin(title: string, { posts, stage, marshals, count }: PlanAssets): void {
    const { sheet } = this
    line(sheet, 'ASSET SUMMARY', MARGIN, MARGIN, sheet.content, { size: 14, bold: true })
    line(sheet, title, MARGIN, MARGIN + 17, sheet.content, { size: 9, color: LABEL })
    const facts = [
      `Marshals required: ${marshals}`,
      `Posts: ${posts.length}`,
      `Items: ${count}`,
      ...(stage ? [`${stage.count} item(s) on no post`] : []),
    ]
    line(sheet, facts.join('   ·   '), MARGIN, MARGIN + 34, sheet.content, { size: 9, bold: true })
    // Leaves room for the three lines above, the last of which starts 34 below the margin.
    this.y += 50
  }

  block(block: AssetBlock): void {
    const { above, emphasis, assets, roster = [] } = block
    // At least one row, because a column without assets still shows NONE in its first.
    const rows = Math.max(1, ...assets.groups.map(({ lines }) => lines.length))
    // Must add up to what heading, items and marshals move y by, or blocks break in the wrong
    // place. Three rows and two marshals take 24 + 30 + 6 + 4 + 30 = 94.
    const height = HEAD + rows * ROW + 6 + (roster.length ? 4 + (roster.length + 1) * ROW : 0)
    // The first block follows the summary's heading, however long it is.
    if (!emphasis && this.y + height + (above ? 16 : 0) > this.sheet.bottom) this.turnPage()
    // Written only after the page may have turned, so the heading can't be left behind at the foot
    // of the old page.
    if (above) {
      line(this.sheet, above, MARGIN, this.y + 6, this.sheet.content, SMALL)
      this.y += 16
    }
    this.heading(block)
    this.items(block, rows)
    if (roster.length) this.marshals(block, roster)
  }

  private turnPage(): void {
    newPage(this.sheet)
    this.y = MARGIN
  }

  /** Only a block that is longer than its page has to go on with the next one. */
  private makeRoom(block: AssetBlock): void {
    // Asked before each row. A block that was found to fit as a whole passes every time.
    if (this.y + ROW <= this.sheet.bottom) return
    this.turnPage()
    // Spreading the block keeps its aside and emphasis; the headings of the columns are not
    // written again.
    this.heading({ ...block, title: `${block.title} (continued)` })
  }

  private heading({ title, aside = '', emphasis }: AssetBlock): void {
    const { sheet, y } = this
    const { content } = sheet
    if (emphasis) rule(sheet, MARGIN, y, content, 1.2, INK)
    else rule(sheet, MARGIN, y, content)
    const style = { size: 8, bold: true }
    line(sheet, title, MARGIN, y + 3, 0.7 * content, style)
    line(sheet, aside, MARGIN + 0.7 * content, y + 3, 0.3 * content, { ...style, align: 'right' })
    // These 14 and the ROW of column headings in items make up HEAD.
    this.y += 14
  }

  /** A column for each category. */
  private items(block: AssetBlock, rows: number): void {
    const { groups } = block.assets
    // All columns are equally wide; the 6 taken off in each cell keep neighbouring texts apart.
    const width = this.sheet.content / groups.length
    const cell = (text: string, column: number, style: object) =>
      line(this.sheet, text, MARGIN + column * width, this.y, width - 6, { size: 7.5, ...style })
    groups.forEach(({ category, count }, column) =>
      cell(`${category === 'media' ? 'MEDIA' : 'SAFETY FEATURES'} · ${count}`, column, SMALL),
    )
    this.y += ROW
    // Goes by rows and not by columns, since all columns share y and have to turn the page
    // together.
    for (let row = 0; row < rows; row++) {
      this.makeRoom(block)
      groups.forEach(({ lines }, column) => {
        const asset = lines[row]
        // Shorter columns stay blank further down; only one that is empty from the start says
        // NONE.
        if (asset) cell(assetLine(asset, this.units), column, {})
        else if (row === 0) cell(NONE, column, { color: LABEL })
      })
      this.y += ROW
    }
    this.y += 6
  }

  private marshals(block: AssetBlock, roster: readonly MarshalRosterLine[]): void {
    const { sheet } = this
    this.makeRoom(block)
    line(sheet, `MARSHALS · ${roster.length}`, MARGIN, this.y, sheet.content, SMALL)
    this.y += ROW
    for (const marshal of roster) {
      this.makeRoom(block)
      line(sheet, marshalSummaryLine(marshal), MARGIN, this.y, sheet.content, { size: 7.5 })
      this.y += ROW
    }
    // The 4 is the one that block counts for a roster in its height.
    this.y += 4
  }
}
