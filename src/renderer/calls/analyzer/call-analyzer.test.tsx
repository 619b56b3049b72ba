/*
 * Tests the page and the column's section against a fake bridge, and the trend's scale and line
 * directly. The component tests render, answer the waiting request by hand, and then check what
 * was sent or what is on screen. A read stays open until the test answers it, which leaves room to
 * act in between.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { AnalyzerDashboard } from '../../../bridge/calls/call-analyzer'
import { CallAnalyzerPage } from './call-analyzer-page'
import { CallAnalyzerSection } from './call-analyzer-section'
import { scaleOf, segments } from './trend-card'
import { CallAnalyzerColumnContext, useCallAnalyzerViews } from './use-call-analyzer-views'

// Keeps the fake timers of openBoard from leaking into tests that need real ones.
afterEach(() => vi.useRealTimers())

const pointsOf = (values: readonly (number | null)[]) => values.map((value) => ({ label: '', value }))

// The expected points run from x 6 to 594, and from y 90 at low up to y 6 at high. On a scale of
// 40 to 80, 50 lies a quarter of the way up: 90 − 0.25 × 84 = 69. The 150 lies above its scale and
// is held at the top, 6.
test.each([
  { values: [], low: 0, high: 100, runs: [] },
  { values: [50, 70], low: 40, high: 80, runs: ['6.0,69.0 594.0,27.0'] },
  { values: [0], low: 0, high: 10, runs: ['6.0,90.0'] },
  { values: [150], low: 0, high: 100, runs: ['6.0,6.0'] },
  { values: [50, 50, null, 50], low: 40, high: 60, runs: ['6.0,48.0 202.0,48.0', '594.0,48.0'] },
])('the trend of $values', ({ values, low, high, runs }) => {
  expect(scaleOf(pointsOf(values))).toEqual({ low, high })
  // Four points stand 196 apart, at 6, 202, 398 and 594. The null at 398 ends the first run, and
  // the last value becomes a run of one point.
  expect(segments(pointsOf(values))).toEqual(runs)
})

/**
 * The name ends up in the heading, which is how the tests tell one answer from another. At least
 * one person is needed, or the person filter isn't drawn.
 */
function boardNamed(name: string, people = ['Noor']) {
  const dashboard: AnalyzerDashboard = {
    view: { name },
    scorecard: { name: 'Listening' },
    standup: null,
    board: {
      filterOptions: { months: [], people, types: [] },
      typeFilterLead: null,
      tiles: [],
      trend: null,
      calls: [],
      totalCalls: 0,
      filtersActive: false,
    },
  }
  return { status: 'ok', dashboard } as const
}

async function openBoard() {
  // Has to come before any typing, so that the search's timer is one the test can advance.
  vi.useFakeTimers()
  const bridge = fakeBridge()
  render(<CallAnalyzerPage viewId="1" name="Board" hidden={false} callChanges={0} onOpenCall={() => {}} />)
  // The filter bar appears only with a ready dashboard, so the first read is answered here.
  await bridge.answer('callAnalyzer.get', boardNamed('First'))
  return { bridge, filtersSent: () => bridge.requests('callAnalyzer.get').map(([{ filters }]) => filters) }
}
const change = (name: string, value: string) => fireEvent.change(screen.getByLabelText(name), { target: { value } })
/**
 * Well past the 300 ms that the search waits.
 */
const pauseTyping = () => act(() => vi.advanceTimersByTimeAsync(1_000))

test('the search is sent trimmed after a pause, and clearing the filters drops one that is waiting', async () => {
  const { filtersSent } = await openBoard()
  change('Search the scored calls', ' ec')
  change('Search the scored calls', ' echo ')
  // Picked while " echo " still waits. It goes out at once, and the search then follows with the
  // person included, so the timer must have used the newest filters.
  change('Person', 'Noor')
  await pauseTyping()
  change('Search the scored calls', 'balcony')
  // "balcony" is still waiting here. The remount cancels it, so the last request is {}.
  fireEvent.click(screen.getByRole('button', { name: 'Clear filters' }))
  await pauseTyping()
  expect(filtersSent()).toEqual([{}, { person: 'Noor' }, { person: 'Noor', q: 'echo' }, {}])
  expect(screen.getByRole<HTMLInputElement>('searchbox').value).toBe('')
})

test('a late answer is dropped, and a failed read keeps the focus on the page and its filters for the retry', async () => {
  const { bridge, filtersSent } = await openBoard()
  change('Person', 'Noor')
  change('Period', 'last-30-days')
  // Answers the read for the person alone, which the period has overtaken.
  await bridge.answer('callAnalyzer.get', boardNamed('Late'))
  // An assertion in itself, as getByRole throws when nothing matches.
  screen.getByRole('heading', { name: 'First' })

  screen.getByLabelText('Period').focus()
  await bridge.answer('callAnalyzer.get', { status: 'unavailable', retryAfterMs: null })
  // Matched without a name, because the title has gone back from "First" to "Board".
  expect(document.activeElement).toBe(screen.getByRole('heading'))
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  // The filter bar is gone during the retry, yet the request still carries both filters, as the
  // page holds them.
  expect(screen.queryByLabelText('Period')).toBe(null)
  expect(filtersSent().at(-1)).toEqual({ person: 'Noor', period: 'last-30-days' })
})

test('a choice that the board no longer offers still shows while it filters', async () => {
  const { bridge } = await openBoard()
  change('Person', 'Noor')
  // Noor is no longer among the options but still filters, so the select has to add the name
  // itself.
  await bridge.answer('callAnalyzer.get', boardNamed('Second', ['Idris']))
  expect(screen.getByLabelText<HTMLSelectElement>('Person').value).toBe('Noor')
})

test('the column’s section retries a failed read, and hides when the analyzer is off', async () => {
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  render(<Column />)
  // Lets pending promises settle, getState's among them, before the list is answered.
  await act(async () => {})
  await bridge.answer('callAnalyzer.list', { status: 'not-provisioned' })
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await bridge.answer('callAnalyzer.list', {
    status: 'ok',
    views: [{ id: '1', name: 'Sales', grade: 'B' }],
    newLink: null,
  })
  screen.getByRole('button', { name: /^Sales ?, Grade ?B$/ })
  expect(screen.getByRole('button', { name: 'New dashboard' }).getAttribute('aria-disabled')).toBe('true')

  // Another workspace leads to a new read of the list, and its "off" answer removes the whole
  // section.
  await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: { id: '2', name: 'Other' }, options: [] })
  await bridge.answer('callAnalyzer.list', { status: 'off' })
  expect(screen.queryByRole('heading')).toBe(null)
})

/**
 * Hooks need a component to run in, so this one calls useCallAnalyzerViews and provides the
 * context that the section reads.
 */
function Column() {
  return (
    <CallAnalyzerColumnContext value={{ views: useCallAnalyzerViews(), openId: null, onOpen() {} }}>
      <CallAnalyzerSection />
    </CallAnalyzerColumnContext>
  )
}
