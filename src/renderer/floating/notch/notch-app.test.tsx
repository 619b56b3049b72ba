/*
 * Drives the notch with a fake bridge and a fake clock: when it opens and shrinks, when it takes
 * clicks, and which view wins if the recorder and a reminder both have something to say. The
 * recorder's state and the reminder's arrive as separate requests, so each test chooses which one
 * is answered or fails, and in what order. What the notch tells main is read from the requests
 * that the bridge has recorded.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { CALL, IDLE, liveCallOf, RECORDING } from '../../../../tests/recorder-states'
import { NotchApp } from './notch-app'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('matchMedia', () => ({ matches: true })) // Reduced motion: jsdom runs no transitions.
  // `useMeasuredHeight` creates an observer as soon as the notch mounts, and jsdom has none. This
  // one never calls back.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
})
afterEach(() => void vi.useRealTimers())

/**
 * Leaves the first requests unanswered, because some tests need the pointer to arrive, or a
 * request to fail, before any state is known.
 */
function open() {
  const bridge = fakeBridge()
  render(<NotchApp capsule={false} />)
  return bridge
}
/** In steps, because a timer that an effect starts needs a render first. */
function wait(ms: number) {
  // Rounds up to whole steps: 250 would advance the clock by 300.
  for (let waited = 0; waited < ms; waited += 100) act(() => vi.advanceTimersByTime(100))
}
const enter = () => fireEvent.mouseEnter(screen.getByRole('main'))
const leave = () => fireEvent.mouseLeave(screen.getByRole('main'))
/**
 * Tells by the Pause button, which the open view has and the compact one lacks.
 */
const isOpen = () => screen.queryByRole('button', { name: 'Pause' }) !== null

test('resting on it opens it and leaving shrinks it, unless the keyboard opened it', async () => {
  const bridge = open()
  await bridge.answer('recorder.getState', RECORDING)
  // Five named speakers in seven lines: three are listed and the other two counted. The line with
  // a blank speaker adds nobody. The log keeps just the last three lines.
  await bridge.answer('recorder.getLive', liveCallOf('A: 1', ' : 2', 'B: 3', 'C: 4', 'A: 5', 'D: 6', 'E: 7'))
  enter()
  leave()
  wait(1_000)
  expect(isOpen()).toBe(false)
  enter()
  wait(1_000)
  screen.getByText('A, B, C and 2 more')
  expect(screen.getByRole('log').textContent).toBe('A 5D 6E 7')
  leave()
  wait(1_000)
  expect(isOpen()).toBe(false)

  // A click with `detail` 0 is what browsers send for Enter or Space. Opened that way, the notch
  // moves the focus to Pause and stays open when the pointer leaves. The next call still starts
  // out small.
  fireEvent.click(screen.getByRole('button'), { detail: 0 })
  enter()
  leave()
  wait(1_000)
  expect(document.activeElement?.ariaLabel).toBe('Pause')
  await bridge.emit('recorder.onStateChanged', { ...RECORDING, meeting: { ...CALL, id: 'call-2' } })
  wait(1_000)
  expect(isOpen()).toBe(false)
})

test('after the ended view it lets clicks through again and reports rest', async () => {
  const bridge = open()
  // The pointer arrives while nothing is shown. The check below makes sure that this doesn't make
  // the window take clicks.
  enter()
  await bridge.answer('recorder.getState', RECORDING)
  expect(bridge.requests('floating.setNotchInteractive')).toEqual([])
  await bridge.emit('recorder.onStateChanged', IDLE)
  leave()
  enter()
  fireEvent.click(screen.getByRole('button', { name: /^Recording ended/ }))
  await bridge.fail('app.openMainWindow')
  screen.getByRole('alert')
  // The ended view is still up after 4.5 seconds, so no rest is reported. Within the next 1.5 it
  // goes and the notch folds. By then clicks have been turned on once and off once.
  wait(4_500)
  expect(bridge.requests('floating.notchAtRest')).toEqual([])
  wait(1_500)
  expect(bridge.requests('floating.setNotchInteractive')).toEqual([[true], [false]])
  expect(bridge.requests('floating.notchAtRest')).toHaveLength(1)
})

// The reminder's failure comes first, since it can be retried. Once the answer is that there is no
// reminder, the recorder's own failure shows, with a button to open Vemra.
test('when neither state can be read, the reminder offers a retry and then the recorder says so', async () => {
  const bridge = open()
  await bridge.fail('recorder.getState')
  await bridge.fail('meetingCard.getState')
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await bridge.answer('meetingCard.getState', { status: 'none' })
  screen.getByRole('button', { name: 'Open Vemra' })
})

test('Escape dismisses a reminder, but not once a recording has taken its place', async () => {
  const bridge = open()
  const times = { startsAt: RECORDING.startedAt, endsAt: RECORDING.startedAt }
  const meeting = { id: 'review', title: 'Review', platform: 'meet', attendees: [], ...times } as const
  const card = { status: 'shown', key: 'review', meeting, look: 'now', records: true } as const
  await bridge.answer('recorder.getState', IDLE)
  // The same reminder goes to one place at a time. Meant for the card, it must not appear in the
  // notch; the next state moves it there.
  await bridge.answer('meetingCard.getState', { ...card, place: 'card' })
  expect(screen.queryByRole('region')).toBeNull()
  await bridge.emit('meetingCard.onStateChanged', { ...card, place: 'notch' })
  fireEvent.keyDown(document.body, { key: 'Escape' })
  await bridge.answer('meetingCard.dismiss', { status: 'stale' })
  screen.getByRole('alert')

  await bridge.emit('recorder.onStateChanged', RECORDING)
  // Gives the reminder time to make way for the recording. The second Escape must then add no
  // request to the one from before.
  wait(500)
  fireEvent.keyDown(document.body, { key: 'Escape' })
  expect(bridge.requests('meetingCard.dismiss')).toEqual([['review']])
})
