import { type FocusEvent, useLayoutEffect, useRef } from 'react'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import type { ListItem } from './list-items'

/** How far from a removed item the focus looks for another. */
const NEIGHBOURS = 4

type Focused = { readonly element: Element; readonly key: string; readonly control: string | null }

/**
 * Keeps the focus in the list when its control goes away. A row that moved to another group gets it back on the same
 * `data-control`; after a delete, a hidden group or a dismissed failure it goes to the nearest item.
 */
export function useListFocus(box: HTMLElement | null, items: readonly ListItem[]) {
  const focused = useRef<Focused | null>(null)
  const hasFocus = useRef(false)
  const itemsBefore = useRef(items)

  useLayoutEffect(() => {
    const lost = focused.current
    const before = itemsBefore.current
    itemsBefore.current = items
    if (!box || !lost || !hasFocus.current || lost.element.isConnected || !keyboardStillIn()) return
    const index = before.findIndex(({ key }) => key === lost.key)
    const after = before.slice(index + 1, index + 1 + NEIGHBOURS)
    const above = before.slice(Math.max(0, index - NEIGHBOURS), index).reverse()
    const candidates = [
      controlIn(box, lost.key, `[data-control="${lost.control}"]`),
      ...[lost, ...after, ...above].map(({ key }) => controlIn(box, key, '[data-task-title]')),
      ...[lost, ...after, ...above].map(({ key }) => controlIn(box, key, 'button')),
      box.querySelector<HTMLElement>('[data-item-key] button'),
    ]
    candidates.find(Boolean)?.focus({ preventScroll: true })
  })

  return {
    // Focus events also come from a row's menus, which lie elsewhere in the page. The row's control then still counts.
    onFocus({ target }: FocusEvent) {
      hasFocus.current = true
      const key = target.closest('[data-item-key]')?.getAttribute('data-item-key')
      if (key) focused.current = { element: target, key, control: target.getAttribute('data-control') }
    },
    onBlur() {
      hasFocus.current = false
    },
  }
}

export function controlIn(box: Element, itemKey: string, selector: string) {
  const item = [...box.querySelectorAll<HTMLElement>('[data-item-key]')].find(
    ({ dataset }) => dataset.itemKey === itemKey,
  )
  return item?.querySelector<HTMLElement>(selector)
}
