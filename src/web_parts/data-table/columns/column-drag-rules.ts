// How a dragged column finds its place, by pointer and by key, and how the cells make way for it.
import {
  type Announcements,
  type CollisionDetection,
  closestCenter,
  type KeyboardCoordinateGetter,
} from '@dnd-kit/core'
import type { SortingStrategy } from '@dnd-kit/sortable'
import { useLayoutEffect } from 'react'
import { clamp } from '../../../bridge/clamp'
import { revealTarget, useDragSensors } from '../../../renderer/shared/drag/use-drag-sensors'
import { COLUMN_DRAG_COPY } from './column-drag-copy'
import { isWall } from './column-order'
import { usePageStyle } from './use-page-style'

/**
 * Up and Down are listed with 0 so that they are swallowed during a drag instead of scrolling the
 * page. A key that isn't listed is left alone.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowLeft: -1, ArrowUp: 0, ArrowDown: 0 }
/**
 * Carries the drag's scope on the table, so that the page style below reaches this table and no
 * other.
 */
const DRAG_TABLE = 'data-column-drag'

/** The keys of a column's band, in their order. */
type BandOf = (key: string) => readonly string[]
/** Where the arrow keys have taken the column. Null in a drag by pointer. */
type Seat = { current: string | null }

/**
 * The name is the link between header and body: header cells set the property on the table, and
 * body cells inherit and read it.
 */
export const shiftProperty = (position: number) => `--column-shift-${position}`

/** Columns of different widths make way by the width of the dragged one. */
export const columnSortingStrategy: SortingStrategy = ({ rects, activeNodeRect, activeIndex, overIndex, index }) => {
  const dragged = rects[activeIndex] ?? activeNodeRect
  if (!dragged) return null
  const shift = (x: number) => ({ x, y: 0, scaleX: 1, scaleY: 1 })
  if (index === activeIndex) {
    const target = rects[overIndex]
    if (!target) return null
    const isRight = activeIndex < overIndex
    // To the right the right edges meet, to the left the left ones. A column at 100 with width 50
    // over a target at 300 with width 120 moves by 300 + 120 - 100 - 50 = 270, and so ends at 420
    // like the target.
    return shift(isRight ? target.left + target.width - dragged.left - dragged.width : target.left - dragged.left)
  }
  // From index 1 to 3, columns 2 and 3 step left by the dragged width. Columns outside the range
  // stay.
  if (index > activeIndex && index <= overIndex) return shift(-dragged.width)
  if (index < activeIndex && index >= overIndex) return shift(dragged.width)
  return null
}

/**
 * Only columns of the dragged one's band are candidates, so a column beyond a wall can't become
 * the target however near it is. At most one collision is returned.
 */
export function bandCollision(bandOf: BandOf, seat: Seat): CollisionDetection {
  return (args) => {
    const band = bandOf(String(args.active.id))
    const candidates = args.droppableContainers.filter(({ id }) => band.includes(String(id)))
    // A seat set by the arrow keys wins over distance, since the moving box may not have reached
    // it yet. With a null seat nothing matches, and the closest centre is taken.
    const pinned = candidates.find(({ id }) => id === seat.current)
    if (pinned) return [{ id: pinned.id, data: { droppableContainer: pinned } }]
    return closestCenter({ ...args, droppableContainers: candidates }).slice(0, 1)
  }
}

function columnKeyboardCoordinates(bandOf: BandOf, seat: Seat): KeyboardCoordinateGetter {
  return (event, { active, context, currentCoordinates }) => {
    const step = KEY_STEPS[event.code]
    if (step === undefined) return
    event.preventDefault()
    if (step === 0) return
    const band = bandOf(String(active))
    // Counts from the seat, not from `over`, so that a second quick press goes on from where the
    // first one led.
    const at = band.indexOf(seat.current ?? String(context.over?.id ?? active))
    // At the end of a band the column stays: with three keys, a step right from 2 gives 3, held to
    // 2.
    const next = band[clamp(at + step, 0, band.length - 1)]
    if (next === undefined) return
    // Set before the box is looked up, so the drop still lands here when there is no box to travel
    // to.
    seat.current = next
    const box = revealTarget(context, next)
    const { collisionRect } = context
    if (!box || !collisionRect) return currentCoordinates
    // The distance between centres: a target centred on 350 and a moving box centred on 150 give
    // 200.
    const travel = box.left + box.width / 2 - (collisionRect.left + collisionRect.width / 2)
    return { ...currentCoordinates, x: currentCoordinates.x + travel }
  }
}

/**
 * Pass the same `bandOf` and `seat` here as to `bandCollision`, or keys and collisions will
 * disagree about the target.
 */
export function useColumnDragSensors(bandOf: BandOf, seat: Seat) {
  return useDragSensors(columnKeyboardCoordinates(bandOf, seat)).sensors
}

type Lookups = {
  readonly nameOf: (key: string) => string
  /** From 1. */
  readonly positionOf: (key: string) => number
  readonly count: () => number
  readonly hasLeftHome: () => boolean
}

export function columnDragAnnouncements({ nameOf, positionOf, count, hasLeftHome }: Lookups): Announcements {
  type Say = (name: string, position: number, count: number) => string
  const tell = (say: Say, key: string, at = key) => say(nameOf(key), positionOf(at), count())
  return {
    onDragStart: ({ active }) => tell(COLUMN_DRAG_COPY.pickedUp, String(active.id)),
    onDragOver({ active, over }) {
      // Over its own column nothing is said until the column has been elsewhere.
      if (!over || (over.id === active.id && !hasLeftHome())) return undefined
      return tell(COLUMN_DRAG_COPY.moved, String(active.id), String(over.id))
    },
    // Over nothing, the undefined makes `tell` fall back to the column's own position.
    onDragEnd: ({ active, over }) =>
      tell(COLUMN_DRAG_COPY.dropped, String(active.id), over ? String(over.id) : undefined),
    onDragCancel: ({ active }) => tell(COLUMN_DRAG_COPY.cancelled, String(active.id)),
  }
}

type ShiftOptions = {
  readonly table: HTMLElement | null
  readonly draggedKey: string | null
  readonly columns: readonly { readonly key: string; readonly reorderable?: boolean }[]
  readonly selectable: boolean
  readonly scope: string
}

/** Cells under the header follow its cells without being rendered again: only properties of the table change. */
export function useColumnBodyShift({ table, draggedKey, columns, selectable, scope }: ShiftOptions) {
  useLayoutEffect(() => {
    if (!table) return
    table.setAttribute(DRAG_TABLE, scope)
    return () => {
      table.removeAttribute(DRAG_TABLE)
      // The style list is live and shrinks as properties are removed, so the loop runs over a
      // copy.
      for (const property of [...table.style]) {
        if (property.startsWith(shiftProperty(0).slice(0, -1))) table.style.removeProperty(property)
      }
    }
  }, [table, scope])

  // Walls get no rule, as they never shift. For A, a wall and B in a selectable table, the
  // positions are 2 and 4.
  const positions = columns.flatMap((column, index) => (isWall(column) ? [] : [cellPosition(index, selectable)]))
  const dragged = columns.findIndex(({ key }) => key === draggedKey)
  usePageStyle(dragged < 0 ? null : columnShiftCss(scope, positions, cellPosition(dragged, selectable)))
}

/** A column's place among the cells of a row, from 1. */
export const cellPosition = (index: number, selectable: boolean) => index + (selectable ? 2 : 1)

function columnShiftCss(scope: string, positions: readonly number[], dragged: number): string {
  // Cells with a `colspan` are left out, because their place in the row doesn't stand for one
  // column.
  const cell = (position: number) =>
    `table[${DRAG_TABLE}="${scope}"] > :is(tbody, tfoot) > tr > :nth-child(${position}):not([colspan])`
  // The `0px` holds a cell still while its header cell has set no shift.
  const shifts = positions.map(
    (position) => `${cell(position)} { transform: translateX(var(${shiftProperty(position)}, 0px)); }`,
  )
  const all = positions.map(cell).join(', ')
  const motion = `@media (prefers-reduced-motion: no-preference) { ${all} { transition: transform 200ms ease; } }`
  return [...shifts, all && motion, `${cell(dragged)} { opacity: 0.4; }`].join('\n')
}
