import type { PreferenceHolder } from './mirrorRoadbookSetting'
import type { Command, OpenRoadbook } from './command'
import { unseed, type Seed } from '../recalculation/seeds'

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
    for (const edit of this.edits) {
      edit.command.execute(state, view)
      // Nothing is worked out before the last one has run.
      edit.seeds = []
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
