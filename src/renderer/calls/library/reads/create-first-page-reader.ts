import type { CallListAnswer, CallListPage, CallListQuery, CallsTab } from '../../../../bridge/calls/call-list'
import { type CallsFilters, queryOf } from '../filters/calls-filters'

export type CallsRequest = { readonly workspace: string; readonly tab: CallsTab; readonly filters: CallsFilters }
/** Two questions are the same when their keys are: a retry has a key of its own. */
export type CallsQuestion = { readonly key: string; readonly request: CallsRequest }
export type ShownPage = CallsRequest & { readonly page: CallListPage; readonly read: number }

export type FirstPageState = {
  /** The newest answer, and the key of the question that it belongs to. */
  readonly landed: { readonly key: string; readonly answer: CallListAnswer | { readonly status: 'rejected' } } | null
  /** Stays while other questions are asked. */
  readonly shown: ShownPage | null
  /** Pages of older reads may be out of date, and are not kept for the next visit. */
  readonly keepFromRead: number
}

type Deps = {
  readonly list: (query: CallListQuery) => Promise<CallListAnswer>
  /** What a former visit left, and the question that it answers. It counts as read 0. */
  readonly start: FirstPageState & { readonly question: CallsQuestion | null }
  readonly tell: (state: FirstPageState) => void
}

/** Reads the first page of calls: loudly when the question changes, and quietly when only the calls may have. */
export function createFirstPageReader({ list, start, tell }: Deps) {
  let { question, ...state } = start
  let reads = 0
  let quietRead: Promise<void> | null = null
  let owesRefresh = false

  function change(next: Partial<FirstPageState>) {
    state = { ...state, ...next }
    tell(state)
  }

  function land({ key, request }: CallsQuestion, read: number, answer: CallListAnswer | { status: 'rejected' }) {
    const shown = answer.status === 'ok' ? { ...request, page: answer.page, read } : state.shown
    change({ landed: { key, answer }, shown })
  }

  async function readFirst(asked: CallsQuestion) {
    reads += 1
    const read = reads
    const answer = await list(firstPageOf(asked)).catch((error) => {
      console.error('calls.list_failed', error)
      return { status: 'rejected' } as const
    })
    if (question !== asked) return
    land(asked, read, answer)
    if (owesRefresh) void refresh()
  }

  async function readQuietly(asked: CallsQuestion, isWanted: () => boolean) {
    reads += 1
    const read = reads
    try {
      const answer = await list(firstPageOf(asked))
      if (isWanted() && answer.status !== 'unavailable') land(asked, read, answer)
    } catch (error) {
      console.warn('calls.refresh_failed', error)
    }
  }

  /** Looks again without a sign of it. Whoever asks while one runs shares it. */
  function refresh(): Promise<void> {
    if (!question || state.landed?.key !== question.key) return Promise.resolve()
    owesRefresh = false
    if (quietRead) return quietRead
    const mine: Promise<void> = readQuietly(question, () => quietRead === mine).finally(() => {
      if (quietRead === mine) quietRead = null
    })
    quietRead = mine
    return mine
  }

  /** The answer of a quiet read that is on its way is out of date, and will be dropped. */
  function forgetQuietReads() {
    quietRead = null
  }

  /** Calls have changed elsewhere: no page read before now is kept for the next visit. */
  function changed() {
    change({ keepFromRead: reads + 1 })
  }

  return {
    ask(next: CallsQuestion | null) {
      if (next?.key === question?.key) return
      question = next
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
      owesRefresh = true // Until the first answer is there.
      void refresh()
    },
  }
}

const firstPageOf = ({ request }: CallsQuestion) => queryOf(request.tab, request.filters, null)
