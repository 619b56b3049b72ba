import { expect, test } from 'vitest'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { groupCallsByDay, isRecentCall, monthEndMs } from './call-groups'

const WEDNESDAY = new Date(2026, 2, 11, 12)

const callOn = (year: number, month: number, day: number, hour = 10) =>
  ({ id: `${month}-${day}`, startedAtISO: new Date(year, month - 1, day, hour).toISOString() }) as CallListItem

const monthCounts = { '2026-01': 40, '2026-02': 30, '2026-03': 20 }

test('groups by local day and week, then by month; a month is counted only when all of it is older', () => {
  const calls = [
    callOn(2026, 3, 11, 0),
    callOn(2026, 3, 10, 23),
    callOn(2026, 3, 9),
    callOn(2026, 3, 2, 1),
    callOn(2026, 3, 1, 14), // March in UTC too, whatever the local zone.
    callOn(2026, 2, 20),
    callOn(2026, 1, 5),
  ]
  const groups = groupCallsByDay(calls, WEDNESDAY, { monthCounts, hasNextPage: true })
  expect(groups.map(({ label, count, items }) => [label, items.length, count])).toEqual([
    ['Today', 1, 1],
    ['Yesterday', 1, 1],
    ['Earlier this week', 1, 1],
    ['Last week', 1, 1],
    ['March 2026', 1, undefined],
    ['February 2026', 1, 30],
    ['January 2026', 1, 40],
  ])
  expect(calls.filter((call) => isRecentCall(call, WEDNESDAY))).toHaveLength(4)
})

test.each([
  { hasNextPage: true, count: undefined },
  { hasNextPage: false, count: 2 },
])('the last recent group may go on: next page $hasNextPage, count $count', ({ hasNextPage, count }) => {
  const calls = [callOn(2026, 3, 11), callOn(2026, 3, 11, 8)]
  expect(groupCallsByDay(calls, WEDNESDAY, { monthCounts, hasNextPage })[0]?.count).toBe(count)
})

test.each([
  { month: '2024-12', end: Date.UTC(2025, 0) },
  { month: '2024-13', end: null },
  { month: '2024-x', end: null },
  { month: '2024', end: null },
])('$month ends at $end', ({ month, end }) => expect(monthEndMs(month)).toBe(end))
