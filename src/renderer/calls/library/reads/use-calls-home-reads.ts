import { useState } from 'react'
import type { CallListItem, CallListPage } from '../../../../bridge/calls/call-list'
import { botStillWorking } from '../../../../bridge/calls/call-values'
import { daysBetween } from '../../../shared/dates/local-day'
import { hasActiveFilter } from '../filters/calls-filters'
import { isRecentCall } from '../list/call-groups'

export type Client = CallListPage['result']['clientOptions'][number]
type HomeReads = {
  readonly recentCount: number | null
  readonly clients: readonly Client[] | null
  readonly todayCalls: readonly CallListItem[] | null
}

const NOTHING_YET: HomeReads = { recentCount: null, clients: null, todayCalls: null }

/** The data of the column and the agenda comes from the loaded pages. It is kept when a later page of the same workspace omits it. */
export function useCallsHomeReads(page: CallListPage | null, today: Date, workspace: string | null): HomeReads {
  const [seen, setSeen] = useState({ page: null as CallListPage | null, today, workspace, reads: NOTHING_YET })
  if (seen.page === page && seen.today === today && seen.workspace === workspace) return seen.reads
  const kept = seen.today === today ? seen.reads : { ...seen.reads, todayCalls: null } // They are yesterday's now.
  const before = seen.workspace === workspace ? kept : NOTHING_YET
  const reads = page ? { ...before, ...readsOf(page, today) } : before
  setSeen({ page, today, workspace, reads })
  return reads
}

/** Not while it runs, and not where the notetaker never got in, or failed before it recorded anything. */
const wasRecorded = ({ recorderLive, recorderJoinFailure, durationMs }: CallListItem) =>
  !botStillWorking(recorderLive) && !recorderJoinFailure && (durationMs !== null || recorderLive !== 'failed')

function readsOf(page: CallListPage, today: Date): Partial<HomeReads> {
  const { items, nextCursor, clientOptions } = page.result
  const clients = clientOptions.length > 0 ? { clients: clientOptions } : {}
  if (page.tab !== 'my' || hasActiveFilter(page)) return clients
  const recent = items.filter((call) => isRecentCall(call, today))
  const isWhole = nextCursor === null || recent.length < items.length
  const todayCalls = recent.filter(
    (call) => wasRecorded(call) && call.startedAtISO && daysBetween(new Date(call.startedAtISO), today) === 0,
  )
  return { ...clients, recentCount: isWhole ? recent.length : null, todayCalls }
}
