/** About as long as a press that is on its way takes to arrive. */
const HOLD_MS = 400

/**
 * For what comes by itself, or moves others: for a moment it takes no clicks, since they were meant for what stood there
 * before. The keyboard isn't held. As a `ref`, it holds what has just been mounted.
 */
export function holdPresses(element: Element | null) {
  element?.animate?.({ pointerEvents: ['none', 'none'] }, HOLD_MS) // Unit tests run without it.
}
