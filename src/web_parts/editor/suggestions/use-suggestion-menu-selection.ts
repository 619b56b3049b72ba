import { type Ref, useImperativeHandle, useState } from 'react'
import type { SuggestionKeyHandle } from './suggestion-row'

const DEFAULT_SELECT_KEYS = ['Enter']

type Options<Item> = {
  /** A new list resets the selection, so keep it the same between renders. */
  readonly items: readonly Item[]
  readonly onSelect: (index: number) => void
  readonly handleRef: Ref<SuggestionKeyHandle> | undefined
  readonly selectKeys?: readonly string[]
  /** Who gets the arrow keys while there are no rows. */
  readonly arrowsWhenEmpty?: 'menu' | 'editor'
  /** While it stays the same, the row that the writer chose is found again, by `keyOf`, in a new list. */
  readonly listKey?: string
  readonly keyOf?: (item: Item) => string
  readonly needsChoice?: (item: Item) => boolean
}

/** `chosen` tells a row that the writer moved to from the first row, which is active by default. */
type Selection<Item> = { items: readonly Item[]; listKey: string | undefined; index: number; chosen: boolean }

/** The active row of a menu whose keys arrive through `handleRef`. `selectedIndex` is -1 while no row is active. */
export function useSuggestionMenuSelection<Item>(options: Options<Item>) {
  const { items, listKey, onSelect, needsChoice, selectKeys = DEFAULT_SELECT_KEYS, arrowsWhenEmpty = 'menu' } = options
  const [held, setHeld] = useState<Selection<Item>>({ items, listKey, index: 0, chosen: false })
  const selection = held.items === items ? held : carriedOver(held, options)
  if (selection !== held) setHeld(selection)

  function isActiveUnasked(index: number): boolean {
    const item = items[index]
    return item !== undefined && !needsChoice?.(item)
  }
  const selectedIndex = selection.chosen || isActiveUnasked(selection.index) ? selection.index : -1

  function onKeyDown(event: KeyboardEvent): boolean {
    const { key } = event
    if (key === 'ArrowDown' || key === 'ArrowUp') {
      if (items.length === 0) return arrowsWhenEmpty === 'menu'
      const step = key === 'ArrowDown' ? 1 : items.length - 1
      setHeld((now) => ({ ...now, index: (now.index + step) % items.length, chosen: true }))
      return true
    }
    if (key === 'Tab' && (event.shiftKey || event.ctrlKey || event.altKey || event.metaKey)) return false
    if (!selectKeys.includes(key) || selectedIndex < 0) return false
    onSelect(selectedIndex)
    return true
  }
  useImperativeHandle(options.handleRef, () => ({ onKeyDown }))

  function highlight(index: number) {
    const chosen = isActiveUnasked(index)
    if (index !== selection.index || chosen !== selection.chosen) setHeld({ ...selection, index, chosen })
  }

  return { selectedIndex, highlight }
}

function carriedOver<Item>(held: Selection<Item>, { items, listKey, keyOf }: Options<Item>): Selection<Item> {
  const row = held.chosen && listKey !== undefined && listKey === held.listKey ? held.items[held.index] : undefined
  const index = row !== undefined && keyOf ? items.findIndex((item) => keyOf(item) === keyOf(row)) : -1
  return { items, listKey, index: Math.max(index, 0), chosen: index >= 0 }
}
