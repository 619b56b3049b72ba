import { useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import { parseJson } from '../../../bridge/parse-json'
import { readPreference, writePreference } from '../../shared/page-preference'

const STRIP_ORDER_STORAGE_KEY = 'vemra.strip.order.v1'
const ORDER_MAX = 64
const ID_MAX = 64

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

/** Parses the stored text into a list of distinct ids, whatever it holds. */
export function readStripOrder(text: string | null): readonly string[] {
  const stored = parseJson(text)
  if (!Array.isArray(stored)) return []
  const ids = stored.filter((id) => typeof id === 'string' && id.length >= 1 && id.length <= ID_MAX)
  return [...new Set<string>(ids)].slice(0, ORDER_MAX)
}

/** The ids that the person has ordered come first, then the others in their default order. */
export function arrangeStrip(order: readonly string[], ids: readonly string[]): readonly string[] {
  return [...order.filter((id) => ids.includes(id)), ...ids.filter((id) => !order.includes(id))]
}

export function moveStripEntry(ids: readonly string[], id: string, target: number): readonly string[] {
  if (!ids.includes(id)) return ids
  const others = ids.filter((other) => other !== id)
  return others.toSpliced(clamp(Math.trunc(target), 0, others.length), 0, id)
}

function storedStripOrder(): readonly string[] {
  return readStripOrder(readPreference(STRIP_ORDER_STORAGE_KEY, 'strip.order_unreadable'))
}

function keepStripOrder(order: readonly string[]) {
  writePreference(STRIP_ORDER_STORAGE_KEY, JSON.stringify(order), 'strip.order_not_kept')
}
