import type { PreferenceHolder } from './mirrorRoadbookSetting'
import type { Command, OpenRoadbook } from './command'
import { reseed, unseed, type Seed } from '../recalculation/seeds'

/** Edits that are one step of the history. */
export class JoinedStep implements Command {
  private readonly edits: { command: Command; seeds: readonly Seed[] }[] = []

  constructor(private last: Command) {}

  /** `seeds` are what was worked out and stored between the last edit and this one. */
  add(command: Command, seeds: readonly Seed[]): void {
    this.edits.push({ command: this.last, seeds })
    this.last = command
  }

  execute(state: OpenRoadbook, view: PreferenceHolder): void {
    for (const { command, seeds } of this.edits) {
      command.execute(state, view)
      reseed(state.roadbook, seeds)
    }
    this.last.execute(state, view)
  }

  undo(state: OpenRoadbook, view: PreferenceHolder): void {
    this.last.undo(state, view)
    for (const { command, seeds } of this.edits.toReversed()) {
      unseed(state.roadbook, seeds)
      command.undo(state, view)
    }
  }
}
