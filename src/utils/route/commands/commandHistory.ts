import type { Command, OpenRoadbook } from './command'
import { JoinedStep } from './joinedStep'
import type { PreferenceHolder } from './mirrorRoadbookSetting'
import { unseed, type Seed } from '../recalculation/seeds'

/** The undo history of the open roadbook. */
export class CommandHistory {
  readonly bufferSize = 100
  commands: Command[] = []
  /** Position of the last applied step; the steps above it can be redone. */
  currentIndex = -1
  /** What the recalculation has stored besides after a step, or after it was undone. */
  private readonly seeds = new WeakMap<Command, readonly Seed[]>()
  /** Each takes back an edit that still waits for an answer, and so is newer than any step. */
  readonly awaited = new Set<() => void>()
  /** What could be redone before the newest step was made. */
  private redoable: { before?: Command; steps: Command[] } = { steps: [] }
  private stepToSettle?: Command
  /** What is edited now becomes part of one step: of the given one, or else of the first that it makes. */
  private open?: { step?: Command }
  private executed = 0
  private state?: OpenRoadbook
  private rootState: PreferenceHolder = {}

  /** Forgets every step; later ones work on this state and these preferences. */
  reset(state: OpenRoadbook, rootState: PreferenceHolder): void {
    this.commands = []
    this.currentIndex = -1
    this.redoable = { steps: [] }
    this.stepToSettle = undefined
    this.state = state
    this.rootState = rootState
  }

  executeCommand(command: Command): void {
    if (!this.state || command.execute(this.state, this.rootState) === false) return
    this.state.needsSave = true
    this.executed++
    const undone = this.commands.splice(this.currentIndex + 1)
    if (this.isLast(this.open?.step)) this.joinToLast(command)
    else {
      this.commands.push(command)
      this.redoable = { before: command, steps: undone }
    }
    if (this.commands.length > this.bufferSize) this.commands.shift()
    this.currentIndex = this.commands.length - 1
    this.stepToSettle = this.lastStep
    if (this.open) this.open.step = this.lastStep
  }

  /** Makes all that `edit` does one step, and gives it back; nothing where it came to nothing. */
  stepOf(edit: () => void): Command | undefined {
    const { open, executed } = this
    this.open ??= {}
    try {
      edit()
    } finally {
      this.open = open
    }
    return this.executed === executed ? undefined : this.lastStep
  }

  /**
   * Makes what `edit` does part of a step, if that is still the last one: an undo takes back both. Returns the
   * step that holds it, for the next edit that belongs to it.
   */
  amend(step: Command | undefined, edit: () => void): Command | undefined {
    const { open } = this
    const amended = (this.open = { step })
    try {
      // An edit that came to nothing belongs to no other step.
      return this.stepOf(edit) ?? step
    } finally {
      if (open && open.step === step) open.step = amended.step
      this.open = open
    }
  }

  private joinToLast(command: Command): void {
    const last = this.lastStep!
    const step = last instanceof JoinedStep ? last : new JoinedStep(last)
    step.add(command, this.seeds.get(last) ?? [])
    this.seeds.delete(step)
    if (this.redoable.before === last) this.redoable.before = step
    this.commands[this.currentIndex] = step
  }

  /** Takes note of what the recalculation after a step has stored: the next one in the other direction takes it back. */
  keepSeeds(seeds: readonly Seed[]): void {
    if (this.stepToSettle) this.seeds.set(this.stepToSettle, seeds)
    this.stepToSettle = undefined
  }

  private takeSeeds(step: Command): void {
    unseed(this.state!.roadbook, this.seeds.get(step) ?? [])
    this.seeds.delete(step)
  }

  undo(): void {
    if (this.awaited.size) for (const giveUp of this.awaited) giveUp()
    else this.stepBack()
  }

  private stepBack(): void {
    const command = this.commands[this.currentIndex]
    if (!this.state || !command) return
    this.takeSeeds(command)
    command.undo(this.state, this.rootState)
    this.stepToSettle = command
    this.state.needsSave = true
    this.currentIndex--
  }

  /** Undoes a step that came to nothing, as if it had never been made. One that is no longer the last stays. */
  takeBack(step: Command | undefined): void {
    if (!this.isLast(step)) return
    const { before, steps } = this.redoable
    const isNewest = step === before
    this.stepBack()
    this.commands.splice(this.currentIndex + 1, Infinity, ...(isNewest ? steps : []))
  }

  redo(): void {
    const command = this.commands[this.currentIndex + 1]
    if (!this.state || !command) return
    this.currentIndex++
    this.takeSeeds(command)
    command.execute(this.state, this.rootState)
    this.stepToSettle = command
    this.state.needsSave = true
  }

  /** The step that an undo would take back. */
  get lastStep(): Command | undefined {
    return this.commands[this.currentIndex]
  }

  /** Whether an undo would take back this step. */
  isLast(step: Command | undefined): boolean {
    return step !== undefined && step === this.lastStep
  }

  canUndo(): boolean {
    return this.awaited.size > 0 || this.currentIndex >= 0
  }

  canRedo(): boolean {
    return this.currentIndex < this.commands.length - 1
  }
}
