import {
  defaultRangeExtractor,
  elementScroll,
  measureElement,
  observeElementRect,
  type Range,
  useVirtualizer,
  type VirtualizerOptions,
} from '@tanstack/react-virtual'
import { type FocusEvent, useCallback, useLayoutEffect, useRef, useState } from 'react'

/** Drawn beyond each edge of what is seen, so that a fast scroll doesn't outrun the drawing. */
const OVERSCAN = 12

/** A hidden list has no heights. It keeps those that it had, in a box as high as the window, or it would collapse. */
const HEIGHTS_ALSO_WHEN_HIDDEN = {
  observeElementRect: (instance, tell) =>
    observeElementRect(instance, (rect) => tell({ ...rect, height: rect.height || window.innerHeight })),
  measureElement(element, entry, instance) {
    const index = instance.indexFromElement(element)
    const known = instance.measurementsCache[index]?.size ?? instance.options.estimateSize(index)
    return measureElement(element, entry, instance) || known
  },
} satisfies Partial<VirtualizerOptions<HTMLElement, HTMLElement>>

type VirtualItemsOptions<Item> = {
  /** A new list only when something changed: its heights are summed up anew. */
  items: readonly Item[]
  /** In pixels; a first guess for items that are measured. A new function only for new guesses, as with `items`. */
  sizeOf: (item: Item) => number
  /** Stays drawn wherever the list is scrolled: its menu is open, or it is being dragged. */
  heldKey?: string | null
  /** The places of items that are drawn whenever this one is: the heading of its group. */
  renderWith?: (item: Item) => readonly number[]
  /** Items beyond each edge; fewer where each is large. */
  overscan?: number
  /** In pixels: what stands still over the upper edge of the box. */
  coveredTop?: number
}

/**
 * Draws the part of a long list that is near view, in whatever box around it scrolls. An item can be a row, a heading
 * or a row of cards. Each item's element carries `data-item-key`; the one that holds the focus stays drawn. Items whose
 * height is only known once they are drawn also take `ref={measure}` and `data-index`.
 */
export function useVirtualItems<Item extends { readonly key: string }>(options: VirtualItemsOptions<Item>) {
  const { items, sizeOf, heldKey, renderWith, overscan = OVERSCAN, coveredTop = 0 } = options
  const [list, setList] = useState<HTMLElement | null>(null)
  const [listTop, setListTop] = useState(0)
  const [focusedKey, setFocusedKey] = useState<string | null>(null)
  const box = list && scrollBoxOf(list)
  const ownScroll = useRef<ScrollPlace | null>(null)

  function placesToDraw(nearView: Range): number[] {
    const places = defaultRangeExtractor(nearView)
    for (const key of [focusedKey, heldKey]) {
      const place = key ? items.findIndex((item) => item.key === key) : -1
      if (place >= 0) places.push(place)
    }
    const companions = renderWith ? places.flatMap((place) => (items[place] ? renderWith(items[place]) : [])) : []
    return [...new Set([...places, ...companions])].sort((a, b) => a - b)
  }

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>({
    count: items.length,
    getScrollElement: () => box,
    estimateSize: (index) => (items[index] ? sizeOf(items[index]) : 0),
    // The same function for the same items, or each scroll step would sum up all heights.
    // biome-ignore lint/correctness/useExhaustiveDependencies: for new guesses they are summed up anew, too.
    getItemKey: useCallback((index: number) => items[index]?.key ?? index, [items, sizeOf]),
    overscan,
    scrollMargin: listTop,
    scrollPaddingStart: coveredTop,
    scrollToFn: (offset, options, instance) => {
      elementScroll(offset, options, instance)
      ownScroll.current = instance.scrollElement && placeOf(instance.scrollElement)
    },
    rangeExtractor: placesToDraw,
    ...HEIGHTS_ALSO_WHEN_HIDDEN,
  })

  // What stands above the list can change its height at any time, so its place is read with each drawing.
  useLayoutEffect(() => {
    if (!list || !box) return
    const top = pageTopOf(list) - pageTopOf(box)
    if (Math.abs(top - listTop) > 1) setListTop(top)
  })

  const { scrollOffset } = virtualizer
  const knowsItsPlace = box !== null && box.clientHeight > 0 && scrollOffset === box.scrollTop
  // Their `start` and `end` count from the top of the box's content, not of the list.
  const virtualItems = virtualizer.getVirtualItems()
  const [first, last] = [virtualItems[0], virtualItems.at(-1)]
  return {
    /** What scrolls; null before the first drawing. */
    box,
    /** Only this way: a scroll that the list doesn't know of is undone by its next measuring. */
    scrollToTop: () => virtualizer.scrollToOffset(0),
    /** Scrolls there, and on while heights on the way turn out different. */
    scrollToItem: virtualizer.scrollToIndex,
    /** Where the list last scrolled by itself. Any other place is the person's doing, or the layout's. */
    ownScroll,
    listProps: {
      ref: setList,
      onFocus: ({ target }: FocusEvent<HTMLElement>) =>
        setFocusedKey(target.closest('[data-item-key]')?.getAttribute('data-item-key') ?? null),
      onBlur: () => setFocusedKey(null),
    },
    measure: virtualizer.measureElement,
    /** The first that is seen. Undefined in a hidden list, and while it has yet to hear of a scroll. */
    topItem: knowsItsPlace
      ? items[virtualizer.getVirtualItemForOffset(scrollOffset + coveredTop)?.index ?? 0]
      : undefined,
    /** `gap` is the empty space above an item that stays drawn far from the others. */
    rendered: virtualItems.flatMap(({ index, start }, place) => {
      const item = items[index]
      const previous = virtualItems[place - 1]
      return item ? [{ item, index, gap: previous ? start - previous.end : 0 }] : []
    }),
    /** The heights that stand for what isn't drawn, above and below. */
    before: first ? first.start - listTop : 0,
    after: virtualizer.getTotalSize() - (last ? last.end - listTop : 0),
  }
}

export type ScrollPlace = Pick<HTMLElement, 'scrollTop' | 'scrollHeight' | 'clientHeight'>

function placeOf({ scrollTop, scrollHeight, clientHeight }: HTMLElement): ScrollPlace {
  return { scrollTop, scrollHeight, clientHeight }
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
