import { type ReactNode, useState } from 'react'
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

type LateCardProps = { readonly isLate: boolean; readonly children: ReactNode }

/**
 * With it, a long board opens as soon as a short one. Only its first render counts: a new read can move the card up or
 * down, and what was typed or chosen in it must stay.
 */
export function LateCard({ isLate, children }: LateCardProps) {
  const [waits] = useState(isLate)
  const isOnPaper = useA2uiPrint()?.isOnPaper === true
  return waits ? <WhenIdle fallback={isOnPaper ? children : <CardBone />}>{children}</WhenIdle> : children
}
