/*
 * Checks each kind of drag with a pointer that goes past the screen's edges or past the opposite
 * corner.
 */
import { expect, test } from 'vitest'
import { type Drag, dragged } from './dragged'

const start = { x: 100, y: 100, width: 200, height: 100 }

// In the last row the fixed corner is (300, 200); the pointer crosses it to (350, 260), which
// leaves 50 by 60.
test.each<[Drag, number, number, number[]]>([
  [{ kind: 'draw', from: { x: 100, y: 100 } }, -50, 900, [0, 100, 100, 400]],
  [{ kind: 'move', from: { x: 150, y: 150 }, start }, 5000, -50, [800, 0, 200, 100]],
  [{ kind: 'corner', corner: 'top-left', start }, 350, 260, [300, 200, 50, 60]],
])('%o to %i, %i stays on the screen', (drag, toX, toY, [x, y, width, height]) => {
  expect(dragged(drag, { x: toX, y: toY }, { width: 1000, height: 500 })).toEqual({ x, y, width, height })
})
