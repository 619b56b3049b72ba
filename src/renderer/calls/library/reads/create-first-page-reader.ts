import type { CallListAnswer, CallListPage, CallListQuery, CallsTab } from '../../../../bridge/calls/call-list'
import { type CallsFilters, queryOf } from '../filters/calls-filters'

export type CallsRequest = { readonly workspace: string; readonly tab: CallsTab; readonly filters: CallsFilters }
/** Requests are equal when their keys are. A retry has a new key. */
export type KeyedRequest = { readonly key: string; readonly request: CallsRequest }
export type ShownPage = CallsRequest & { readonly page: CallListPage; readonly read: number }

export type FirstPageState = {
  /** The newest response, and the key of its request. */
  readonly landed: { readonly key: string; readonly answer: CallListAnswer | { readonly status: 'rejected' } } | null
  /** Stays while other requests are in flight. */
  readonly shown: ShownPage | null
  /** Pages from older reads may be stale, and are not cached for the next visit. */
  readonly keepFromRead: number
}

type Deps = {
  readonly list: (query: CallListQuery) => Promise<CallListAnswer>
  /** The page cached by an earlier visit, and its request. It counts as read 0. */
  readonly start: FirstPageState & { readonly current: KeyedRequest | null }
  readonly tell: (state: FirstPageState) => void
}

/** Reads the first page of calls: with a loading state when the request changes, in the background otherwise. */
export function createFirstPageReader({ list, start, tell }: Deps) {
  let { current, ...state } = start
  let reads = 0
  let quietRead: Promise<void> | null = null
  let owesRefresh = false

  function change(next: Partial<FirstPageState>) {
    state = { ...state, ...next }
    tell(state)
  }

  function land({ key, request }: KeyedRequest, read: number, answer: CallListAnswer | { status: 'rejected' }) {
    const shown = answer.status === 'ok' ? { ...request, page: answer.page, read } : state.shown
    change({ landed: { key, answer }, shown })
  }

  async function readFirst(asked: KeyedRequest) {
    reads += 1
    const read = reads
    const answer = await list(firstPageOf(asked)).catch((error) => {
      console.error('calls.list_failed', error)
      return { status: 'rejected' } as const
    })
    if (current !== asked) return
    land(asked, read, answer)
    if (owesRefresh) void refresh()
  }

  async function readQuietly(asked: KeyedRequest, isWanted: () => boolean) {
    reads += 1
    const read = reads
    try {
      const answer = await list(firstPageOf(asked))
      if (isWanted() && answer.status !== 'unavailable') land(asked, read, answer)
    } catch (error) {
      console.warn('calls.refresh_failed', error)
    }
  }

  /** Refreshes in the background. Concurrent callers share one read. */
  function refresh(): Promise<void> {
    if (!current || state.landed?.key !== current.key) return Promise.resolve()
    owesRefresh = false
    if (quietRead) return quietRead
    const mine: Promise<void> = readQuietly(current, () => quietRead === mine).finally(() => {
      if (quietRead === mine) quietRead = null
    })
    quietRead = mine
    return mine
  }

  /** Marks the background read in flight as stale, so that its response is dropped. */
  function forgetQuietReads() {
    quietRead = null
  }

  /** Calls have changed elsewhere: no page read before now is cached for the next visit. */
  function changed() {
    change({ keepFromRead: reads + 1 })
  }

  return {
    ask(next: KeyedRequest | null) {
      if (next?.key === current?.key) return
      current = next
      forgetQuietReads()
      owesRefresh = false
      if (next) void readFirst(next)
    },
    refresh,
    forgetQuietReads,
    changed,
    refreshAfterChange() {
      changed()
      forgetQuietReads()
      owesRefresh = true // Until the first response arrives.
      void refresh()
    },
  }
}

const firstPageOf = ({ request }: KeyedRequest) => queryOf(request.tab, request.filters, null)
