import type { InboxCount } from '../../../bridge/inbox/inbox-list'
import { createSnapshot } from '../../shared/reads/create-snapshot'

/** Shorter than the interval of the reads, so that no tick finds the previous one's answer still fresh. */
const FRESH_FOR_MS = 30_000

export type CountBox = 'inbox' | 'email' | 'mention'
export type InboxCountStore = ReturnType<typeof createInboxCount>

type Shown = { readonly scope: string | null; readonly counts: InboxCount | null }

/** How much waits in the inbox. The person's own actions lower it at once; reads are numbered so that none counts twice. */
export function createInboxCount(now: () => number) {
  const store = createSnapshot<Shown>({ scope: null, counts: null })
  let readsStarted = 0
  let shownRead = 0
  /** The answers of reads numbered below this are ignored. */
  let dropBelow = 0
  let readOut: number | null = null
  let answeredAt: number | null = null

  async function read() {
    if (store.get().scope === null) return
    const number = ++readsStarted
    readOut = number
    const answer = await vemra.inbox.count().catch((error) => console.warn('inbox.count_failed', error))
    if (readOut === number) readOut = null
    if (number < shownRead || number < dropBelow) return
    shownRead = number
    answeredAt = now()
    const isOk = answer?.status === 'ok'
    store.change({ counts: isOk ? { total: answer.total, email: answer.email, mentions: answer.mentions } : null })
  }

  function dropReadsOut() {
    dropBelow = readsStarted + 1
    readOut = null
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    /** Take it when an action is sent, and pass it to `lower`. */
    shownRead: () => shownRead,
    reread: () => void read(),

    setScope(scope: string | null) {
      dropReadsOut()
      answeredAt = null
      store.change({ scope, counts: null })
      void read()
    },

    readIfDue() {
      const isFresh = answeredAt !== null && now() - answeredAt < FRESH_FOR_MS
      if (readOut === null && !isFresh) void read()
    },

    lower(scope: string, shownAtPress: number, box: CountBox = 'inbox') {
      const { scope: current, counts } = store.get()
      if (scope !== current || !counts) return
      const { total, email, mentions } = counts
      const part = { inbox: total - email, email, mention: mentions ?? total - email }[box]
      // A count that arrived since the press may include the change already.
      if (shownRead !== shownAtPress || part <= 0) return void read()
      dropReadsOut()
      store.change({
        counts: {
          total: total - 1,
          email: box === 'email' ? email - 1 : email,
          mentions: box === 'mention' && mentions !== null ? mentions - 1 : mentions,
        },
      })
    },
  }
}
