import { useLayoutEffect } from 'react'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import type { useVirtualItems } from '../../../shared/layout/use-virtual-items'
import type { CallsItem } from './calls-items'

type Virtual = Pick<ReturnType<typeof useVirtualItems<CallsItem>>, 'box' | 'topItem' | 'scrollToItem' | 'scrollToTop'>
type Place = { readonly list: string; readonly shape: string; readonly callId: string | undefined }

/** The last position in each scroll container. It outlives the list. */
const listShownIn = new WeakMap<HTMLElement, Place>()

/** A different list starts at the top. The same list in another layout keeps its top call in view. */
export function useListPlace(list: string, shape: string, items: readonly CallsItem[], virtual: Virtual) {
  const { box, topItem, scrollToItem, scrollToTop } = virtual
  useLayoutEffect(() => {
    if (!box || !topItem) return // The list has not been measured in its container yet.
    const before = listShownIn.get(box)
    if (before?.list !== list) {
      listShownIn.set(box, { list, shape, callId: undefined })
      if (before) scrollToTop()
    } else if (before.shape !== shape) {
      listShownIn.set(box, { ...before, shape })
      const row = items.findIndex((item) => callsIn(item).some(({ id }) => id === before.callId))
      if (row >= 0) scrollToItem(row, { align: 'start' })
    } else {
      const isAtTop = topItem === items[0] // A list at the top stays there in any layout.
      listShownIn.set(box, { ...before, callId: isAtTop ? undefined : topCallOf(topItem)?.id })
    }
  })
}

function callsIn(item: CallsItem): readonly CallListItem[] {
  if (item.kind === 'cards') return item.items
  return item.kind === 'row' ? [item.item] : []
}

/** Below a heading that is the group's first. */
function topCallOf(item: CallsItem): CallListItem | undefined {
  return item.kind === 'heading' || item.kind === 'head' ? item.group.items[0] : callsIn(item)[0]
}
