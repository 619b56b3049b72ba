// Dragging tasks from a view onto a list in the tree. The view calls `track` on each move, `current` at the drop and
// `end` afterwards, and moves the tasks itself. The tree only marks the row.

import { createContext, useContext, useSyncExternalStore } from 'react'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import { taskCount } from '../common/task-labels'

const DROP_LIST_ATTRIBUTE = 'data-drop-list'

const moveToList = (count: number, listName: string) => `Move ${taskCount(count)} to ${listName}`

type Point = { readonly x: number; readonly y: number }
export type TreeDropHover = { readonly listId: string; readonly name: string; readonly count: number }

export const TreeDropContext = createContext<ReturnType<typeof createTreeDrop> | null>(null)

export const useTreeDrop = () => useContext(TreeDropContext)

export function createTreeDrop() {
  const state = createSnapshot<{ readonly hover: TreeDropHover | null }>({ hover: null })
  const current = () => state.get().hover

  function set(next: TreeDropHover | null) {
    const hover = current()
    if (next?.listId !== hover?.listId || next?.count !== hover?.count) state.change({ hover: next })
  }

  return {
    /** `point` is in window coordinates, `count` the number of carried tasks. */
    track(point: Point | null, count: number) {
      const list = point && listAt(point)
      set(list && { ...list, count })
      return current()
    },
    end: () => set(null),
    current,
    subscribe: state.subscribe,
  }
}

const subscribeToNothing = () => () => {}

/** Whether the carried tasks are over a list of the tree, whose tip names it. */
export function useIsOverTree(): boolean {
  const store = useTreeDrop()
  return useSyncExternalStore(store?.subscribe ?? subscribeToNothing, () => !!store?.current())
}

/** For every row of the tree. One that is no list passes null. */
export function useTreeDropRow(listId: string | null) {
  const store = useTreeDrop()
  // Only the row under the pointer sees a change, so only it renders.
  const hover = useSyncExternalStore(store?.subscribe ?? subscribeToNothing, () => {
    const current = store?.current()
    return current?.listId === listId ? current : null
  })
  return {
    attributes: { [DROP_LIST_ATTRIBUTE]: listId ?? undefined },
    over: hover !== null,
    tip: hover && moveToList(hover.count, hover.name),
  }
}

function listAt(point: Point) {
  const row = rowAt(point, DROP_LIST_ATTRIBUTE)
  const listId = row?.getAttribute(DROP_LIST_ATTRIBUTE)
  return row && listId ? { listId, name: row.getAttribute('aria-label') ?? row.textContent.trim() } : null
}

/** The topmost element with this attribute under a point, also beneath what is being dragged. */
export function rowAt({ x, y }: Point, attribute: string): Element | null {
  for (const element of document.elementsFromPoint?.(x, y) ?? []) {
    const row = element.closest(`[${attribute}]`)
    if (row) return row
  }
  return null
}
