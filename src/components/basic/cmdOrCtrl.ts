import { IS_MAC } from '@/constants'

/** Whether the system's own modifier for commands is held. */
export function cmdOrCtrl(event: Pick<MouseEvent, 'ctrlKey' | 'metaKey'>): boolean {
  return IS_MAC ? event.metaKey : event.ctrlKey
}
