import type { ReactNode } from 'react'
import { WhenIdle } from '../../../../renderer/shared/layout/when-idle'
import { useA2uiPrint } from '../../contract/board-print'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'
import { CardBone } from './card-bone'

/** As much as a tall window shows: twelve charts, or four times as many figures. */
const FIRST_ROOM = 48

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

/** With it, a long board opens as soon as a short one. */
export function LateCard({ children }: { readonly children: ReactNode }) {
  const isOnPaper = useA2uiPrint()?.isOnPaper === true
  return isOnPaper ? children : <WhenIdle fallback={<CardBone />}>{children}</WhenIdle>
}
