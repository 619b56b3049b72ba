import type { InboxListName, InboxRow } from '../../../bridge/inbox/inbox-list'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import { inboxRefusalOutcome } from '../../shared/reads/inbox-refusal-outcome'
import { INBOX_STALE_AFTER_MS } from '../../shared/reads/use-window-return'
import {
  firstInboxData,
  type InboxBox,
  type InboxData,
  type InboxView,
  inboxListOf,
  inboxRowOrder,
  mergeInboxPage,
  rowKey,
} from './inbox-data'
import { afterRefusal, asThrown, type ReadState } from './read-state'

export type InboxLists = ReturnType<typeof createInboxLists>
export type KeptPending = { readonly data: InboxData; readonly refreshFailed: boolean }

type InboxListState = {
  readonly list: ReadState<InboxData>
  /** A read of the first page is out. */
  readonly reloading: boolean
  readonly more: { readonly busy: boolean; readonly failed: boolean }
  /** The number of the read whose first page is shown. Reads count from 1. */
  readonly shownRead: number
}
type State = { readonly box: InboxBox; readonly view: InboxView } & Readonly<Record<InboxListName, InboxListState>>

type Deps = {
  /** The pending page that the last visit left. */
  readonly kept: KeptPending | undefined
  /** Leaves a page for the next visit, or with null none. */
  readonly keep: (page: KeptPending | null) => void
  readonly now: () => number
}

const NO_MORE = { busy: false, failed: false }
const FRESH_LIST: InboxListState = { list: { status: 'loading' }, reloading: false, more: NO_MORE, shownRead: 0 }

/** The pending and the completed list, with the chosen box and view, for one visit to one workspace's inbox. */
export function createInboxLists({ kept, keep, now }: Deps) {
  const store = createSnapshot<State>({
    box: 'inbox',
    view: 'needs-you',
    pending: kept ? { ...FRESH_LIST, list: { status: 'ready', ...kept } } : FRESH_LIST,
    completed: FRESH_LIST,
  })
  /** `replaced` counts the answers that replaced the list, which voids a next page that was asked for before. */
  const reads = {
    pending: { started: 0, replaced: 0, answeredAt: Number.POSITIVE_INFINITY },
    completed: { started: 0, replaced: 0, answeredAt: Number.POSITIVE_INFINITY },
  }
  let isRunning = false
  let completedNeedsRead = true
  /** Earlier reads may predate a change of the person's, so their pages aren't kept. */
  let keepFromRead = 0

  const shownListName = () => inboxListOf(store.get().view)
  /** Its rows are on screen, and what became of them. */
  const showsPending = () => store.get().box === 'inbox' && shownListName() === 'pending'

  function change(name: InboxListName, changes: Partial<InboxListState>) {
    store.change({ [name]: { ...store.get()[name], ...changes } })
    if (name === 'pending') keepPending()
  }

  function keepPending() {
    const { list, shownRead } = store.get().pending
    if (!isRunning || list.status === 'loading') return
    const isKeepable = list.status === 'ready' && shownRead >= keepFromRead
    keep(isKeepable ? { data: list.data, refreshFailed: list.refreshFailed } : null)
  }

  /** A quiet read says nothing when it fails behind rows. */
  async function readFirstPage(name: InboxListName, { quiet = false } = {}) {
    const number = ++reads[name].started
    if (name === 'completed') completedNeedsRead = false
    change(name, { reloading: true })
    const answer = await vemra.inbox.list({ status: name }).catch(asThrown('inbox.list_failed'))
    if (!isRunning || number !== reads[name].started) return
    reads[name].answeredAt = now()

    if (answer !== 'thrown' && answer.status === 'ok') {
      const data = firstInboxData(answer.page, inboxRowOrder(name))
      return replace(name, { status: 'ready', data, refreshFailed: false }, { reloading: false, shownRead: number })
    }
    const outcome = inboxRefusalOutcome(answer)
    if (outcome.status !== 'failed') return replace(name, outcome, { reloading: false })
    const { list } = store.get()[name]
    change(name, { reloading: false, list: quiet && list.status === 'ready' ? list : afterRefusal(list, outcome) })
  }

  function replace(name: InboxListName, list: ReadState<InboxData>, changes: Partial<InboxListState> = {}) {
    reads[name].replaced += 1
    change(name, { ...changes, list, more: NO_MORE })
  }

  async function readNextPage(name: InboxListName) {
    const { list, more } = store.get()[name]
    if (list.status !== 'ready' || list.data.nextCursor === null || more.busy) return
    const { replaced } = reads[name]
    change(name, { more: { busy: true, failed: false } })
    const request = { status: name, cursor: list.data.nextCursor }
    const answer = await vemra.inbox.list(request).catch(asThrown('inbox.load_more_failed'))
    const held = store.get()[name].list
    if (!isRunning || replaced !== reads[name].replaced || held.status !== 'ready') return

    if (answer !== 'thrown' && answer.status === 'ok') {
      const data = mergeInboxPage(held.data, answer.page, inboxRowOrder(name))
      return change(name, { list: { ...held, data }, more: NO_MORE })
    }
    const outcome = inboxRefusalOutcome(answer)
    if (outcome.status === 'failed') change(name, { more: { busy: false, failed: true } })
    else replace(name, outcome)
  }

  function reloadIfStale(name: InboxListName) {
    const isStale = now() - reads[name].answeredAt >= INBOX_STALE_AFTER_MS
    if (isStale && !store.get()[name].reloading) void readFirstPage(name)
  }

  return {
    get: store.get,
    subscribe: store.subscribe,

    /** Reads the pending list. Returns the function that ends the visit. */
    start() {
      isRunning = true
      void readFirstPage('pending', { quiet: kept !== undefined })
      return () => {
        isRunning = false
      }
    },

    reload: () => void readFirstPage(shownListName()),
    loadMore: () => void readNextPage(shownListName()),
    reloadPending: () => void readFirstPage('pending'),
    pendingReadsStarted: () => reads.pending.started,
    showsPending,

    onWindowReturn() {
      if (store.get().box !== 'email') reloadIfStale(shownListName())
    },

    chooseBox(box: InboxBox) {
      if (store.get().box !== 'inbox' && box === 'inbox') reloadIfStale(shownListName())
      store.change({ box })
    },

    chooseView(view: InboxView) {
      if (view !== 'completed' && !showsPending()) reloadIfStale('pending')
      store.change({ box: 'inbox', view })
      if (view === 'completed' && completedNeedsRead) void readFirstPage('completed')
    },

    /** In the place of its older version, whose pictures it keeps. */
    showNewRow(next: InboxRow) {
      const { list } = store.get().pending
      if (list.status !== 'ready') return
      const rows = list.data.rows.map((row) => {
        if (rowKey(row) !== rowKey(next)) return row
        return { ...next, avatarKey: row.avatarKey, ...(row.assignee !== undefined && { assignee: row.assignee }) }
      })
      change('pending', { list: { ...list, data: { ...list.data, rows } } })
    },

    markCompletedStale() {
      completedNeedsRead = true
      if (store.get().view === 'completed') void readFirstPage('completed')
    },

    /** `after`: how many pending reads had started when the change was answered. */
    pendingChanged(after = reads.pending.started) {
      keepFromRead = Math.max(keepFromRead, after + 1)
      keepPending()
    },
  }
}
