import {
  defaultRangeExtractor,
  elementScroll,
  measureElement,
  observeElementRect,
  type Range,
  useVirtualizer,
  type VirtualizerOptions,
} from '@tanstack/react-virtual'
import { type FocusEvent, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'

/** Items rendered beyond each edge of the viewport, so that fast scrolling shows no gaps. */
const OVERSCAN = 12
/** More selected items than this aren't kept rendered. They would take seconds. */
const MAX_SELECTED = 500

type Options = Required<VirtualizerOptions<HTMLElement, HTMLElement>>

/** A hidden list measures zero. It assumes a window-high viewport, or it would render nothing. */
const observeRectOrWindow: Options['observeElementRect'] = (instance, notify) =>
  observeElementRect(instance, (rect) => notify({ ...rect, height: rect.height || window.innerHeight }))

/** The items of a hidden list keep their last heights, or it would collapse. */
const measureKept: Options['measureElement'] = (element, entry, instance) => {
  const index = instance.indexFromElement(element)
  const known = instance.measurementsCache[index]?.size ?? instance.options.estimateSize(index)
  return measureElement(element, entry, instance) || known
}

type VirtualItemsOptions<Item> = {
  /** Keep the array stable: a new one recomputes all offsets. */
  items: readonly Item[]
  /** The height in pixels, or an estimate for measured items. Keep the function stable, like `items`. */
  sizeOf: (item: Item) => number
  /** An item that stays rendered at any scroll position: its menu is open, or it is being dragged. */
  heldKey?: string | null
  /** What is selected stays rendered at any scroll position, so that a copy has all of it. */
  keepsSelection?: boolean
  /** Indexes of items that must be rendered with this one, such as its group's heading. */
  renderWith?: (item: Item) => readonly number[]
  /** Items rendered beyond each edge; use fewer for large items. */
  overscan?: number
  /** Mounts this many items at a time. For low rows: one more in every frame would repaint all of them each time. */
  batch?: number
  /** The height in pixels of a sticky header over the scroll container. */
  coveredTop?: number
}

/**
 * Virtualizes a long list inside its nearest scrolling ancestor. An item can be a row, a heading or a row of cards.
 * Each item's element carries `data-item-key`; the one that holds the focus stays rendered. Items of variable height
 * also take `ref={measure}` and `data-index`.
 */
export function useVirtualItems<Item extends { readonly key: string }>(options: VirtualItemsOptions<Item>) {
  const { items, sizeOf, heldKey, renderWith, overscan = OVERSCAN, batch = 1, coveredTop = 0 } = options
  const [list, setList] = useState<HTMLElement | null>(null)
  const [listTop, setListTop] = useState(0)
  const [focusedKey, setFocusedKey] = useState<string | null>(null)
  const box = list && scrollBoxOf(list)
  const ownScroll = useRef<ScrollPlace | null>(null)
  const selection = useSelectedKeys(options.keepsSelection ? list : null)

  function indexesToRender(visibleRange: Range): number[] {
    const indexes = defaultRangeExtractor(inBatches(visibleRange, batch))
    for (const key of [focusedKey, heldKey]) {
      const position = key ? items.findIndex((item) => item.key === key) : -1
      if (position >= 0) indexes.push(position)
    }
    indexes.push(...selectedIndexes(items, selection))
    const companions = renderWith
      ? indexes.flatMap((position) => (items[position] ? renderWith(items[position]) : []))
      : []
    return [...new Set([...indexes, ...companions])].sort((a, b) => a - b)
  }

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>({
    count: items.length,
    getScrollElement: () => box,
    estimateSize: (index) => (items[index] ? sizeOf(items[index]) : 0),
    // Stable for the same items, or every scroll step would recompute all offsets.
    // biome-ignore lint/correctness/useExhaustiveDependencies: new estimates must recompute them too.
    getItemKey: useCallback((index: number) => items[index]?.key ?? index, [items, sizeOf]),
    overscan,
    scrollMargin: listTop,
    scrollPaddingStart: coveredTop,
    scrollToFn: (offset, options, instance) => {
      elementScroll(offset, options, instance)
      ownScroll.current = instance.scrollElement && placeOf(instance.scrollElement)
    },
    rangeExtractor: indexesToRender,
    observeElementRect: observeRectOrWindow,
    measureElement: measureKept,
  })

  // Content above the list can change height at any time, so the offset is measured after every render.
  useLayoutEffect(() => {
    if (!list || !box) return
    const top = offsetIn(list, box)
    if (Math.abs(top - listTop) > 1) setListTop(top)
  })

  const { scrollOffset } = virtualizer
  const isInSync = box !== null && box.clientHeight > 0 && scrollOffset === box.scrollTop
  // Their `start` and `end` are relative to the scroll container's content, not to the list.
  const virtualItems = virtualizer.getVirtualItems()
  const [first, last] = [virtualItems[0], virtualItems.at(-1)]
  return {
    /** The scroll container; null before the first render. */
    box,
    /** Always scroll through these: the next measurement undoes a scroll that the virtualizer doesn't know of. */
    scrollToTop: () => virtualizer.scrollToOffset(0),
    /** Keeps correcting the position while items on the way are measured. */
    scrollToItem: virtualizer.scrollToIndex,
    /** The position after the last programmatic scroll. Any other comes from the person or from layout. */
    ownScroll,
    listProps: {
      ref: setList,
      onFocus: ({ target }: FocusEvent<HTMLElement>) =>
        setFocusedKey(target.closest('[data-item-key]')?.getAttribute('data-item-key') ?? null),
      onBlur: () => setFocusedKey(null),
    },
    measure: virtualizer.measureElement,
    /** The first visible item. Undefined while the list is hidden or hasn't processed a scroll yet. */
    topItem: isInSync ? items[virtualizer.getVirtualItemForOffset(scrollOffset + coveredTop)?.index ?? 0] : undefined,
    /** `gap` is the empty space above an item that stays rendered far from the others. */
    rendered: virtualItems.flatMap(({ index, start }, position) => {
      const item = items[index]
      const previous = virtualItems[position - 1]
      return item ? [{ item, index, gap: previous ? start - previous.end : 0 }] : []
    }),
    /** Spacer heights for the items that aren't rendered, above and below. */
    before: first ? first.start - listTop : 0,
    after: virtualizer.getTotalSize() - (last ? last.end - listTop : 0),
  }
}

type SelectedKeys = { readonly first: string | null; readonly last: string | null }

/**
 * The items in which the window's selection begins and ends. Null for an end that is outside the list's items. A click
 * counts, too: Shift+click selects from there.
 */
function useSelectedKeys(list: HTMLElement | null): SelectedKeys {
  const [first, setFirst] = useState<string | null>(null)
  const [last, setLast] = useState<string | null>(null)
  useEffect(() => {
    if (!list) return
    const keyAt = (node: Node | undefined) => {
      const item = (node instanceof Element ? node : node?.parentElement)?.closest('[data-item-key]')
      return item && list.contains(item) ? item.getAttribute('data-item-key') : null
    }
    const onChange = () => {
      const selection = document.getSelection()
      const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
      setFirst(keyAt(range?.startContainer))
      setLast(keyAt(range?.endContainer))
    }
    document.addEventListener('selectionchange', onChange)
    return () => document.removeEventListener('selectionchange', onChange)
  }, [list])
  return { first, last }
}

/** An end that is outside counts as the first or the last item. */
function selectedIndexes(items: readonly { readonly key: string }[], { first, last }: SelectedKeys): number[] {
  if (first === null && last === null) return []
  const start = first === null ? 0 : items.findIndex(({ key }) => key === first)
  const end = last === null ? items.length - 1 : items.findIndex(({ key }) => key === last)
  if (start < 0 || end < 0) return []
  return end - start < MAX_SELECTED
    ? Array.from({ length: end - start + 1 }, (_, place) => start + place)
    : [start, end]
}

/** Widens a range to whole batches. Its length doesn't depend on where it starts, so both ends move in the same frame. */
function inBatches(range: Range, batch: number): Range {
  const startIndex = range.startIndex - (range.startIndex % batch)
  const batches = Math.ceil((range.endIndex - range.startIndex) / batch) + 1
  return { ...range, startIndex, endIndex: startIndex + batches * batch - 1 }
}

export type ScrollPlace = Pick<HTMLElement, 'scrollTop' | 'scrollHeight' | 'clientHeight'>

function placeOf({ scrollTop, scrollHeight, clientHeight }: HTMLElement): ScrollPlace {
  return { scrollTop, scrollHeight, clientHeight }
}

function scrollBoxOf(list: HTMLElement): HTMLElement {
  for (let ancestor = list.parentElement; ancestor; ancestor = ancestor.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(ancestor).overflowY)) return ancestor
  }
  return document.documentElement
}

const offsetIn = (list: HTMLElement, box: HTMLElement) => pageTopOf(list) - pageTopOf(box)

/** The element's offset from the top of the page, ignoring scrolling. */
function pageTopOf(element: HTMLElement): number {
  const parent = element.offsetParent
  return element.offsetTop + (parent instanceof HTMLElement ? pageTopOf(parent) : 0)
}
