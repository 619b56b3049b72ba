/*
 * Ties a store of decisions to the inbox that is on screen. The store comes from the workspace's
 * kept slot if it has one, so its entries can outlast a visit; the effect keeps it there and
 * attaches the current lists. A change in the store renders the hook anew, and the returned
 * functions apply its entries to rows and notices.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import type { InboxNotice, InboxRow } from '../../../bridge/inbox/inbox-list'
import { createKeptSlot } from '../../shared/reads/create-kept-slot'
import { useKeptPages } from '../../shared/reads/kept-pages'
import type { PillControls } from '../count/use-inbox-pill'
import { createDecisions, type DecisionsStore, inboxDataWithActions, keptAction } from './create-decisions'
import type { InboxData } from './inbox-data'
import { inboxPending } from './inbox-pending'
import type { InboxHandle } from './use-inbox'

export type InboxActions = ReturnType<typeof useInboxActions>

const keptActions = () => createKeptSlot<DecisionsStore>()

export function useInboxActions({ scope, lists, pendingShownRead }: InboxHandle, pill: PillControls) {
  const kept = useKeptPages()
  const slot = kept?.of(keptActions)
  // The store is picked once, on the first render, which relies on the component being keyed by
  // scope.
  const [store] = useState(
    () =>
      slot?.read(scope.workspace) ??
      createDecisions({ scope: scope.key, pill, forgetKeptPage: () => kept?.of(inboxPending).forget() }),
  )
  useEffect(() => {
    slot?.keep(scope.workspace, store)
    return store.attach(lists)
  }, [slot, scope.workspace, store, lists])

  const { entries } = useSyncExternalStore(store.subscribe, store.get)
  return {
    decide: store.decide,
    markRead: store.markRead,
    decisionAction: (row: InboxRow) => keptAction(entries, row, pendingShownRead),
    noticeAction: (notice: InboxNotice) => keptAction(entries, notice, pendingShownRead),
    withActions: (data: InboxData) => inboxDataWithActions(data, entries, pendingShownRead),
  }
}
