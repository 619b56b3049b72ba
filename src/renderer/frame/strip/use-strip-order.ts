import { useState } from 'react'
import { arrangeStrip, keepStripOrder, moveStripEntry, storedStripOrder } from './strip-order'

export type StripOrder = ReturnType<typeof useStripOrder>

/** The person's order of the strip. Both of its lists share it. */
export function useStripOrder() {
  const [order, setOrder] = useState(storedStripOrder)
  return {
    arrange: (ids: readonly string[]) => arrangeStrip(order, ids),
    /** `shown` is the whole list as it stands on screen. */
    move(shown: readonly string[], id: string, target: number) {
      const moved = moveStripEntry(shown, id, target)
      if (moved.every((other, place) => other === shown[place])) return
      const next = [...moved, ...order.filter((other) => !moved.includes(other))]
      keepStripOrder(next)
      setOrder(next)
    },
  }
}
