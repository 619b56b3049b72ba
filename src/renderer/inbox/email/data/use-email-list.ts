/*
 * Reads the list of drafts for the e-mail box and keeps the last answer in a small store that the
 * hook subscribes to. Showing the box or returning to the window reads only when the list is stale
 * or a read was asked for, while reload always reads. Each read is stamped with a tick, so that
 * other code can tell whether it began before or after a write's answer.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import type { EmailListPage } from '../../../../bridge/inbox/email-drafts'
import { createSnapshot } from '../../../shared/reads/create-snapshot'
import { inboxRefusalOutcome } from '../../../shared/reads/inbox-refusal-outcome'
import { INBOX_STALE_AFTER_MS, useReadWhenOnline, useWindowReturn } from '../../../shared/reads/use-window-return'
import { afterRefusal, asThrown, hasFailed, type ReadState, type ShownState, shownState } from '../../data/read-state'
import type { KnownScope } from '../../data/use-inbox'
import { emailTick } from './email-tick'

/** `readAt` is the tick at which the page's read started. */
type ReadPage = { readonly page: EmailListPage; readonly readAt: number }
type EmailListState = ShownState<ReadPage>
export type EmailList = ReturnType<typeof useEmailList>

/** The drafts of one scope. They are first read when the box is shown. */
export function useEmailList(scope: KnownScope, shown: boolean) {
  const [{ subscribe, get, readIfDue, ...controls }] = useState(createEmailList)
  useEffect(() => {
    if (shown) readIfDue()
  }, [shown, readIfDue])
  useWindowReturn(() => {
    if (shown) readIfDue()
  })

  const state = useSyncExternalStore(subscribe, get)
  useReadWhenOnline(hasFailed(state.list) && !state.reloading, controls.reload)
  const list: EmailListState = shownState(state.list, scope.canPickWorkspace)
  return { ...controls, scope: scope.key, list, reloading: state.reloading }
}

function createEmailList() {
  const store = createSnapshot<{ readonly list: ReadState<ReadPage>; readonly reloading: boolean }>({
    list: { status: 'loading' },
    reloading: false,
  })
  let startedAt = 0
  /** On the wall clock. */
  let freshUntil = 0
  // Set by readOnNextFocus to make the next due check read even if the list is still fresh.
  let isReadWanted = false

  async function read() {
    const readAt = emailTick()
    startedAt = readAt
    // Cleared at the start, so a wish made during this read survives it.
    isReadWanted = false
    store.change({ reloading: true })
    const answer = await vemra.email.list().catch(asThrown('email.list_failed'))
    // A newer read has begun, so this answer is dropped. The newer one also ends the reloading
    // state.
    if (startedAt !== readAt) return
    // Set after failures too, so returning to the window doesn't repeat a failed read at once.
    freshUntil = Date.now() + INBOX_STALE_AFTER_MS
    const list: ReadState<ReadPage> =
      answer !== 'thrown' && answer.status === 'ok'
        ? { status: 'ready', data: { page: answer.page, readAt }, refreshFailed: false }
        : afterRefusal(store.get().list, inboxRefusalOutcome(answer))
    store.change({ list, reloading: false })
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    reload: () => void read(),
    readStartedAt: () => startedAt,
    readIfDue() {
      // The first check is due because freshUntil starts at 0. A read already under way is never
      // doubled here.
      if (!store.get().reloading && (isReadWanted || Date.now() >= freshUntil)) void read()
    },
    /** For when the person leaves to connect their mailbox. */
    readOnNextFocus() {
      isReadWanted = true
    },
  }
}
