import { useMemo } from 'react'
import { isTypingTarget } from '../../shared/undo-key'
import { useWindowKeyDown } from '../../shared/use-window-key-down'
import { usePlaceState } from '../data/use-place-state'

/** `ids` are in the order in which they were ticked. A range runs from `anchor`, the task that was ticked last. */
type Selected = { readonly ids: ReadonlySet<string>; readonly anchor: string | null }
type ShownIds = Pick<ReadonlySet<string>, 'has'>

const NOTHING: Selected = { ids: new Set(), anchor: null }

export type HeldSelection = ReturnType<typeof useHeldSelection>

/** What is ticked in a place. Held above the views, it outlives a look at another tab. */
export const useHeldSelection = (place: string | null) => usePlaceState(place, NOTHING)

export type TaskSelection = ReturnType<typeof useTaskSelection>

/**
 * The ticked tasks of one place. Those that aren't among `shown` are unticked for good; null keeps all. The functions
 * that change it keep their identity within a place.
 */
export function useTaskSelection([{ ids }, update]: HeldSelection, shown: ShownIds | null) {
  if (shown && [...ids].some((id) => !shown.has(id))) update((now) => onlyShown(now, shown))

  const changes = useMemo(
    () => ({
      toggle: (taskId: string) =>
        update((now) => ({ ids: withIds(now, [taskId], !now.ids.has(taskId)), anchor: taskId })),
      /** Ticks the range that ends at this task, along `order`. */
      extend: (taskId: string, order: readonly string[]) =>
        update((now) => ({ ids: withIds(now, rangeOf(order, now.anchor, taskId), true), anchor: taskId })),
      setMany: (taskIds: readonly string[], on: boolean) =>
        update((now) => ({ ...now, ids: withIds(now, taskIds, on) })),
      clear: () => update(() => NOTHING),
    }),
    [update],
  )
  return useMemo(() => ({ ids, count: ids.size, has: (taskId: string) => ids.has(taskId), ...changes }), [ids, changes])
}

/** It listens on the window, so that a drag, a menu or a panel has had the key before. */
export function useClearSelectionOnEscape({ count, clear }: Pick<TaskSelection, 'count' | 'clear'>) {
  useWindowKeyDown((event) => {
    if (event.key !== 'Escape' || count === 0 || event.defaultPrevented) return
    if (!isTypingTarget(event.target) && !document.querySelector('dialog[open]')) clear()
  })
}

function onlyShown({ ids, anchor }: Selected, shown: ShownIds): Selected {
  const kept = new Set([...ids].filter((id) => shown.has(id)))
  return { ids: kept, anchor: anchor !== null && kept.has(anchor) ? anchor : null }
}

function withIds({ ids }: Selected, changed: readonly string[], on: boolean): ReadonlySet<string> {
  const next = new Set(ids)
  for (const id of changed) {
    if (on) next.add(id)
    else next.delete(id)
  }
  return next
}

function rangeOf(order: readonly string[], anchor: string | null, taskId: string): readonly string[] {
  const [from, to] = [anchor === null ? -1 : order.indexOf(anchor), order.indexOf(taskId)]
  return from < 0 || to < 0 ? [taskId] : order.slice(Math.min(from, to), Math.max(from, to) + 1)
}
