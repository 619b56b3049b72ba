import { useLayoutEffect } from 'react'
import type { CallListItem } from '../../../bridge/calls/call-list'
import type { useVirtualItems } from '../../shared/controls/use-virtual-items'
import type { CallsItem } from './calls-items'

type Virtual = Pick<ReturnType<typeof useVirtualItems<CallsItem>>, 'box' | 'topItem' | 'scrollToItem' | 'scrollToTop'>
type Place = { readonly list: string; readonly shape: string; readonly callId: string | undefined }

/** Where each scroll box stood last, also after that list has gone. */
const placeIn = new WeakMap<HTMLElement, Place>()

/** Another list begins at its top. The same in another shape, as a table or with other columns, keeps its top call. */
export function useListPlace(list: string, shape: string, items: readonly CallsItem[], virtual: Virtual) {
  const { box, topItem, scrollToItem, scrollToTop } = virtual
  useLayoutEffect(() => {
    if (!box || !topItem) return // The list has yet to find itself in the box.
    const before = placeIn.get(box)
    if (before?.list !== list) {
      placeIn.set(box, { list, shape, callId: undefined })
      if (before) scrollToTop()
    } else if (before.shape !== shape) {
      placeIn.set(box, { ...before, shape })
      const row = items.findIndex((item) => 'heads' in item && callsAt(item).some(({ id }) => id === before.callId))
      if (row >= 0) scrollToItem(row, { align: 'start' })
    } else {
      placeIn.set(box, { ...before, callId: topItem === items[0] ? undefined : callsAt(topItem)[0]?.id })
    }
  })
}

function callsAt(item: CallsItem): readonly CallListItem[] {
  if (item.kind === 'end') return []
  if (item.kind === 'row') return [item.item]
  return item.kind === 'cards' ? item.items : item.group.items
}
