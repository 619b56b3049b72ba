import { useEffect, useState, useSyncExternalStore } from 'react'
import type { InboxCount } from '../../../bridge/inbox/inbox-list'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { startVisibleInterval } from '../../shared/reads/start-visible-interval'
import { useWebDecided } from '../../shared/web/web-signals'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { inboxPending } from '../data/inbox-pending'
import { createInboxCount, type InboxCountStore } from './create-inbox-count'

const READ_EVERY_MS = 60_000

/** What an action needs to keep the count in step. The functions never change. */
export type PillControls = Pick<InboxCountStore, 'shownRead' | 'lower' | 'reread'>
export type InboxPillHandle = PillControls & { readonly counts: InboxCount | null }

/** The inbox's counts, kept fresh while the window is visible. The frame has the only one. */
export function useInboxPill(userId: string): InboxPillHandle {
  const { key } = useInboxScope(userId)
  const [store] = useState(() => createInboxCount(Date.now))
  const { scope, counts } = useSyncExternalStore(store.subscribe, store.get)
  const keptPending = useKeptStore(inboxPending).store

  useEffect(() => {
    store.setScope(key)
    const stopInterval = startVisibleInterval(store.readIfDue, READ_EVERY_MS)
    window.addEventListener('focus', store.readIfDue)
    return () => {
      stopInterval()
      window.removeEventListener('focus', store.readIfDue)
    }
  }, [store, key])

  // What was decided in a chat or a call no longer waits.
  useWebDecided(() => {
    keptPending?.forget()
    store.reread()
  })

  return { counts: scope === key ? counts : null, shownRead: store.shownRead, lower: store.lower, reread: store.reread }
}
