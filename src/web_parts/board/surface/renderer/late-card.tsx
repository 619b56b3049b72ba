import { type ReactNode, useEffect, useState } from 'react'
import { useA2uiPrint } from '../../contract/board-print'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'
import { CardBone } from './card-bone'

/** More than a tall window shows: eight charts, or four times as many figures. */
const FIRST_ROOM = 32
const LATEST_MS = 500

/** The cards below those that a window shows first. `order` has the ids of all cards as they are read. */
export function lateCardsOf(byId: ReadonlyMap<string, A2uiComponent>, order: Iterable<string>): ReadonlySet<string> {
  const late = new Set<string>()
  let room = 0
  for (const id of order) {
    if (room >= FIRST_ROOM) late.add(id)
    room += byId.get(id)?.component === 'MetricCard' ? 1 : 4
  }
  return late
}

/** Draws its card once the page has nothing else to do, so that a long board opens as soon as a short one. */
export function LateCard({ children }: { readonly children: ReactNode }) {
  const isOnPaper = useA2uiPrint()?.isOnPaper === true
  const [isDue, setDue] = useState(false)
  useEffect(() => {
    const idle = requestIdleCallback(() => setDue(true), { timeout: LATEST_MS })
    return () => cancelIdleCallback(idle)
  }, [])
  return isDue || isOnPaper ? children : <CardBone />
}
