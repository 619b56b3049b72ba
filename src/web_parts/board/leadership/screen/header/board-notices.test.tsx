/*
 * Checks that the notice about an unfinished month follows the calendar of New York and not UTC.
 */
import { render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { sampleAgencyMonth } from '../../gallery/sample-agency'
import { buildLeadershipBoardFromSource } from '../../payload/build-board-from-source'
import { BoardNotices } from './board-notices'

afterEach(() => void vi.useRealTimers())

// New York is four hours behind UTC on these dates, so 03:00 UTC is 23:00 on 31 March, and 05:00
// UTC is 01:00 on 1 April.
test.each([
  ['2026-03-31T23:00:00Z', true],
  ['2026-04-01T03:00:00Z', true], // Still March in New York.
  ['2026-04-01T05:00:00Z', false],
])('on %s, whether March is said to be running: %s', (now, isRunning) => {
  // Only `Date` is faked, which leaves timers real. It comes before the render, because the
  // component asks for the present month then.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(now) })
  const current = { month: '2026-03', input: sampleAgencyMonth('2026-03'), overrides: [] }
  const view = buildLeadershipBoardFromSource({ current, previous: null, notices: [] })
  const { container } = render(<BoardNotices view={view} />)
  expect(container.textContent?.includes('March 2026 is not over yet')).toBe(isRunning)
})
