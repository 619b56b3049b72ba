/*
 * Gives the inbox page and its question rows their view of the answers store. The page-wide hook
 * registers a page handle, reports each pending list with its read number, and subscribes to
 * entries that leave typing out. Its result is passed on to the row hook, which subscribes to the
 * full entry of one question and binds the actions to that row. So a keystroke need not render the
 * whole page.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import type { InboxRow } from '../../../bridge/inbox/inbox-list'
import type { InboxLists } from '../data/create-inbox-lists'
import type { InboxData } from '../data/inbox-data'
import type { InboxHandle } from '../data/use-inbox'
import {
  EMPTY_ANSWER,
  type InboxAnswerView,
  type InboxPageHandle,
  inboxAnswerView,
  inboxDataWithAnswers,
  questionKey,
} from './answer-entries'
import { useAnswersStore } from './inbox-answers-provider'

export type InboxAnswers = ReturnType<typeof useInboxAnswers>

export type InboxAnswerHandle = {
  readonly view: InboxAnswerView
  readonly setOpen: (open: boolean) => void
  readonly setDraft: (text: string) => void
  readonly send: () => void
}

/** Joins the page to the frame's answers store. It doesn't follow typing: `useAnswerFor` does. */
export function useInboxAnswers({ scope, lists, pendingData, pendingShownRead: shownRead }: InboxHandle) {
  const store = useAnswersStore()
  const [page] = useState(() => pageHandleOf(scope.key, lists))
  // Effects run in the order they are written, so the page is attached before its first list is
  // reported below.
  useEffect(() => store.attach(page), [store, page])
  useEffect(() => {
    if (pendingData) store.listed(page, pendingData, shownRead)
  }, [store, page, pendingData, shownRead])

  const entries = useSyncExternalStore(store.subscribe, () => store.entriesWithoutTyping(scope.key))
  const ready = useSyncExternalStore(store.subscribe, () => store.ready(scope.key))
  return {
    ...{ page, shownRead, ready },
    withAnswers: (data: InboxData) => inboxDataWithAnswers(data, entries, page, shownRead),
    /** Null for a row that nobody has begun to answer. */
    viewOf(row: InboxRow): InboxAnswerView | null {
      const entry = row.kind === 'question' && entries.get(questionKey(row))
      return entry ? inboxAnswerView(entry, page, shownRead, ready) : null
    },
  }
}

/** The answer to one question, with every keystroke. Null for a row of another kind. */
export function useAnswerFor({ page, shownRead, ready }: InboxAnswers, row: InboxRow): InboxAnswerHandle | null {
  const store = useAnswersStore()
  const id = questionKey(row)
  // The shared constant matters: a new object on each call would look like a change to React and
  // render without end. The check of the kind comes after, since hooks must run in the same order
  // on every render.
  const entry = useSyncExternalStore(store.subscribe, () => store.entries(page.scope).get(id) ?? EMPTY_ANSWER)
  if (row.kind !== 'question') return null
  return {
    view: inboxAnswerView(entry, page, shownRead, ready),
    setOpen: (open) => store.setOpen(page.scope, row, open),
    setDraft: (text) => store.setDraft(page.scope, id, text),
    send: () => store.send(page.scope, row),
  }
}

export function pageHandleOf(scope: string, lists: InboxLists): InboxPageHandle {
  return {
    scope,
    isShown: lists.showsPending,
    readsStarted: lists.pendingReadsStarted,
    reloadPending: lists.reloadPending,
    pendingChanged: lists.pendingChanged,
    // Looks in the pending list as it is at the call, so a row that a reload has dropped gives
    // null.
    row(id) {
      const { list } = lists.get().pending
      const rows = list.status === 'ready' ? list.data.rows : []
      return rows.find((row) => row.kind === 'question' && questionKey(row) === id) ?? null
    },
  }
}
