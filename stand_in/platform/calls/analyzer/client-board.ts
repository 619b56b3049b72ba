/*
 * Builds the client dashboard from calls that are already scored and visible to the caller. The
 * query's filters narrow them down, and the tiles, trend, rows and total all come from what is
 * left. The filter options come from the full list instead, so choosing one filter doesn't remove
 * the other choices. The order of the input is kept, and the trend relies on it to find the newest
 * call.
 */
import { type AnalyzerBoard, CALL_ANALYZER_LAST_30_DAYS } from '../../../../src/bridge/calls/call-analyzer'
import { DAY_MS, MINUTE_MS } from '../../../../src/bridge/time/time-units'
import type { RecordedCall } from '../create-call-history'
import { averageScore, gradeOf, scoreOf, tile, trendOf } from './call-scores'

/**
 * Limits the rows only; `totalCalls` and the tiles still count the rest.
 */
const ROWS = 50
const TREND_MONTHS = 6
/**
 * UTC as in `monthOf`. A month starts at midnight UTC, which in a zone west of it would still
 * carry the previous month's name.
 */
const MONTH_NAME = new Intl.DateTimeFormat('en-US', { month: 'short', timeZone: 'UTC' })

const monthOf = (at: number) => new Date(at).toISOString().slice(0, 7)
const distinct = (values: readonly string[]) => [...new Set(values)]

/** The board of the calls that pass the query's filters. `scored` is newest first. */
export function clientBoard(scored: readonly RecordedCall[], query: URLSearchParams, now: number): AnalyzerBoard {
  // The keys are also the names of the query's parameters. A call has to pass each active filter.
  const filters: Readonly<Record<string, (call: RecordedCall, wanted: string) => boolean>> = {
    period: ({ startedAt }, period) =>
      period === CALL_ANALYZER_LAST_30_DAYS ? startedAt > now - 30 * DAY_MS : monthOf(startedAt) === period,
    person: ({ recorder }, name) => recorder.name === name,
    type: (call, type) => typeOf(call) === type,
    q: ({ title, client }, text) => `${title ?? ''} ${client?.name ?? ''}`.toLowerCase().includes(text.toLowerCase()),
  }
  // A parameter that is missing or empty doesn't filter and doesn't count for `filtersActive`.
  const active = Object.entries(filters).filter(([key]) => query.get(key))
  const calls = scored.filter((call) => active.every(([key, passes]) => passes(call, query.get(key) ?? '')))
  return {
    filterOptions: {
      months: distinct(scored.map(({ startedAt }) => monthOf(startedAt))),
      people: distinct(scored.map(({ recorder }) => recorder.name)).sort(),
      types: distinct(scored.map(typeOf)).sort(),
    },
    typeFilterLead: 'Call type',
    tiles: tilesOf(calls),
    trend: trendOf('Average score by month', monthlyScores(calls, calls[0]?.startedAt ?? now)),
    calls: calls.slice(0, ROWS).map(rowOf),
    totalCalls: calls.length,
    filtersActive: active.length > 0,
  }
}

function typeOf({ durationMs }: RecordedCall): string {
  // The limits belong to the longer type: exactly 30 minutes is a Review, exactly 50 a Workshop.
  if (durationMs < 30 * MINUTE_MS) return 'Check-in'
  return durationMs < 50 * MINUTE_MS ? 'Review' : 'Workshop'
}

function tilesOf(calls: readonly RecordedCall[]) {
  const average = averageScore(calls)
  const strong = calls.filter((call) => gradeOf(scoreOf(call))?.grade === 'A').length
  // Calls without a client add nothing here, and a client with several calls counts once.
  const clients = distinct(calls.flatMap(({ client }) => client?.id ?? [])).length
  const minutes = calls.reduce((sum, { durationMs }) => sum + durationMs / MINUTE_MS, 0)
  // Null without calls, which avoids dividing by zero and shows a dash. For the share of strong
  // calls the total is multiplied by 100: 3 of 8 gives 300 / 8, rounded to 38%.
  const perCall = (total: number) => (calls.length === 0 ? null : Math.round(total / calls.length))
  return [
    tile('Average score', average, '/ 100', average === null ? null : `Grade ${gradeOf(average)?.grade}`),
    tile('Calls scored', calls.length, null, `With ${clients} ${clients === 1 ? 'client' : 'clients'}`),
    tile('Strong calls', perCall(100 * strong), '%', `${strong} with grade A`),
    tile('Average length', perCall(minutes), 'min', `${Math.round(minutes / 60)} h in all`),
  ]
}

/**
 * Six months, oldest first, ending with the month of `until`: the newest call that passed the
 * filters, or now if none did.
 */
function monthlyScores(calls: readonly RecordedCall[], until: number) {
  const last = new Date(until)
  return Array.from({ length: TREND_MONTHS }, (_, index) => {
    // `Date.UTC` carries a negative month into the year before. If the last month is February (1),
    // index 0 gives -4, which is September.
    const start = Date.UTC(last.getUTCFullYear(), last.getUTCMonth() + index + 1 - TREND_MONTHS)
    // A month without calls stays in the trend with a null value.
    const inMonth = calls.filter(({ startedAt }) => monthOf(startedAt) === monthOf(start))
    return { label: MONTH_NAME.format(start), value: averageScore(inMonth) }
  })
}

function rowOf(call: RecordedCall) {
  const score = scoreOf(call)
  return {
    callId: call.id,
    grade: gradeOf(score)?.grade ?? null,
    title: call.title,
    startedAtISO: new Date(call.startedAt).toISOString(),
    clientName: call.client?.name ?? null,
    hostName: call.recorder.name,
    callType: typeOf(call),
    score,
    scoreLabel: gradeOf(score)?.label ?? null,
  }
}
