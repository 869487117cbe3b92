import type { Command } from '@/utils/route/commands/command'

export interface Typed {
  text: string
  /** Where the next letter goes; null in number fields, which don't tell. */
  caret: number | null
  /** The roadbook's last step when this was typed. */
  after?: Command
}

/** Whether a letter has only gone on with the word before it, or has only taken one more away. */
function goesOn(earlier: Typed | undefined, last: Typed, now: Typed): boolean {
  const grown = now.text.length - last.text.length
  if (!earlier || now.after !== last.after || Math.abs(grown) !== 1) return false
  // A letter may have taken the place of many that were selected.
  const wasTyped =
    last.caret === null ? last.text.length > earlier.text.length : last.caret > (earlier.caret ?? 0)
  if (wasTyped !== grown > 0) return false
  const typed = now.text.slice(earlier.caret ?? 0, now.caret ?? undefined)
  return grown < 0 || !/\S\s+\S$/.test(typed)
}

/** What was typed in one field, word by word. Each word knows its place among the roadbook's steps. */
export class FieldHistory {
  private states: Typed[]
  private at = 0
  private isWordOver = false

  constructor(
    now: Typed,
    /** All that is typed in one go is one word. */
    private readonly isWhole = false,
  ) {
    this.states = [now]
  }

  /** The field before its next letter. What has come into it in other ways cannot be taken back here. */
  begin(now: Typed): void {
    const last = this.states[this.at]!
    if (now.text !== last.text) {
      this.states = [now]
      this.at = 0
    } else if (now.caret !== last.caret) {
      last.caret = now.caret
      this.endWord()
    }
  }

  /** What is typed from now on is a word of its own. */
  endWord(): void {
    this.isWordOver = true
  }

  add(now: Typed): void {
    const last = this.states[this.at]!
    if (now.text === last.text) return
    this.states.length = this.at + 1
    const isSameWord = this.isWhole ? this.at > 0 : goesOn(this.states[this.at - 1], last, now)
    if (!this.isWordOver && isSameWord) this.states[this.at] = now
    else this.at = this.states.push(now) - 1
    this.isWordOver = false
  }

  /**
   * What an undo or a redo makes of the field; undefined where it is the roadbook's turn, or where the field shows
   * something else than what was typed.
   */
  next(command: 'undo' | 'redo', text: string, lastStep: Command | undefined): Typed | undefined {
    const edit = this.states[command === 'undo' ? this.at : this.at + 1]
    const isNext = text === this.states[this.at]!.text && edit?.after === lastStep
    return isNext ? this.states[command === 'undo' ? this.at - 1 : this.at + 1] : undefined
  }

  /** The field shows this text again. */
  goTo(typed: Typed): void {
    this.at = this.states.indexOf(typed)
    this.endWord()
  }

  /** The roadbook has taken in what is typed: that step is no newer than the words. */
  follow(before: Command | undefined, now: Command | undefined): void {
    const { after } = this.states[this.at]!
    for (const state of this.states) if (state.after === before || state.after === after) state.after = now
  }

  /** All that was typed, or nothing more than there was before, while no word of it is in the field. */
  get takenBack(): Typed | undefined {
    return this.at === 0 ? this.states.at(-1) : undefined
  }
}
