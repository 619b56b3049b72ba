/*
 * Checks the recurring page from the inside out: first the wording of dates, then the order in
 * which quick choices are saved, and last the whole page against a fake bridge. The date tests
 * pass in a fixed "now", so they don't depend on the day they run. The page test does use the real
 * clock, and therefore has a next run that is long past.
 */
import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { setWorkWorkspace } from '../../../renderer/shared/unsent/begin-work'
import { formatDue, formatNextRun } from './next-run-text'
import type { AgentSchedule } from './recurring-read'
import { useSavedChoice } from './use-saved-choice'
import { WebRecurring } from './web-recurring'

const NOW = new Date('2026-03-04T15:30:00Z') // A Wednesday. In Tokyo it is half past midnight on Thursday.

// Days are counted on the calendar of the schedule's zone. 01:00 UTC on March 5 is 20:00 on March
// 4 in New York, hence "Today". Six days ahead a weekday is enough, but at seven "Wed" would be
// read as today's, so the date joins it.
test.each([
  ['2026-03-04T14:00:00Z', 'UTC', 'Today at 14:00'], // Already past.
  ['2026-03-04T23:30:00Z', 'UTC', 'Today at 23:30'],
  ['2026-03-05T00:30:00Z', 'UTC', 'Tomorrow at 00:30'],
  ['2026-03-05T00:00:00Z', 'Asia/Tokyo', 'Today at 09:00'],
  ['2026-03-05T01:00:00Z', 'America/New_York', 'Today at 20:00'],
  ['2026-03-10T09:00:00Z', 'UTC', 'Tue at 09:00'],
  ['2026-03-11T09:00:00Z', 'UTC', 'Wed, Mar 11 · 09:00'],
  ['soon', 'UTC', '-'],
])('a run at %s in %s', (iso, timezone, text) => {
  expect(formatNextRun(iso, timezone, NOW)).toBe(text)
})

test('a zone that the computer does not know still shows a time', () => {
  // The fallback is the zone of the computer that runs the test, so just the shape of the text can
  // be checked.
  expect(formatNextRun('2026-03-04T16:00:00Z', 'Mars/Olympus', NOW)).toMatch(/ at \d\d:\d\d$/)
})

test.each([
  [null, 'Unscheduled'],
  ['whenever', '—'],
  ['2026-03-04T00:00:00Z', 'Today'],
  ['2026-03-05T00:00:00Z', 'Tomorrow'],
  ['2026-03-10T00:00:00Z', 'Tue'],
  ['2026-03-03T00:00:00Z', 'Tue, Mar 3'],
])('a task that is due %s', (iso, text) => {
  // Built from local parts, so it is noon on March 4 in whatever zone the test runs.
  expect(formatDue(iso, new Date(2026, 2, 4, 12))).toBe(text)
})

test('a due day counts from the day that the person has', () => {
  const eveningInNewYork = new Date('2026-03-05T01:00:00Z')
  // Plays a person whose local day is still the 4th, though it is the 5th in UTC.
  vi.spyOn(eveningInNewYork, 'getDate').mockReturnValue(4)
  expect(formatDue('2026-03-04T00:00:00Z', eveningInNewYork)).toBe('Today')
  expect(formatDue('2026-03-05T00:00:00Z', eveningInNewYork)).toBe('Tomorrow')
})

// The first choice goes out at once and the rest wait. In the second row "d" replaces "c" before
// "b" is answered, so "c" is never sent. In the fourth "c" fails and "b", the last one saved,
// comes back. In the fifth "a" must be sent although it was the initial value, because "b" was
// saved in between.
test.each([
  { choices: ['b', 'c'], outcomes: [true, true], sent: ['b', 'c'], shown: 'c' },
  { choices: ['b', 'c', 'd'], outcomes: [true, true], sent: ['b', 'd'], shown: 'd' },
  { choices: ['b', 'c'], outcomes: [false, true], sent: ['b', 'c'], shown: 'c' },
  { choices: ['b', 'c'], outcomes: [true, false], sent: ['b', 'c'], shown: 'b' },
  { choices: ['b', 'a'], outcomes: [true, true], sent: ['b', 'a'], shown: 'a' },
  { choices: ['b'], outcomes: [false], sent: ['b'], shown: 'a' },
])('choosing $choices quickly, with the outcomes $outcomes, ends on $shown', async (row) => {
  setWorkWorkspace({ id: 'tidewell', name: 'Tidewell' })
  onTestFinished(() => setWorkWorkspace(null))
  const sent: string[] = []
  // Keeps each save open until the test settles it by its index.
  const answers: ((saved: boolean) => void)[] = []
  const save = (choice: string, workspaceId: string) => {
    expect(workspaceId).toBe('tidewell')
    sent.push(choice)
    return new Promise<boolean>((resolve) => answers.push(resolve))
  }
  const { result } = renderHook(() => useSavedChoice<string>('a', save))
  act(() => {
    for (const choice of row.choices) result.current[1](choice)
  })
  // The newest choice shows before any save has been answered.
  expect(result.current[0]).toBe(row.choices.at(-1))
  setWorkWorkspace({ id: 'quiet', name: 'Quiet Schools' }) // What waits still belongs to the first.
  // One at a time, since the next save starts, and adds its resolver, only after the one before is
  // settled.
  for (const [at, outcome] of row.outcomes.entries()) await act(async () => answers[at]?.(outcome))
  expect([sent, result.current[0]]).toEqual([row.sent, row.shown])
})

/**
 * "soon" is no date, so the row begins with "-" and a real time can come only from a reply.
 */
const SURVEY: AgentSchedule = {
  id: '11111111-1111-4111-8111-111111111111',
  agentId: '22222222-2222-4222-8222-222222222222',
  agentName: 'Survey',
  description: 'Compares the measurements',
  status: 'active',
  schedule: { cadence: 'daily', timezone: 'Asia/Tokyo' },
  nextRunAt: 'soon',
  isManager: false,
}
const MANAGER = { ...SURVEY, id: '33333333-3333-4333-8333-333333333333', agentName: 'Vemra', isManager: true }

test('a new cadence shows its next run, and a refused pause comes back', async () => {
  const bridge = fakeBridge()
  render(<WebRecurring workspaceId="w" workspaceTasks={[]} agentSchedules={[SURVEY, MANAGER]} />)
  const cadence = screen.getByRole('combobox', { name: 'Change cadence for Survey' })
  await userEvent.click(cadence)
  await userEvent.click(screen.getByRole('option', { name: 'Weekly' }))
  expect([cadence.textContent, document.activeElement]).toEqual(['Weekly', cadence])
  // No timezone in the reply, so the row stays in Asia/Tokyo, where midnight UTC is 09:00. A past
  // run reads as "Today" on whatever day the test runs.
  const body = JSON.stringify({ nextRunAt: '2020-01-01T00:00:00Z' })
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 200, body })
  await screen.findByText('Today at 09:00') // In the zone that it had.

  const status = screen.getByRole('combobox', { name: 'Change status for Survey' })
  await userEvent.click(status)
  await userEvent.click(screen.getByRole('option', { name: 'Inactive' }))
  expect(status.textContent).toBe('Inactive')
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 500, body: null })
  await screen.findByText('Could not update the agent status. Please try again.')
  expect(status.textContent).toBe('Active')
  // toMatchObject also compares the length of an array, so there were exactly two requests, in
  // this order.
  expect(bridge.requests('tasks.webRequest').map(([request]) => request)).toMatchObject([
    { method: 'PATCH', body: '{"cadence":"weekly"}' },
    { method: 'POST', body: '{"action":"pause"}' },
  ])

  // The manager's picker is held back, so a click opens no list.
  await userEvent.click(screen.getByRole('combobox', { name: 'Change status for Vemra' }))
  expect(screen.queryByRole('listbox')).toBeNull()
})
