import { IS_MAC } from '../../constants'

/** Whether the system's command key was held: Command on a Mac, else Control. */
export const cmdOrCtrl = (event: { metaKey: boolean; ctrlKey: boolean }): boolean =>
  IS_MAC ? event.metaKey : event.ctrlKey
