/*
 * Writes one text field straight into the open roadbook.
 */
import type { Command } from './command'

/** Sets the roadbook's name or description. */
export function editRoadbookHeaderCommand(property: 'name' | 'description', text: string): Command {
  // Read again at each execute, so undo restores the text last replaced.
  let before: string
  return {
    execute({ roadbook }) {
      before = roadbook[property]
      roadbook[property] = text
    },
    undo({ roadbook }) {
      roadbook[property] = before
    },
  }
}
