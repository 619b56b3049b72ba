// Where a dragged card lands in its column, and what a screen reader says about it.
import type { NeighbourPlace } from '../../../bridge/tasks/task-change'

export type CardLanding = {
  readonly title: string
  readonly fromColumnKey: string
  /** Null when the card is over no column. */
  readonly overColumnKey: string | null
  /** `next` is the title of the card that it would land next to. */
  readonly place: { readonly side: 'above' | 'below'; readonly next: string } | null
}
type ColumnName = (columnKey: string) => string

export const pickedUp = (title: string) => `Picked up ${title}.`
export const cancelled = (title: string) => `Moving ${title} was cancelled.`

/** An unchanged copy when the task or its anchor isn't there. */
export function placeIn<Item extends { readonly id: string }>(
  tasks: readonly Item[],
  taskId: string,
  place: NeighbourPlace,
): Item[] {
  const moving = tasks.find(({ id }) => id === taskId)
  const others = tasks.filter(({ id }) => id !== taskId)
  const isBefore = 'beforeId' in place
  const anchorAt = others.findIndex(({ id }) => id === (isBefore ? place.beforeId : place.afterId))
  if (!moving || anchorAt < 0) return [...tasks]
  return others.toSpliced(isBefore ? anchorAt : anchorAt + 1, 0, moving)
}

/**
 * The place to save, or null when the drop changes nothing. It is judged from `shown`, the order at pickup, because
 * that is what the board shows while the card is held. `now` is the order after any read since.
 */
export function dropPlace(
  shown: readonly string[],
  now: readonly string[],
  taskId: string,
  overId: string,
): NeighbourPlace | null {
  const [from, to] = [shown.indexOf(taskId), shown.indexOf(overId)]
  if (from < 0 || to < 0 || from === to) return null
  const place = from < to ? { afterId: overId } : { beforeId: overId }
  const cards = now.map((id) => ({ id }))
  return placeIn(cards, taskId, place).some(({ id }, index) => id !== now[index]) ? place : null
}

export function targetAnnouncement(landing: CardLanding, columnName: ColumnName): string {
  const { title, fromColumnKey, overColumnKey, place } = landing
  if (overColumnKey === null) return `${title} can’t be dropped here.`
  if (overColumnKey !== fromColumnKey) return `${title} will go to ${columnName(overColumnKey)}.`
  return place ? `${title} will go ${place.side} ${place.next}.` : `${title} will stay in ${columnName(overColumnKey)}.`
}

export function dropAnnouncement(landing: CardLanding, columnName: ColumnName): string {
  const { title, fromColumnKey, overColumnKey, place } = landing
  if (overColumnKey === fromColumnKey && place) return `${title} dropped ${place.side} ${place.next}.`
  if (overColumnKey === null || overColumnKey === fromColumnKey) return `${title} was not moved.`
  return `${title} dropped in ${columnName(overColumnKey)}.`
}
