// What a held card points at: by the pointer, or by the arrow keys.
import {
  type CollisionDetection,
  closestCenter,
  type KeyboardCoordinateGetter,
  type SensorContext,
  type UniqueIdentifier,
} from '@dnd-kit/core'
import { useRef } from 'react'
import type { BoardColumn } from '../../../../bridge/tasks/task-view'
import { type Point, revealTarget, underPointer, useDragSensors } from '../../../shared/drag/use-drag-sensors'

/**
 * Cards and columns share the kit's one space of ids, so the prefix tells them apart: 'card:7'
 * gives task id '7' and, read as a column, null.
 */
const CARD = 'card:'
const COLUMN = 'column:'
const CARD_STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 }
const COLUMN_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

export const cardDragId = (taskId: string) => CARD + taskId
export const columnDropId = (statusKey: string) => COLUMN + statusKey
export const taskIdOf = (id: UniqueIdentifier | undefined) => after(CARD, id)
export const columnKeyOf = (id: UniqueIdentifier | undefined) => after(COLUMN, id)

function after(prefix: string, id: UniqueIdentifier | undefined): string | null {
  return typeof id === 'string' && id.startsWith(prefix) ? id.slice(prefix.length) : null
}

type CardInColumn = { readonly taskId: string; readonly columnKey: string }
/** It has a card only in the held card's own column. */
type KeyTarget = { readonly taskId: string | null; readonly columnKey: string }

/** `columns` are those that show, in their order. */
export function useBoardDragSensors(columns: readonly BoardColumn[]) {
  // Refs, so that the key handler and the collision test see a change before the next render.
  // `held` is where the card was picked up, and `target` stays null in a drag by pointer.
  const held = useRef<CardInColumn | null>(null)
  const target = useRef<KeyTarget | null>(null)

  const step: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
    const [cardStep, columnStep] = [CARD_STEPS[event.code], COLUMN_STEPS[event.code]]
    if (!target.current || !(cardStep || columnStep)) return
    event.preventDefault()
    if (cardStep) return stepCard(target.current, cardStep, context, currentCoordinates)
    return stepColumn(target.current, columnStep ?? 0, context, currentCoordinates)
  }

  function stepCard({ taskId, columnKey }: KeyTarget, by: number, context: SensorContext, { x }: Point) {
    const cards = columns.find(({ status }) => status.key === columnKey)?.tasks ?? []
    const index = cards.findIndex(({ id }) => id === taskId)
    // With no card in the target the index is -1, and a step down would land on the first card
    // without this guard. Past either end `cards` gives undefined, and the target stays.
    const next = index < 0 ? undefined : cards[index + by]
    const box = next && revealTarget(context, cardDragId(next.id))
    if (!next || !box) return
    target.current = { taskId: next.id, columnKey }
    return { x, y: box.top }
  }

  function stepColumn({ columnKey }: KeyTarget, by: number, context: SensorContext, { y }: Point) {
    const takesCard = (key: string) => context.droppableContainers.get(columnDropId(key))?.disabled === false
    // The current column stays in even when it takes no card, or indexOf would give -1 and the
    // place would be lost.
    const keys = columns.map(({ status }) => status.key).filter((key) => key === columnKey || takesCard(key))
    const next = keys[keys.indexOf(columnKey) + by]
    const box = next === undefined ? undefined : revealTarget(context, columnDropId(next))
    if (next === undefined || !box) return
    // Back in its own column the target is the held card again, so up and down count from its old
    // place.
    target.current = next === held.current?.columnKey ? held.current : { taskId: null, columnKey: next }
    // Centres the card across the column: a column at 300 that is 280 wide, with a card of 260,
    // gives x 310.
    return { x: box.left + (box.width - (context.collisionRect?.width ?? 0)) / 2, y }
  }

  const collisionDetection: CollisionDetection = (args) => {
    if (target.current) {
      const { taskId, columnKey } = target.current
      // By keyboard the chosen target is the answer, whatever lies under the moved card.
      return [{ id: taskId === null ? columnDropId(columnKey) : cardDragId(taskId) }]
    }
    const column = underPointer(args).find(({ id }) => columnKeyOf(id) !== null)
    if (!column) return []
    // Another column takes the card as a whole. Only the card's own column looks for a place among
    // its cards.
    if (columnKeyOf(column.id) !== held.current?.columnKey) return [column]
    // Relies on the column's sortable context having the column's drop id as its own id.
    const cards = args.droppableContainers.filter(({ data }) => data.current?.sortable?.containerId === column.id)
    return [closestCenter({ ...args, droppableContainers: cards })[0] ?? column]
  }

  return {
    ...useDragSensors(step),
    collisionDetection,
    // By keyboard the target starts at the card itself, so the first arrow counts from there.
    begin(card: CardInColumn, byKeyboard: boolean) {
      held.current = card
      target.current = byKeyboard ? card : null
    },
    clear() {
      held.current = null
      target.current = null
    },
  }
}
