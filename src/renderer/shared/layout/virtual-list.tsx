/*
 * Draws only the items that `useVirtualItems` picks for the current scroll position, between two
 * spacers that stand for the rest. Each drawn row is measured through its ref, and its real height
 * then replaces the estimate in the offsets.
 */
import type { ReactNode } from 'react'
import { useVirtualItems } from './use-virtual-items'

type VirtualListProps<Item> = {
  label: string
  /**
   * Keep the array and `sizeOf` stable between renders, or all offsets are computed again.
   */
  items: readonly Item[]
  /** An estimate in pixels: each item is measured once it is rendered. */
  sizeOf: (item: Item) => number
  heldKey?: string | null
  children: (item: Item) => ReactNode
}

/** A virtualized list that scrolls with its nearest scrolling ancestor. */
export function VirtualList<Item extends { readonly key: string }>({
  label,
  children,
  ...options
}: VirtualListProps<Item>) {
  const { listProps, measure, rendered, before, after } = useVirtualItems(options)
  // Assistive technology can't count rows that aren't drawn, so each one states its place: index 0
  // is item 1 of `items.length`.
  return (
    <ul {...listProps} aria-label={label} className="[overflow-anchor:none]">
      <li aria-hidden style={{ height: before }} />
      {rendered.map(({ item, index, gap }) => (
        <li
          key={item.key}
          ref={measure}
          data-index={index}
          data-item-key={item.key}
          aria-setsize={options.items.length}
          aria-posinset={index + 1}
          style={{ marginTop: gap }}
          className="flow-root"
        >
          {children(item)}
        </li>
      ))}
      <li aria-hidden style={{ height: after }} />
    </ul>
  )
}
