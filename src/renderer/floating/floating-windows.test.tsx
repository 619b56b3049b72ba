/*
 * Runs the offer window, the full window, the pill and the notch against a fake bridge, and checks
 * what they show and which requests they send. A test renders a page, answers or fails the
 * requests that it makes, emits new states and then reads the buttons or the recorded requests.
 * The clock is fake throughout, so delays pass only when a test advances it. Many of the cases are
 * about presses that come late, twice or for another call.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { CALL, DETECTED, FAILED, IDLE, liveCallOf, PREPARING, RECORDING, SKIPPED } from '../../../tests/recorder-states'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { FloatingApp } from './floating-app'
import { NotchApp } from './notch/notch-app'
import { OfferApp } from './offer-app'
import { PillApp } from './pill-app'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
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
 * The order matters: the bridge has to exist before the page renders, and the answer comes after,
 * once the mounted page has asked for its state.
 */
async function open(page: ReactNode, state: RecorderState) {
  const bridge = fakeBridge()
  render(page)
  await bridge.answer('recorder.getState', state)
  return bridge
}
/**
 * Throws unless exactly one button has the name. It can't press "Not now" in the offer for a
 * detected call, where two buttons are called that.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
/**
 * Fired on the body, as if nothing had the focus, so a handler has to listen at the body or above.
 * `options` can add fields such as `isComposing`.
 */
const pressEscape = (options = {}) => fireEvent.keyDown(document.body, { key: 'Escape', ...options })
/**
 * Names in document order. Icon buttons are known by their label, the others by their text.
 * `queryAllByRole` gives an empty list where `getAllByRole` would throw, which the row for
 * `RECORDING` needs.
 */
const buttons = () => screen.queryAllByRole('button').map((button) => button.ariaLabel ?? button.textContent)

// Each row holds a state, the names of its buttons and how many close requests Escape sends. For a
// detected call that is 0, and the last check adds that Escape never dismisses the call either.
// The first name is the cross in the corner.
test.each<[RecorderState, string[], number]>([
  [DETECTED, ['Not now', 'Record', 'Not now'], 0],
  [PREPARING, ['Close', 'Open Vemra'], 1],
  [FAILED, ['Close', 'Record', 'Open Vemra'], 1],
  [{ ...SKIPPED, canRecord: false }, ['Close', 'Open Vemra'], 1],
  [{ ...SKIPPED, notetaker: { canRecordAnyway: true } }, ['Close', 'Keep it that way', 'Record anyway'], 1],
  [{ ...SKIPPED, notetaker: { canRecordAnyway: false } }, ['Close', 'Open Vemra'], 1],
  [{ status: 'needs-workspace', workspaces: [] }, ['Close', 'Open Vemra'], 1],
  [RECORDING, [], 0],
])('the offer window: its buttons, and whether Escape closes it (%#)', async (state, expected, closes) => {
  const bridge = await open(<OfferApp />, state)
  pressEscape()
  expect(buttons()).toEqual(expected)
  expect(bridge.requests('floating.closeOffer')).toHaveLength(closes)
  expect(bridge.requests('recorder.dismissCall')).toEqual([])
})

test('an offer that failed to load can be tried again, and a failed answer belongs to its call', async () => {
  const bridge = fakeBridge()
  render(<OfferApp />)
  await bridge.fail('recorder.getState')
  press('Try again')
  // The fake clock stands still between this line and the render, so the age is exactly 125
  // minutes, which rounds down to 2 hours.
  await bridge.answer('recorder.getState', {
    ...DETECTED,
    noticedAt: new Date(Date.now() - 125 * 60_000).toISOString(),
  })
  screen.getByText('Started 2 h ago')
  press('Record')
  // The first answer is still pending, so this press must send nothing; one request is expected
  // below.
  press('Record')
  await bridge.fail('recorder.recordCall')
  expect(bridge.requests('recorder.recordCall')).toEqual([[CALL.id]])
  screen.getByRole('alert')
  // The same state for another call. The card is keyed by the call's id, so it mounts anew and the
  // alert goes.
  await bridge.emit('recorder.onStateChanged', { ...DETECTED, meeting: { ...CALL, id: 'call-2' } })
  expect(screen.queryByRole('alert')).toBeNull()
})

test("the full window keeps its own call's lines past a reset and the end, and Escape only closes it", async () => {
  const bridge = await open(<FloatingApp />, RECORDING)
  await bridge.answer('recorder.getLive', liveCallOf('Noor: Hello'))
  // Lines of another call. The reset that carries them must not replace Noor's line, which is
  // checked at the very end.
  const another = { ...liveCallOf('Rui: Elsewhere'), meetingId: 'call-2' }
  await bridge.emit('recorder.onLiveChanged', { type: 'reset', live: another })
  await bridge.emit('recorder.onStateChanged', { ...RECORDING, stopsAt: RECORDING.startedAt })
  expect(buttons()).not.toContain('Shrink')
  // An Escape during text composition belongs to the input method. Of the two presses only the
  // second may close the window, hence one request and not two.
  pressEscape({ isComposing: true })
  pressEscape()
  expect([bridge.requests('floating.close').length, bridge.requests('recorder.stop').length]).toEqual([1, 0])

  await bridge.emit('recorder.onLiveChanged', { type: 'reset', live: null })
  await bridge.emit('recorder.onStateChanged', IDLE)
  screen.getByRole('heading', { name: 'Reflector review' })
  // Speaker and text are separate elements with no space between them, so their text runs
  // together.
  expect(screen.getByRole('log').textContent).toBe('NoorHello')
})

// Two failures in a row have to leave one alert, since `getByRole` throws on two, and it must be
// the one about stopping.
test('the pill puts a failed stop first, takes no press while stopping, and closes on Escape only at the end', async () => {
  const bridge = await open(<PillApp />, RECORDING)
  press('Pause')
  await bridge.fail('recorder.pause')
  press('Stop recording')
  await bridge.fail('recorder.stop')
  expect(screen.getByRole('alert').textContent).toContain("Couldn't stop")

  // From here on presses on Pause and Stop must add nothing. The counts stay at the one request
  // each from the failed tries above, and Escape is ignored until the recording has ended.
  await bridge.emit('recorder.onStateChanged', { ...RECORDING, stopping: true })
  press('Pause')
  press('Stopping…')
  pressEscape()
  const counts = () =>
    (['recorder.pause', 'recorder.stop', 'floating.close'] as const).map((name) => bridge.requests(name).length)
  expect(counts()).toEqual([1, 1, 0])
  await bridge.emit('recorder.onStateChanged', IDLE)
  pressEscape()
  expect(counts()).toEqual([1, 1, 1])
})

// Resume takes the place of Pause once the recording is paused, so the second click of a double
// click lands on it and would undo the first.
test.each([
  ['pill', <PillApp key="pill" />],
  ['notch', <NotchApp key="notch" capsule={false} />],
])('in the %s, a double click on Pause pauses', async (place, page) => {
  const bridge = await open(page, RECORDING)
  if (place === 'notch') fireEvent.click(screen.getByRole('button')) // Opens it.
  press('Pause')
  await bridge.answer('recorder.pause', undefined)
  await bridge.emit('recorder.onStateChanged', { ...RECORDING, paused: true })
  // `detail` is the browser's click count: 2 marks the second click of a double click, 1 would be
  // a press of its own.
  fireEvent.click(screen.getByRole('button', { name: 'Resume' }), { detail: 2 })
  expect(bridge.requests('recorder.resume')).toEqual([])
})

// When another call follows, its controls are held for a moment, so that a press aimed at the old
// ones does nothing. The first call isn't held, and a second later the hold is over.
test.each([
  ['full window', <FloatingApp key="full" />],
  ['pill', <PillApp key="pill" />],
])('in the %s, a press that was meant for the last call spares the next one', async (_, page) => {
  const bridge = await open(page, RECORDING)
  // jsdom doesn't act on `inert`, so a click would still get through. The test looks for the
  // attribute on the button and its ancestors instead.
  const isHeld = () => screen.getByRole('button', { name: 'Stop recording' }).closest('[inert]') !== null
  expect(isHeld()).toBe(false)
  await bridge.emit('recorder.onStateChanged', IDLE)
  await bridge.emit('recorder.onStateChanged', { ...RECORDING, meeting: { ...CALL, id: 'call-2' } })
  expect(isHeld()).toBe(true)
  act(() => void vi.advanceTimersByTime(1_000))
  expect(isHeld()).toBe(false)
})

// A `mouseleave` alone doesn't hide the controls: after a delay the pill asks main where the
// pointer is. An answer that comes after the pointer is back is ignored, "still over" makes it ask
// again, and a failed request counts as having left.
test("the pill's controls stay until main says that the pointer has left", async () => {
  const bridge = await open(<PillApp />, RECORDING)
  const handle = screen.getByRole('status')
  const areShown = () => screen.getByRole('button', { name: 'Pause' }).parentElement?.dataset.shown
  const wait = () => act(() => vi.advanceTimersByTime(1_000))
  fireEvent.mouseEnter(handle)
  fireEvent.mouseLeave(handle)
  wait()
  fireEvent.mouseEnter(handle)
  await bridge.answer('floating.isPointerOverPill', false) // Too late: the pointer is back.
  expect(areShown()).toBe('true')

  fireEvent.mouseLeave(handle)
  wait()
  await bridge.answer('floating.isPointerOverPill', true)
  wait()
  expect(areShown()).toBe('true')
  await bridge.fail('floating.isPointerOverPill')
  expect(areShown()).toBe('false')
})

// The hold is seen through `animate`, which jsdom lacks. The mock records the element of each
// call: the stop button when the controls of a new pill first show, and the whole `main` when the
// full window mounts.
test('a second press in the place of "Shrink" or "Expand" neither stops the recording nor closes its window', async () => {
  const hold = vi.fn<(this: Element) => Animation>()
  // `mock.contexts` lists the `this` of each call. An element without a label, like `main`, is
  // named by its tag.
  const held = () => hold.mock.contexts.map((element) => element.ariaLabel ?? element.localName)
  Element.prototype.animate = hold
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'animate'))
  const bridge = await open(<PillApp />, RECORDING)
  const handle = screen.getByRole('status')
  expect(held()).toEqual([])
  fireEvent.mouseEnter(handle)
  expect(held()).toEqual(['Stop recording'])

  fireEvent.mouseLeave(handle)
  // After ten seconds the pill is no longer new, so showing the controls again must add no second
  // hold.
  act(() => vi.advanceTimersByTime(10_000))
  await bridge.answer('floating.isPointerOverPill', false)
  fireEvent.mouseEnter(handle)
  expect(held(), 'in a pill that has long been there').toEqual(['Stop recording'])
  render(<FloatingApp />)
  expect(held()).toEqual(['Stop recording', 'main'])
})
