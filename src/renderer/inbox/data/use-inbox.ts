import { type RefObject, useEffect, useState, useSyncExternalStore } from 'react'
import { useLeaveGuard } from '../../shared/navigation/leave-guard'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { useReadWhenOnline, useWindowReturn } from '../../shared/reads/use-window-return'
import { useRefreshOnWebChange } from '../../shared/web/web-signals'
import { createInboxLists } from './create-inbox-lists'
import { type InboxBox, type InboxView, inboxListOf } from './inbox-data'
import { inboxPending } from './inbox-pending'
import { hasFailed, shownState } from './read-state'

/** A read scope that is known. The components that take one are keyed by it. */
export type KnownScope = { readonly key: string; readonly workspace: string; readonly canPickWorkspace: boolean }
export type InboxHandle = ReturnType<typeof useInbox>

/** The inbox's lists. They start from the page that the last visit kept. */
export function useInbox(scope: KnownScope) {
  const slot = useKeptStore(inboxPending).store
  const [lists] = useState(() =>
    createInboxLists({
      kept: slot?.read(scope.workspace),
      keep: (page) => (page ? slot?.keep(scope.workspace, page) : slot?.forget()),
      now: Date.now,
    }),
  )
  useEffect(() => lists.start(), [lists])
  useWindowReturn(lists.onWindowReturn)
  useRefreshOnWebChange(() => {
    lists.pendingChanged()
    lists.reloadPending()
    lists.markCompletedStale()
  })

  const state = useSyncExternalStore(lists.subscribe, lists.get)
  const { box, view, pending, completed } = state
  const { list, reloading, more } = state[inboxListOf(view)]
  useReadWhenOnline(hasFailed(pending.list) && !pending.reloading, lists.reloadPending)
  useReadWhenOnline(hasFailed(completed.list) && !completed.reloading, lists.markCompletedStale)
  return {
    ...{ scope, lists, box, view, reloading },
    list: shownState(list, scope.canPickWorkspace),
    loadingMore: more.busy,
    loadMoreFailed: more.failed,
    /** As it was read, whichever view is shown. */
    pendingData: pending.list.status === 'ready' ? pending.list.data : null,
    pendingShownRead: pending.shownRead,
    reload: lists.reload,
    loadMore: lists.loadMore,
    chooseBox: lists.chooseBox,
    chooseView: lists.chooseView,
  }
}

/** The same handle, whose changes of box and view wait until unsaved work is saved. */
export function useGuardedInbox(inbox: InboxHandle, headingRef: RefObject<HTMLElement | null>): InboxHandle {
  const guard = useLeaveGuard()
  if (!guard) return inbox
  const attempt = (go: () => void) => void guard.attempt(go, () => headingRef.current)
  return {
    ...inbox,
    chooseBox: (box: InboxBox) => attempt(() => inbox.chooseBox(box)),
    chooseView: (view: InboxView) => attempt(() => inbox.chooseView(view)),
  }
}
