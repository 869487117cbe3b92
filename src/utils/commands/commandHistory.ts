import type { Command, OpenRoadbook } from './command'
import type { PreferenceHolder } from './mirrorRoadbookSetting'

/** The undo history of the open roadbook. */
export class CommandHistory {
  readonly bufferSize = 100
  commands: Command[] = []
  /** Position of the last applied step; the steps above it can be redone. */
  currentIndex = -1
  private state?: OpenRoadbook
  private rootState: PreferenceHolder = {}

  /** Forgets every step; later ones work on this state and these preferences. */
  reset(state: OpenRoadbook, rootState: PreferenceHolder): void {
    this.commands = []
    this.currentIndex = -1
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
  }

  undo(): void {
    const command = this.commands[this.currentIndex]
    if (!this.state || !command) return
    command.undo(this.state, this.rootState)
    this.state.needsSave = true
    this.currentIndex--
  }

  redo(): void {
    const command = this.commands[this.currentIndex + 1]
    if (!this.state || !command) return
    this.currentIndex++
    command.execute(this.state, this.rootState)
    this.state.needsSave = true
  }

  canUndo(): boolean {
    return this.currentIndex >= 0
  }

  canRedo(): boolean {
    return this.currentIndex < this.commands.length - 1
  }
}
