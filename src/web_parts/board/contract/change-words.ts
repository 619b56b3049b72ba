export type ChangeDirection = 'up' | 'down' | 'flat'

/** How every change of a figure is shown, and what a screen reader says for it. */
export const CHANGE_ARROW: Readonly<Record<ChangeDirection, string>> = { up: '▲', down: '▼', flat: '→' }
export const CHANGE_WORD: Readonly<Record<ChangeDirection, string>> = { up: 'up', down: 'down', flat: 'no change' }
