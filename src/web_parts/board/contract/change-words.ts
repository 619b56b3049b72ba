/** How every change of a figure is shown, and what a screen reader says for it. */
export const CHANGE_ARROW = { up: '▲', down: '▼', flat: '→' }
export const CHANGE_WORD = { up: 'up', down: 'down', flat: 'no change' }
