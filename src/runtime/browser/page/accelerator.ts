import { isKeyTaken, isTextField, keyOf } from '@/utils/keyTarget'
import type { KeyNames } from '../wire/desktop'

/** Key names of accelerators that differ from what a keyboard event calls them. */
const KEYS: Record<string, string> = {
  plus: '+',
  space: ' ',
  esc: 'escape',
  return: 'enter',
  up: 'arrowup',
  down: 'arrowdown',
  left: 'arrowleft',
  right: 'arrowright',
}

interface Combination {
  ctrl: boolean
  meta: boolean
  alt: boolean
  shift: boolean
  key: string
}

function parse(accelerator: string, isMac: boolean): Combination {
  const words = accelerator.toLowerCase().split('+')
  const name = words.pop() ?? ''
  const common = words.some((word) => word === 'cmdorctrl' || word === 'commandorcontrol')
  return {
    ctrl: words.includes('ctrl') || words.includes('control') || (common && !isMac),
    meta: words.includes('cmd') || words.includes('command') || (common && isMac),
    alt: words.includes('alt') || words.includes('option'),
    shift: words.includes('shift'),
    key: KEYS[name] ?? name,
  }
}

export function matches(accelerator: string, event: KeyboardEvent, isMac: boolean): boolean {
  const { ctrl, meta, alt, shift, key } = parse(accelerator, isMac)
  return (
    event.ctrlKey === ctrl &&
    event.metaKey === meta &&
    event.altKey === alt &&
    event.shiftKey === shift &&
    keyOf(event) === key
  )
}

/** As menus show it: "Ctrl+Shift+S", or "⇧⌘S" on a Mac. */
export function acceleratorLabel(accelerator: string, isMac: boolean, names: KeyNames): string {
  const { ctrl, meta, alt, shift, key } = parse(accelerator, isMac)
  const name = key === ' ' ? 'Space' : key.charAt(0).toUpperCase() + key.slice(1)
  if (isMac) return `${ctrl ? '⌃' : ''}${alt ? '⌥' : ''}${shift ? '⇧' : ''}${meta ? '⌘' : ''}${name}`
  return [ctrl && names.Ctrl, meta && 'Win', alt && 'Alt', shift && names.Shift, name]
    .filter(Boolean)
    .join('+')
}

/** Keys without a modifier belong to the field or the dialog that has the focus. */
export function isTyping(event: KeyboardEvent): boolean {
  // A field selects its text itself: by way of the core, the next letter could come before the selection.
  if (isTextField(event.composedPath()[0]) && matches('CmdOrCtrl+A', event, event.metaKey)) return true
  if (event.ctrlKey || event.metaKey || event.altKey || /^F\d+$/.test(event.key)) return false
  return isKeyTaken(event)
}
