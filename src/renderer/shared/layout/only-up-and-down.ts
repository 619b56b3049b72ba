import type { Modifier } from '@dnd-kit/core'

/** Keeps a dragged row in its column. */
export const onlyUpAndDown: Modifier = ({ transform }) => ({ ...transform, x: 0 })
