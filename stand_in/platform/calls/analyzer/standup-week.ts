/*
 * Turns a list of scored calls into one week's report: tiles, a trend, an entry per call and one
 * per participant. The week key becomes the timestamp of a week's start, and callsOfWeek picks the
 * calls whose own week start equals it, both for the chosen week and for each point of the trend.
 * Nothing is stored, and the clock comes in as an argument.
 */
import type { StandupWeek } from '../../../../src/bridge/calls/call-analyzer'
import { MINUTE_MS, WEEK_MS } from '../../../../src/bridge/time/time-units'
import { type RecordedCall, startOfWeek } from '../create-call-history'
import { averageScore, gradeOf, scoreOf, tile, trendOf } from './call-scores'

const TREND_WEEKS = 6
/** Below this score, a standup left out something that it must cover. */
const MUST_HIT_SCORE = 62
const DAY = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', timeZone: 'UTC' })
const WEEKDAY = new Intl.DateTimeFormat('en-US', { weekday: 'long', timeZone: 'UTC' })

const keyOf = (monday: number) => new Date(monday).toISOString().slice(0, 10)

/** One week of the studio's own meetings. A week's key is the date of its Monday; without one it is this week. */
export function standupWeek(scored: readonly RecordedCall[], weekKey: string | null, now: number): StandupWeek {
  // A missing or unreadable key parses to NaN, which is falsy, so now takes over.
  const monday = startOfWeek(Date.parse(weekKey ?? '') || now)
  const callsOfWeek = (start: number) => scored.filter(({ startedAt }) => startOfWeek(startedAt) === start)
  const calls = callsOfWeek(monday).toReversed()
  const days = calls.map((call) => ({
    callId: call.id,
    dayLabel: [WEEKDAY.format(call.startedAt), call.title].filter(Boolean).join(' · '),
    mustHitMissed: scoreOf(call) < MUST_HIT_SCORE,
    points: scoreOf(call),
    label: gradeOf(scoreOf(call))?.label ?? null,
  }))
  // Oldest first: index 0 lies five weeks before monday, and index 5 is monday itself. Each value
  // must equal a result of startOfWeek exactly, or callsOfWeek finds nothing for it.
  const weeks = Array.from({ length: TREND_WEEKS }, (_, index) => monday + (index + 1 - TREND_WEEKS) * WEEK_MS)
  const minutes = calls.reduce((sum, { durationMs }) => sum + durationMs / MINUTE_MS, 0)
  return {
    prev: keyOf(monday - WEEK_MS),
    next: monday < startOfWeek(now) ? keyOf(monday + WEEK_MS) : null,
    label: `Week of ${DAY.format(monday)}`,
    tiles: [
      tile('Average points', averageScore(calls), '/ 100', null),
      tile('Standups', calls.length, null, null),
      tile('Must-hits missed', days.filter(({ mustHitMissed }) => mustHitMissed).length, null, null),
      tile('Time spent', Math.round(minutes), 'min', null),
    ],
    trend: trendOf(
      'Average points by week',
      weeks.map((start) => ({ label: DAY.format(start), value: averageScore(callsOfWeek(start)) })),
    ),
    days,
    people: peopleOf(calls),
  }
}

/** Everybody in a meeting is taken to talk equally long. */
function peopleOf(calls: readonly RecordedCall[]) {
  return [...new Set(calls.flatMap(({ team }) => team))].map((person) => {
    const joined = calls.filter(({ team }) => team.includes(person))
    // A call of 30 minutes with a team of three and one of 20 with four give 10 and 5, on average
    // 7.5, which is shown as 8 min. Neither divisor can be zero, as the person is in at least one
    // of these teams.
    const talkMs = joined.reduce((sum, { durationMs, team }) => sum + durationMs / team.length, 0) / joined.length
    return {
      key: person.id,
      initials: person.name.replace(/(\S)\S*\s*/gu, '$1').slice(0, 2),
      name: person.name,
      joinedText: `Joined ${joined.length} of ${calls.length}`,
      avgTalkText: `${Math.round(talkMs / MINUTE_MS)} min`,
    }
  })
}
