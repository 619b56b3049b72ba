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
import { flushSync } from 'react-dom'

/** Items rendered beyond each edge of the viewport, so that fast scrolling shows no gaps. */
const OVERSCAN = 12
/** More selected items than this aren't rendered for a copy. They would take seconds. */
const MAX_COPIED = 500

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
  /**
   * The items in which a selection begins and ends stay rendered, or the browser would forget them. Those between are
   * rendered for a copy. Not for a list that loads more as soon as its last item is rendered.
   */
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
  const isCopying = useIsCopying(options.keepsSelection)

  function indexesToRender(visibleRange: Range): number[] {
    const indexes = defaultRangeExtractor(inBatches(visibleRange, batch))
    for (const key of [focusedKey, heldKey]) {
      const position = key ? items.findIndex((item) => item.key === key) : -1
      if (position >= 0) indexes.push(position)
    }
    if (list && options.keepsSelection) indexes.push(...selectedIndexes(items, list, isCopying))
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

/** True from the copy of a selection until the next frame. */
function useIsCopying(isOn = false): boolean {
  const [copy, setCopy] = useState<ClipboardEvent | null>(null)
  useEffect(() => {
    if (!isOn) return
    const onCopy = (event: ClipboardEvent) => {
      if (event.defaultPrevented) return
      flushSync(() => setCopy(event)) // The browser copies as soon as the event is over.
      requestAnimationFrame(() => setCopy(null))
    }
    document.addEventListener('copy', onCopy)
    return () => document.removeEventListener('copy', onCopy)
  }, [isOn])
  return copy !== null
}

/** The items in which the selection begins and ends. An end outside the list counts as its first or last item. */
function selectedIndexes(items: readonly { readonly key: string }[], list: HTMLElement, isCopying: boolean): number[] {
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : null
  const selected = [...list.querySelectorAll('[data-item-key]')].filter((item) => range?.intersectsNode(item))
  if (!range || selected.length === 0) return []
  const indexOf = (node: Node) => {
    const key = selected.find((item) => item.contains(node))?.getAttribute('data-item-key')
    return items.findIndex((item) => item.key === key)
  }
  const start = Math.max(indexOf(range.startContainer), 0)
  const last = indexOf(range.endContainer)
  const end = last < 0 ? items.length - 1 : last
  return isCopying && end - start < MAX_COPIED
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

export function scrollBoxOf(list: Element): HTMLElement {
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
