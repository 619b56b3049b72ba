import { defaultRangeExtractor, measureElement, observeElementRect, useVirtualizer } from '@tanstack/react-virtual'
import { type FocusEvent, useCallback, useLayoutEffect, useState } from 'react'

/** Drawn beyond each edge of what is seen, so that a fast scroll doesn't outrun the drawing. */
const OVERSCAN = 12

type VirtualItemsOptions<Item> = {
  /** A new list only when something changed: its heights are summed up anew. */
  items: readonly Item[]
  /** In pixels; a first guess for items that are measured. */
  sizeOf: (item: Item) => number
  /** Stays drawn wherever the list is scrolled: its menu is open, or it is being dragged. */
  heldKey?: string | null
}

/**
 * Draws the part of a long list that is near view, in whatever box around it scrolls. An item can be a row, a heading
 * or a row of cards. Each item's element carries `data-item-key`; the one that holds the focus stays drawn. Items whose
 * height is only known once they are drawn also take `ref={measure}` and `data-index`.
 */
export function useVirtualItems<Item extends { readonly key: string }>(options: VirtualItemsOptions<Item>) {
  const { items, sizeOf, heldKey } = options
  const [list, setList] = useState<HTMLElement | null>(null)
  const [listTop, setListTop] = useState(0)
  const [focusedKey, setFocusedKey] = useState<string | null>(null)
  const box = list && scrollBoxOf(list)

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>({
    count: items.length,
    getScrollElement: () => box,
    estimateSize: (index) => (items[index] ? sizeOf(items[index]) : 0),
    // The same function for the same items, or each scroll step would sum up all heights.
    getItemKey: useCallback((index: number) => items[index]?.key ?? index, [items]),
    overscan: OVERSCAN,
    scrollMargin: listTop,
    rangeExtractor: (range) => {
      const kept = items.flatMap(({ key }, index) => (key === focusedKey || key === heldKey ? index : []))
      return [...new Set([...defaultRangeExtractor(range), ...kept])].sort((a, b) => a - b)
    },
    observeElementRect: (instance, tell) =>
      observeElementRect(instance, (rect) => tell({ ...rect, height: rect.height || window.innerHeight })),
    // A hidden list measures nothing, and must not collapse.
    measureElement: (element, entry, instance) => {
      const index = instance.indexFromElement(element)
      return (
        measureElement(element, entry, instance) ||
        (instance.measurementsCache[index]?.size ?? instance.options.estimateSize(index))
      )
    },
  })

  // What stands above the list can change its height at any time, so its place is read with each drawing.
  useLayoutEffect(() => {
    if (!list || !box) return
    const top = pageTopOf(list) - pageTopOf(box)
    if (Math.abs(top - listTop) > 1) setListTop(top)
  })

  const virtualItems = virtualizer.getVirtualItems()
  const [first, last] = [virtualItems[0], virtualItems.at(-1)]
  return {
    listProps: {
      ref: setList,
      onFocus: ({ target }: FocusEvent<HTMLElement>) =>
        setFocusedKey(target.closest('[data-item-key]')?.getAttribute('data-item-key') ?? null),
      onBlur: () => setFocusedKey(null),
    },
    measure: virtualizer.measureElement,
    /** `gap` is the empty space above an item that stays drawn far from the others. */
    drawn: virtualItems.flatMap(({ index, start }, place) => {
      const item = items[index]
      const previous = virtualItems[place - 1]
      return item ? [{ item, index, gap: previous ? start - previous.end : 0 }] : []
    }),
    /** The heights that stand for what isn't drawn, above and below. */
    before: first ? first.start - listTop : 0,
    after: virtualizer.getTotalSize() - (last ? last.end - listTop : 0),
  }
}

function scrollBoxOf(list: HTMLElement): HTMLElement {
  for (let around = list.parentElement; around; around = around.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(around).overflowY)) return around
  }
  return document.documentElement
}

/** Where an element would stand if nothing were scrolled. */
function pageTopOf(element: HTMLElement): number {
  const parent = element.offsetParent
  return element.offsetTop + (parent instanceof HTMLElement ? pageTopOf(parent) : 0)
}
