/*
 * Follows what the report tells main about unsaved work, under fake timers. A change on the page
 * starts a debounce, then the page is checked, and a report goes out only if it differs from the
 * last one. The tests cover typed text, a file that is still being sent, and a document whose save
 * line decides.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
import { WindowReport } from './window-report'

const reportWindow = vi.fn(async (_report: unknown) => {})
/**
 * Longer than the 500 ms debounce and far shorter than the 30 s interval, so one call lets one
 * check run.
 */
const settle = () => act(() => vi.advanceTimersByTimeAsync(1000))

beforeEach(() => {
  vi.useFakeTimers()
  fakeBridge({ app: { reportWindow } })
})
afterEach(() => vi.useRealTimers())

test('unsaved text is reported to main once per change, and again after a failed report', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const window = (
    <>
      <WindowReport area="inbox" />
      <textarea />
    </>
  )
  const { unmount } = render(window)
  // Set after the first render, whose report has already gone out. The failure therefore hits the
  // report for "Dear".
  reportWindow.mockRejectedValueOnce(new Error('No main process'))
  const type = (text: string) => fireEvent.input(screen.getByRole('textbox'), { target: { value: text } })
  type('Dear')
  await settle()
  type('Dear Ada')
  await settle()
  // Still unsaved, as already reported, so this adds no call.
  type('Dear Ada,')
  await settle()
  // Blank text counts as nothing typed, so the report turns to false.
  type(' ')
  await settle()
  type('Dear Bo')
  await settle()
  unmount() // Signed out.
  // In order: the mount, "Dear" which fails, the same again with "Dear Ada", the blank, "Dear Bo",
  // and the unmount. The unmount reports false although the text is still there.
  expect(reportWindow.mock.calls.flat()).toEqual([
    { area: 'inbox', unsavedWork: false },
    { area: 'inbox', unsavedWork: true },
    { area: 'inbox', unsavedWork: true },
    { area: 'inbox', unsavedWork: false },
    { area: 'inbox', unsavedWork: true },
    { area: 'inbox', unsavedWork: false },
  ])
})

test('a file on its way counts as unsaved until it has arrived', async () => {
  let arrive = () => {}
  void holdUntilSent(
    new Promise<void>((resolve) => {
      arrive = resolve
    }),
  )
  render(<WindowReport area="cortex" />)
  expect(reportWindow).toHaveBeenLastCalledWith({ area: 'cortex', unsavedWork: true })
  arrive()
  // The arrival changes nothing in the DOM, so the 30 s interval has to notice it. With the
  // debounce that is 30.5 s, just within these 31.
  await act(() => vi.advanceTimersByTimeAsync(31_000))
  expect(reportWindow).toHaveBeenLastCalledWith({ area: 'cortex', unsavedWork: false })
})

// The editor's text is there in every state and is left out because it lies inside `data-ui="v2"`.
// The test id of the line below it makes the difference.
test('an open document counts as unsaved only while its save line says so', async () => {
  const windowWith = (state: string) => (
    <>
      <WindowReport area="cortex" />
      <div data-ui="v2">
        <div contentEditable suppressContentEditableWarning>
          How we work
        </div>
        <p data-testid={`cortex-doc-${state}`} />
      </div>
    </>
  )
  const { rerender } = render(windowWith('saved'))
  for (const [state, unsavedWork] of [
    ['saved', false],
    ['dirty', true],
    ['saved', false],
    ['conflict', true],
  ] as const) {
    // Changes just the `data-testid`, which the observer watches, so no typing is needed to start
    // a check.
    rerender(windowWith(state))
    await settle()
    expect(reportWindow).toHaveBeenLastCalledWith({ area: 'cortex', unsavedWork })
  }
})
