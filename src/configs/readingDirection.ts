/** Arabic runs from right to left, and with it the program's panes, menus and dialogs. */
export const isRightToLeft = (): boolean => document.documentElement.dir === 'rtl'

const OPPOSITE: Partial<Record<string, string>> = { ArrowLeft: 'ArrowRight', ArrowRight: 'ArrowLeft' }

/** The pressed key as a reader from left to right would have pressed it: ArrowRight leads on. */
export const readingKey = ({ key }: KeyboardEvent): string => (isRightToLeft() && OPPOSITE[key]) || key
