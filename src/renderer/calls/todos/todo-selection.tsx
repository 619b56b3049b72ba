/*
 * Keeps the ticks of the to-do rows and derives from them what is selected. The panel builds a map
 * from key to block, useTodoSelection compares its ticks with it on each render, and the context
 * carries the result to the tick box of each row.
 */
import { createContext, useContext, useState } from 'react'
import { TickBox } from '../../shared/fields/tick-box'
import type { ReviewItem } from '../review/review-items'
import type { ReviewKind } from '../review/review-kinds'
import { selectTodoLabel } from './todos-copy'

/**
 * Sets both the order of the rows and which blocks have rows at all.
 */
const BLOCKS = ['pending', 'approved', 'raised'] as const

/** The block of each to-do, by its key. */
type TodoBlocks = ReadonlyMap<string, (typeof BLOCKS)[number]>

export type TodoSelection = {
  readonly selected: ReadonlySet<string>
  readonly state: 'none' | 'some' | 'all'
  readonly toggle: (key: string) => void
  readonly toggleAll: () => void
}

export const TodoSelectionContext = createContext<TodoSelection | null>(null)

/** In the order of the screen. Rejected and failed to-dos have no row. */
export function displayedTodos(kind: ReviewKind): ReviewItem[] {
  return BLOCKS.flatMap((block) => kind[block])
}

export function todoBlocks(kind: ReviewKind): TodoBlocks {
  return new Map(BLOCKS.flatMap((block) => kind[block].map(({ key }) => [key, block] as const)))
}

/** A tick remembers the block it was made in, so a to-do that moves to another block loses it. */
export function useTodoSelection(blocks: TodoBlocks): TodoSelection {
  const [ticks, setTicks] = useState<TodoBlocks>(new Map())
  // A to-do ticked as pending and since approved has "approved" in blocks, so its old tick no
  // longer matches and it isn't selected.
  const selected = new Set([...ticks].filter(([key, block]) => blocks.get(key) === block).map(([key]) => key))
  const state = selectAllState(selected.size, blocks.size)
  return {
    selected,
    state,
    toggle(key) {
      const next = new Map(ticks)
      const block = blocks.get(key)
      // An outdated tick counts as unticked, so a press records the present block. A key without a
      // block can only be removed.
      if (block && !selected.has(key)) next.set(key, block)
      else next.delete(key)
      setTicks(next)
    },
    toggleAll: () => setTicks(state === 'all' ? new Map() : blocks),
  }
}

function selectAllState(selectedCount: number, displayedCount: number): TodoSelection['state'] {
  // Comes first, so that an empty panel is "none" although 0 equals 0.
  if (selectedCount === 0) return 'none'
  return selectedCount === displayedCount ? 'all' : 'some'
}

export function TodoBox({ item: { key, text } }: { readonly item: ReviewItem }) {
  const selection = useContext(TodoSelectionContext)
  if (!selection) return null
  return (
    <TickBox
      aria-label={selectTodoLabel(text)}
      checked={selection.selected.has(key)}
      onChange={() => selection.toggle(key)}
    />
  )
}
