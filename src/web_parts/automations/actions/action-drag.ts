// Where a dragged action lands, and what a screen reader says of it.
import type { Announcements, UniqueIdentifier } from '@dnd-kit/core'
import { ACTION_OPTIONS, stepLabel } from '../catalogue/automation-catalog'
import type { ActionRow } from './use-action-rows'

export const ACTION_REORDER_ROLE_DESCRIPTION = 'sortable action'
export const ACTION_REORDER_HINT = 'Drag to reorder'
export const ACTION_DRAG_SCREEN_READER_INSTRUCTIONS =
  'To reorder an action, press Space, move it with the up and down arrow keys, and press Space again to drop it. Press Escape to cancel.'
const ACTION_DRAG_GONE = 'The action was removed, so the move was cancelled.'
export const actionReorderLabel = (position: number) => `Reorder action ${position}`

/** The keys that a grip keeps to itself while nothing is dragged. */
export const KEPT_AT_REST: readonly string[] = ['Space', 'Enter', 'ArrowUp', 'ArrowDown']

const KEY_STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 }

type Box = { readonly left: number; readonly right: number; readonly top: number; readonly height: number }
type Point = { readonly x: number; readonly y: number }
type RowBox = { readonly id: string; readonly box: Box }

const middleOf = ({ top, height }: Box) => top + height / 2

type CollisionInput = {
  /** The row on which a keyboard drag has put the action. */
  readonly seat: string | null
  readonly pointer: Point | null
  readonly card: Box
  readonly rows: readonly RowBox[]
}

/** The row that the dragged action would take the place of, or null. */
export function actionCollisionAt({ seat, pointer, card, rows }: CollisionInput): string | null {
  const closestTo = (y: number) =>
    rows.toSorted((one, other) => Math.abs(middleOf(one.box) - y) - Math.abs(middleOf(other.box) - y))[0]?.id ?? null
  if (seat !== null) return rows.some(({ id }) => id === seat) ? seat : closestTo(middleOf(card))
  if (!pointer) return null
  const isBeside =
    pointer.x < Math.min(...rows.map(({ box }) => box.left)) ||
    pointer.x > Math.max(...rows.map(({ box }) => box.right))
  return isBeside ? null : closestTo(middleOf(card))
}

type KeyStepInput = {
  readonly event: Pick<KeyboardEvent, 'code' | 'preventDefault'>
  readonly boxOf: (id: string) => Box | undefined
  readonly card: Box | null
  readonly position: Point
  readonly seat: string | null
  readonly rowIds: readonly string[]
}

/** Where an arrow key puts the action. Null when it stays. */
export function actionKeyboardStep(input: KeyStepInput): { readonly seat: string; readonly position: Point } | null {
  const { event, boxOf, card, position, seat, rowIds } = input
  const by = KEY_STEPS[event.code]
  if (!by || seat === null) return null
  event.preventDefault()
  const at = rowIds.indexOf(seat)
  const next = at < 0 ? undefined : rowIds[at + by]
  if (next === undefined) return null
  const box = boxOf(next)
  return {
    seat: next,
    position: card && box ? { ...position, y: position.y + middleOf(box) - middleOf(card) } : position,
  }
}

type DragState = {
  readonly rows: () => readonly ActionRow[]
  /** Where the action would land now. The kit's own `over` is a moment late for a quick drop. */
  readonly target: () => UniqueIdentifier | null
  /** Tells whether the drag has been over another row, and notes it. */
  readonly leaveHome: (isElsewhere: boolean) => boolean
}

export function actionDragAnnouncements({ rows, target, leaveHome }: DragState): Announcements {
  const placeOf = (id: UniqueIdentifier) => {
    const all = rows()
    const at = all.findIndex((row) => row.id === id)
    return {
      position: at + 1,
      count: all.length,
      name: all[at] ? stepLabel(ACTION_OPTIONS, all[at].step.key) : 'Action',
    }
  }
  return {
    onDragStart({ active }) {
      const { position, count, name } = placeOf(active.id)
      return `Picked up action ${position} of ${count}, ${name}.`
    },
    onDragOver({ active, over }) {
      const isElsewhere = over !== null && over.id !== active.id
      if (!leaveHome(isElsewhere) || !over) return
      const [{ position: own, name, count }, { position }] = [placeOf(active.id), placeOf(over.id)]
      return own && position ? `${name} moved to position ${position} of ${count}.` : undefined
    },
    onDragEnd({ active }) {
      const { position: own, name, count } = placeOf(active.id)
      if (!own) return ACTION_DRAG_GONE
      const over = target()
      const position = over !== null && over !== active.id ? placeOf(over).position : 0
      return position
        ? `${name} dropped at position ${position} of ${count}.`
        : `${name} dropped back at position ${own} of ${count}.`
    },
    onDragCancel({ active }) {
      const { position, name, count } = placeOf(active.id)
      return position ? `Moving ${name} cancelled, back at position ${position} of ${count}.` : ACTION_DRAG_GONE
    },
  }
}
