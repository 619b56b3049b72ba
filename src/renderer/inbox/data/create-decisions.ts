import type { InboxNotice, InboxRow } from '../../../bridge/inbox/inbox-list'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { createSnapshot, withEntry } from '../../shared/reads/create-snapshot'
import type { CountBox } from '../count/create-inbox-count'
import type { PillControls } from '../count/use-inbox-pill'
import { inboxNoticeTitle, inboxRowTitle } from '../rows/row-text'
import type { InboxLists } from './create-inbox-lists'
import { type InboxData, rowKey, withRowsBack } from './inbox-data'
import {
  type ActionOutcome,
  type InboxAction,
  inboxDecisionOutcome,
  inboxMarkReadOutcome,
  type Verb,
} from './inbox-outcomes'
import { asThrown } from './read-state'

export type DecisionsStore = ReturnType<typeof createDecisions>

type Entry = {
  readonly action: InboxAction
  /** How many pending reads had started when main answered. Null while the request is out. */
  readonly until: number | null
  /** A decision's row, as it was when pressed. */
  readonly row: InboxRow | null
}
/** By the `rowKey` of the decision or the mention. */
type Entries = ReadonlyMap<string, Entry>

type Deps = {
  readonly scope: string
  readonly pill: PillControls
  /** Drops the pending page that was kept for the next visit. */
  readonly forgetKeptPage: () => void
}

/**
 * Approves, rejects and marks read in one workspace. It outlives a visit to the inbox, so that somebody who comes back
 * while a request is out finds its row busy, and then decided.
 */
export function createDecisions({ scope, pill, forgetKeptPage }: Deps) {
  const store = createSnapshot<{ readonly entries: Entries }>({ entries: new Map() })
  let lists: InboxLists | null = null

  const put = (key: string, entry: Entry | undefined) =>
    store.change({ entries: withEntry(store.get().entries, key, entry) })

  async function run(key: string, subject: string, busy: Entry, box: CountBox, send: () => Promise<ActionOutcome>) {
    if (store.get().entries.get(key)?.until === null) return
    const shownAtPress = pill.shownRead()
    const say = lateNoteFromHere()
    lists?.pendingChanged()
    put(key, busy)

    const { action, effects } = await send()
    if (effects.lowerCount) pill.lower(scope, shownAtPress, box)
    if (effects.rereadCount) pill.reread()
    if ('message' in action && !lists?.showsPending()) say(withSubject(action.message, subject))
    if (!lists) {
      forgetKeptPage()
      return put(key, undefined)
    }
    if (effects.newRow) lists.showNewRow(effects.newRow)
    if (effects.completedStale) lists.markCompletedStale()
    if (effects.reloadList) lists.reloadPending()
    // After the reload has started, so that the outcome can still be read once that is shown.
    const until = lists.pendingReadsStarted()
    lists.pendingChanged(until)
    put(key, { ...busy, action, until })
  }

  return {
    get: store.get,
    subscribe: store.subscribe,

    /** Joins a visit's lists. Outcomes end with the visit, because the next one numbers its reads anew. */
    attach(visit: InboxLists) {
      lists = visit
      return () => {
        lists = null
        store.change({ entries: new Map([...store.get().entries].filter(([, { until }]) => until === null)) })
      }
    },

    decide(row: InboxRow, verb: Verb) {
      const busy: Entry = { action: { status: 'busy', verb }, until: null, row }
      void run(rowKey(row), inboxRowTitle(row), busy, 'inbox', async () => {
        const message = row.details?.kind === 'decision' ? row.details.send : null
        const sent = verb === 'approve' ? vemra.inbox.approve(row.id, message) : vemra.inbox.reject(row.id)
        return inboxDecisionOutcome(verb, await sent.catch(asThrown(`inbox.${verb}_failed`)))
      })
    },

    markRead(notice: InboxNotice) {
      void run(
        rowKey(notice),
        inboxNoticeTitle(notice),
        { action: { status: 'busy' }, until: null, row: null },
        'mention',
        async () =>
          inboxMarkReadOutcome(await vemra.inbox.markMentionRead(notice.id).catch(asThrown('inbox.mark_read_failed'))),
      )
    },
  }
}

/** An action shows until the list shows a read that started after main had answered. */
const isKept = ({ until }: Entry, shownRead: number) => until === null || shownRead <= until

const staysOnScreen = ({ status }: InboxAction) => status !== 'failed'

export function keptAction(entries: Entries, of: InboxRow | InboxNotice, shownRead: number): InboxAction | null {
  const entry = entries.get(rowKey(of))
  return entry && isKept(entry, shownRead) ? entry.action : null
}

/** The pending list with the decisions that the person has just made, and without the mentions just read. */
export function inboxDataWithActions(data: InboxData, entries: Entries, shownRead: number): InboxData {
  const kept = [...entries.values()].filter((entry) => isKept(entry, shownRead) && staysOnScreen(entry.action))
  const rows = kept.flatMap(({ row }) => row ?? [])
  const notices = data.notices.filter((notice) => keptAction(entries, notice, shownRead)?.status !== 'read')
  return withRowsBack(notices.length === data.notices.length ? data : { ...data, notices }, rows)
}
