import type { CallListPage } from '../../../../bridge/calls/call-list'

export type LaterPage = { readonly cursor: string; readonly page: CallListPage }
export type CallsMoreState = {
  /** The list that the pages belong to: they never show under another one's first page. */
  readonly base: string | null
  readonly pages: readonly LaterPage[]
  readonly status: 'idle' | 'loading' | 'failed'
  /** True while any later page is loading, including background rereads. */
  readonly busy: boolean
}

export const NOTHING_MORE: CallsMoreState = { base: null, pages: [], status: 'idle', busy: false }

type Work = { readonly kind: 'load' | 'reread' }
type ReadPage = (first: CallListPage, cursor: string) => Promise<CallListPage | null>

/** Reads the pages after the first, one at a time, and reads them again when the first page has moved. */
export function createMoreReader(readPage: ReadPage, tell: (state: CallsMoreState) => void) {
  let first: CallListPage | null = null
  let state = NOTHING_MORE
  let running: Work | null = null
  /** Work that was requested while another read was running. */
  let owed = { reread: false, load: false }
  /** A reread that failed is tried again with the next read of the first page, not at once. */
  let lastRereadFrom: string | null = null
  let stopped = false

  function change(next: Partial<CallsMoreState>) {
    state = { ...state, ...next }
    if (!stopped) tell(state)
  }

  async function run(kind: Work['kind'], read: (first: CallListPage) => Promise<Partial<CallsMoreState>>) {
    if (!first) return
    const mine = { kind }
    running = mine
    change({ busy: true, ...(kind === 'load' && { status: 'loading' }) })
    const result = await read(first)
    if (running !== mine) return // The list has changed since.
    running = null
    change({ ...result, busy: false })
    if (!stopped) goOn()
  }

  function goOn() {
    if (owed.reread) {
      owed.reread = false
      rereadLoaded()
    } else if (owed.load) {
      owed.load = false
      loadMore()
    } else followFirstPage()
  }

  function loadMore() {
    if (running) {
      if (running.kind === 'reread') owed.load = true
      return
    }
    const cursor = (state.pages.at(-1)?.page ?? first)?.result.nextCursor
    if (!cursor) return
    void run('load', async (from) => {
      const page = await readPage(from, cursor)
      return page ? { pages: [...state.pages, { cursor, page }], status: 'idle' } : { status: 'failed' }
    })
  }

  function rereadLoaded() {
    if (!first || state.pages.length === 0) return
    if (running) {
      owed.reread = true
      return
    }
    lastRereadFrom = first.result.nextCursor
    void run('reread', async (from) => {
      const wanted = state.pages.length
      const pages: LaterPage[] = []
      for (let cursor = from.result.nextCursor; cursor && pages.length < wanted; ) {
        const page = await readPage(from, cursor)
        if (!page) return {}
        pages.push({ cursor, page })
        cursor = page.result.nextCursor
      }
      return { pages }
    })
  }

  /** New calls push old ones off the first page. The later pages must begin where it ends now. */
  function followFirstPage() {
    const [held] = state.pages
    const next = first?.result.nextCursor
    if (!first || !held) return
    if (!next) change({ pages: [], status: 'idle' })
    else if (held.cursor !== next && lastRereadFrom !== next) rereadLoaded()
  }

  return {
    show(base: string | null, page: CallListPage | null) {
      first = page
      if (!running) lastRereadFrom = null
      if (base === state.base) return followFirstPage()
      running = null
      owed = { reread: false, load: false }
      lastRereadFrom = null
      change({ ...NOTHING_MORE, base })
    },
    loadMore,
    rereadLoaded,
    start() {
      stopped = false
    },
    stop() {
      stopped = true
    },
  }
}
