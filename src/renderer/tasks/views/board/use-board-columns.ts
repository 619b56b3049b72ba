/*
 * Works out the order of a board's columns and turns the actions of a column head into status
 * edits. A new order shows at once from local state while the edit runs, and gives way when the
 * data's order changes or the edit fails. The step and the pointer's carry both end in `move`,
 * which saves through `editing.change` and hands it an undo with the order from before. Edits need
 * a board of one list, so without a `listId` none is sent.
 */
import { useState } from 'react'
import type { StatusChange } from '../../../../bridge/tasks/task-bulk'
import type { BoardColumn, BoardViewData } from '../../../../bridge/tasks/task-view'
import { useLatest } from '../../../shared/use-latest'
import { type ColumnSide, movedColumnOrder } from '../../controls/list-layout'
import { STATUS_EDIT_COPY } from '../../statuses/status-copy'
import { groupStatusEdits, type StatusEditing } from '../../statuses/use-status-edits'

/** `against` is the data's order when it was asked for. A read that brings another ends it. */
type AskedOrder = { readonly order: readonly string[]; readonly against: string }
type Landing = { readonly key: string; readonly side: ColumnSide }

export type BoardColumns = ReturnType<typeof useBoardColumns>
export type ColumnHead = ReturnType<BoardColumns['head']>

/** Which columns show in which order, and the changes of statuses that their heads offer. */
export function useBoardColumns(data: BoardViewData, editing: StatusEditing) {
  const [asked, setAsked] = useState<AskedOrder | null>(null)
  const [hidesEmpty, setHidesEmpty] = useState(false)
  const [isAdding, setAdding] = useState(false)
  const [landing, setLanding] = useState<Landing | null>(null)

  const { listId } = data.scope
  const oneListOff = listId === null ? STATUS_EDIT_COPY.columnsOneList : null
  // Holds the reason why edits are off, or null when they are on. `editing.unavailable` outranks
  // the missing list.
  const off = editing.unavailable ? STATUS_EDIT_COPY.needsNewer : oneListOff

  const keys = data.columns.map(({ status }) => status.key)
  const latestKeys = useLatest(keys.join())
  // Set during render, so React renders again with null before the old order reaches the screen.
  if (asked && asked.against !== keys.join()) setAsked(null)
  // An order brought back by undo may lack a newer column, which then goes last: asked b,a with
  // keys a,b,c gives b,a,c.
  const order = [...new Set([...(asked?.order ?? []), ...keys])]
  const ordered = order.flatMap((key) => data.columns.find(({ status }) => status.key === key) ?? [])
  const shown = hidesEmpty ? ordered.filter(({ total }) => total > 0) : ordered

  async function move({ status: { key, label } }: BoardColumn, target: Landing) {
    // Works on the full order, hidden empty columns included, so these keep a place in what is
    // saved.
    const next = movedColumnOrder(order, key, target.key, target.side)
    if (listId === null || next.join() === order.join()) return
    setAsked({ order: next, against: keys.join() })
    const followUp = {
      say: STATUS_EDIT_COPY.columnMoved(label || key),
      undo: { order },
      // Undo can run after later reads, so it notes the newest keys. With the old `keys` the next
      // render could drop the order at once.
      onUndo: () => setAsked({ order, against: latestKeys.current }),
      onUndoFailed: () => setAsked(null),
    }
    const { status } = await editing.change(listId, { order: next }, followUp)
    if (status !== 'ok') setAsked(null)
  }

  function head(column: BoardColumn) {
    const { key, label } = column.status
    return {
      off,
      rename: (name: string) => listId !== null && groupStatusEdits(editing, listId, key, label).onRename(name),
      addSection: () => setAdding(true),
      hideEmpty: () => setHidesEmpty(true),
      /** The side on which a carried column would land beside this one. */
      landing: landing?.key === key ? landing.side : null,
      /** Moves it past its neighbour, to the left with -1. */
      step(by: -1 | 1) {
        // Neighbours count among the shown columns, so a step jumps hidden ones. Past either end
        // there is none, and nothing moves.
        const neighbour = shown[shown.indexOf(column) + by]
        if (neighbour) void move(column, { key: neighbour.status.key, side: by < 0 ? 'before' : 'after' })
      },
      /** `x` is the pointer's, and null for a carry that was cancelled. */
      carry(x: number | null, isDone: boolean) {
        const found = x === null ? null : landingAt(x)
        const target = found?.key === key ? null : found
        setLanding((now) => {
          const next = isDone ? null : target
          // Returning the old object when nothing changed lets React skip a render while the
          // pointer moves.
          return now?.key === next?.key && now?.side === next?.side ? now : next
        })
        if (isDone && target) void move(column, target)
      },
    }
  }

  function onAdd(label: string) {
    const change: StatusChange = { add: { label, color: 'default' } }
    if (listId !== null) void editing.change(listId, change, { say: STATUS_EDIT_COPY.columnAdded(label) })
  }

  return {
    shown,
    hiddenEmpty: ordered.length - shown.length,
    showEmpty: () => setHidesEmpty(false),
    head,
    add: { open: isAdding && off === null, off, onAdd, onOpen: () => setAdding(true), onClose: () => setAdding(false) },
  }
}

function landingAt(x: number): Landing | null {
  for (const element of document.querySelectorAll<HTMLElement>('[data-board-scroll] [data-column-key]')) {
    const { left, right } = element.getBoundingClientRect()
    const key = element.dataset.columnKey
    // With edges at 100 and 300, x 199 gives before and x 200 gives after.
    if (key && x >= left && x <= right) return { key, side: x < (left + right) / 2 ? 'before' : 'after' }
  }
  return null
}
