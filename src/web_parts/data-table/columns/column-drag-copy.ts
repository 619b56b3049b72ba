/**
 * Holds the words for a column's grip and for what a screen reader is told during a drag.
 * Positions go in as they are given, so callers must count from 1: `at(2, 5)` reads "column 2 of
 * 5".
 */
const at = (position: number, count: number) => `column ${position} of ${count}`

export const COLUMN_DRAG_COPY = {
  grip: (name: string) => `Move column ${name}`,
  hint: 'Drag to move, or press Space',
  instructions:
    'Press Space to pick up the column. Left and Right choose its place. Press Space or Enter to drop it, or Escape to cancel.',
  pickedUp: (name: string, position: number, count: number) => `Picked up ${name}, ${at(position, count)}.`,
  moved: (name: string, position: number, count: number) => `${name} will be ${at(position, count)}.`,
  dropped: (name: string, position: number, count: number) => `${name} is ${at(position, count)}.`,
  cancelled: (name: string, position: number, count: number) =>
    `Moving ${name} was cancelled. It is ${at(position, count)}.`,
}
