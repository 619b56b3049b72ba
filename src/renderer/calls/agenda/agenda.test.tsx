/*
 * Checks the agenda from its pure functions up to the rendered card: which meetings are listed at
 * a given time, how blocks are placed, and how the card and the meetings hook follow the clock.
 * The tests run on a fake clock, which they set to an instant or move on by the minute. The
 * exception is the change of clocks, which needs a time zone of its own and so a separate process.
 * Queries such as `getByText` throw when nothing matches, so a bare call is an assertion too.
 */
import { execFileSync } from 'node:child_process'
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { AgendaCard } from './agenda-card'
import { blocksOf, placeBlocks } from './day-blocks'
import { laterMeetings, selectAgenda } from './select-agenda'
import { useMeetings } from './use-meetings'

// The real clock comes back after each test, so that no fake time leaks into the next.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** `start` is in local time. */
function meeting(title: string, start: string, minutes = 30): UpcomingMeeting {
  // A date and time without an offset is parsed as local time, and `toISOString` then writes the
  // same instant in UTC. The expectations therefore hold in the zone of any machine that has no
  // clock change at these times.
  const at = (offset: number) => new Date(Date.parse(start) + offset * 60_000).toISOString()
  // The title is also the id, so a test can find a join request by the meeting's name. Titles
  // within a test must differ.
  return { id: title, title, startsAt: at(0), endsAt: at(minutes), platform: 'meet', attendees: [] }
}
const titles = (meetings: readonly UpcomingMeeting[]) => meetings.map(({ title }) => title).join(' ')

// At 09:00 four meetings remain but three are listed, which leaves 1 more. `long` lasts until
// 13:15 but is gone at 11:15, an hour after its start, while `point`, which has no length, still
// stands 55 minutes after its own. At 00:00 `midnight` moves from later to today, and `late` is
// gone although it runs until 00:45.
test.each([
  { now: '2026-03-10T09:00', today: 'short long point', more: 1, later: 'midnight' },
  { now: '2026-03-10T10:30', today: 'long point late', more: 0, later: 'midnight' },
  { now: '2026-03-10T11:15', today: 'point late', more: 0, later: 'midnight' },
  { now: '2026-03-10T23:59', today: 'late', more: 0, later: 'midnight' },
  { now: '2026-03-11T00:00', today: 'midnight', more: 0, later: '' },
  { now: '2026-03-11T00:30', today: '', more: 0, later: '' },
])('at $now the agenda lists "$today"', ({ now, ...expected }) => {
  // They are out of order on purpose of the check: the expected lists are sorted by start.
  const meetings = [
    meeting('midnight', '2026-03-11T00:00'),
    meeting('late', '2026-03-10T23:45', 60),
    meeting('short', '2026-03-10T10:00'),
    meeting('long', '2026-03-10T10:15', 180),
    meeting('point', '2026-03-10T10:20', 0),
  ]
  const { shown, more } = selectAgenda(meetings, Date.parse(now))
  const later = laterMeetings(meetings, Date.parse(now)).flatMap((day) => day.meetings)
  expect({ today: titles(shown), more, later: titles(later) }).toEqual(expected)
})

test('a block keeps to the wall clock on the days when the clocks change', () => {
  // A worker thread can't change its zone, so this runs in a process of its own.
  const script = `
    import { blocksOf } from './src/renderer/calls/agenda/day-blocks.ts'
    for (const startsAt of ['2026-03-29T10:00', '2026-03-29T01:30', '2026-10-25T10:00', '2026-10-25T23:30']) {
      const [{ start, end }] = blocksOf([{ startsAt, endsAt: new Date(Date.parse(startsAt) + 3_600_000).toJSON() }], [])
      console.log(start + ' to ' + end)
    }`
  const output = execFileSync(process.execPath, ['--import=tsx', '--input-type=module', '--eval', script], {
    env: { ...process.env, TZ: 'Europe/Oslo' },
  })
  // On 29 March the clocks in Oslo skip from 02:00 to 03:00, so an hour from 01:30 ends at 03:30
  // and is drawn as two. The last meeting ends at 00:30 the next day and is cut at 24.
  expect(String(output).trim().split('\n')).toEqual(['10 to 11', '1.5 to 3.5', '10 to 11', '23.5 to 24'])
})

test('blocks that overlap share the width, and the others keep all of it', () => {
  const at = (time: string, minutes: number) => meeting(time, `2026-03-10T${time}`, minutes)
  const meetings = [at('09:00', 120), at('09:30', 30), at('10:00', 30), at('11:00', 5), at('11:10', 5), at('12:00', 30)]
  const places = placeBlocks(blocksOf(meetings, [])).map(({ lane, lanes }) => `${lane + 1}/${lanes}`)
  // The block at 10:00 takes over the second lane, which is free again by then. At 11:00 both
  // lanes are free, so a new group starts. Its first block lasts 5 minutes but is drawn as half an
  // hour, to 11:30, so the one at 11:10 needs a lane beside it. At 12:00 nothing overlaps.
  expect(places).toEqual(['1/2', '2/2', '2/2', '1/2', '2/2', '1/1'])
})

test('a day of twelve meetings moves on at once after sleep, to its end', () => {
  const meetings = Array.from({ length: 12 }, (_, index) => meeting(`M${index}`, `2026-03-10T${10 + index}:00`))
  // Setting the system time fires no timers, which is how a sleep looks to the page. The focus
  // event then makes the card read the clock.
  const wakeAt = (time: string) => {
    vi.setSystemTime(Date.parse(`2026-03-10T${time}`))
    fireEvent.focus(window)
  }
  wakeAt('09:00')
  render(<AgendaCard state={{ status: 'on', meetings }} />)
  // Three of the twelve are listed.
  screen.getByText('9 more today')
  wakeAt('19:55')
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    expect.stringContaining('M10in 5 min'),
    expect.stringContaining('M11in 1 h 5 min'),
  ])
  // The last meeting, M11, ended at 21:30.
  wakeAt('22:00')
  screen.getByText('No more meetings today.')
})

test('one meeting is joined at a time, and a failure shows until its meeting has ended', async () => {
  // One minute before Review ends, so that a single tick later on takes the clock to its end.
  vi.setSystemTime(Date.parse('2026-03-10T10:29'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  const meetings = [meeting('Review', '2026-03-10T10:00'), meeting('Lunch', '2026-03-10T12:00')]
  render(<AgendaCard state={{ status: 'on', meetings }} />)
  fireEvent.click(screen.getByRole('button', { name: 'Join Review' }))
  // This click comes while the first join is still pending, so it must send no request.
  fireEvent.click(screen.getByRole('button', { name: 'Join Lunch' }))
  screen.getByRole('button', { name: 'Joining Review' })
  expect(bridge.requests('meetings.join')).toEqual([['Review']])

  await bridge.fail('meetings.join')
  screen.getByRole('alert')
  // The clock reaches 10:30, the end of Review, and the error goes with it.
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  expect(screen.queryByRole('alert')).toBe(null)
})

test('the clock re-renders the calls page only when the number of upcoming meetings changes', async () => {
  vi.setSystemTime(Date.parse('2026-03-10T10:00'))
  const meetings = [meeting('Review', '2026-03-10T10:00'), meeting('Standup', '2026-03-11T09:00')]
  fakeBridge({ meetings: { getState: async () => ({ status: 'on', meetings }) } })
  // Gets one entry for each render, so its length shows how often the hook re-rendered its user.
  const counts: (number | null)[] = []
  renderHook(() => counts.push(useMeetings().upcomingCount))
  for (let minute = 0; minute < 40; minute += 1) await act(() => vi.advanceTimersByTimeAsync(60_000))
  // Null stands until the state has been read, then both meetings count, then only Standup once
  // Review is over. Forty ticks caused just one render.
  expect(counts).toEqual([null, 2, 1])
})
