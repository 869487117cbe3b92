import type { Route } from '../../model/types'
import type { Command, OpenRoadbook } from './command'
import type { PreferenceHolder } from './mirrorRoadbookSetting'
import { sectionHeaders, seededSince, unseed } from './seededHeaders'

type Seeds = ReturnType<typeof seededSince>

/** The undo history of the open roadbook. */
export class CommandHistory {
  readonly bufferSize = 100
  commands: Command[] = []
  /** Position of the last applied step; the steps above it can be redone. */
  currentIndex = -1
  /** What the recalculation after a step has stored besides. */
  private readonly seeds = new WeakMap<Command, Seeds>()
  private stepToSettle?: Command
  private state?: OpenRoadbook
  private rootState: PreferenceHolder = {}

  /** Forgets every step; later ones work on this state and these preferences. */
  reset(state: OpenRoadbook, rootState: PreferenceHolder): void {
    this.commands = []
    this.currentIndex = -1
    this.stepToSettle = undefined
    this.state = state
    this.rootState = rootState
  }

  executeCommand(command: Command): void {
    if (!this.state || command.execute(this.state, this.rootState) === false) return
    this.state.needsSave = true
    this.commands.length = this.currentIndex + 1
    this.commands.push(command)
    if (this.commands.length > this.bufferSize) this.commands.shift()
    this.currentIndex = this.commands.length - 1
    this.stepToSettle = command
  }

  /** Runs a recalculation of the route. What it stores after a step is taken back with the step. */
  settle<T>(route: Route, recalculate: () => T): T {
    const step = this.stepToSettle
    this.stepToSettle = undefined
    if (!step) return recalculate()
    const before = sectionHeaders(route)
    const result = recalculate()
    this.seeds.set(step, seededSince(before, route))
    return result
  }

  undo(): void {
    const command = this.commands[this.currentIndex]
    if (!this.state || !command) return
    unseed(this.state.roadbook, this.seeds.get(command) ?? [])
    command.undo(this.state, this.rootState)
    this.stepToSettle = undefined
    this.state.needsSave = true
    this.currentIndex--
  }

  redo(): void {
    const command = this.commands[this.currentIndex + 1]
    if (!this.state || !command) return
    this.currentIndex++
    command.execute(this.state, this.rootState)
    this.stepToSettle = command
    this.state.needsSave = true
  }

  /** The step that an undo would take back. */
  get lastStep(): Command | undefined {
    return this.commands[this.currentIndex]
  }

  canUndo(): boolean {
    return this.currentIndex >= 0
  }

  canRedo(): boolean {
    return this.currentIndex < this.commands.length - 1
  }
}
