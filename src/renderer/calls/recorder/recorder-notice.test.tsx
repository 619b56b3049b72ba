/*
 * Follows the recorder's notice through closing, answering, asking for permission and falling back
 * to recording by hand. A small page feeds the notice a state and the closing that belongs to it,
 * and `rerender` plays the recorder moving on. Requests stay pending on the fake bridge until a
 * test answers or fails them, which lets the tests press again in between.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import type { RecorderView } from '../../shared/reads/use-remote-state'
import { RecorderNotice } from './recorder-notice'
import { RecorderStatus } from './recorder-status'
import { useNoticeClosing } from './use-notice-closing'

const meeting = { id: 'a', title: 'Review', app: 'meet' } as const
const DETECTED = { status: 'call-detected', meeting, noticedAt: '2026-03-02T09:00:00Z' } as const
const FAILED = { status: 'failed', meeting, message: 'No connection.', canRecord: true } as const

let bridge: FakeBridge
// A new bridge for each test keeps the exact request lists below free of calls from the test
// before.
beforeEach(() => {
  bridge = fakeBridge()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

/**
 * The hidden button stands between the notice and "Next", so the focus has to skip what can't take
 * it when the notice closes.
 */
function Page({ state }: { state: RecorderView }) {
  return (
    <>
      <RecorderNotice state={state} closing={useNoticeClosing(state)} />
      <button type="button" hidden />
      <button type="button">Next</button>
    </>
  )
}
const button = (name: string) => screen.getByRole('button', { name })
const notice = () => screen.queryByRole('region', { name: 'Call recording' })

test('a closed notice stays closed until the recorder has been in another state', async () => {
  const { rerender } = render(<Page state={FAILED} />)
  expect(screen.getByRole('alert').textContent).toContain('No connection.')
  await userEvent.click(button('Close'))
  expect(document.activeElement).toBe(button('Next'))
  // A new object with the same content is still the same state, so the notice stays closed.
  rerender(<Page state={{ ...FAILED }} />)
  expect(notice()).toBeNull()

  // Passing through 'preparing' ends the closing, and the same failure is shown again.
  rerender(<Page state={{ status: 'preparing', meeting }} />)
  rerender(<Page state={FAILED} />)
  expect(notice()).not.toBeNull()
})

test("sends one answer at a time, and another call's notice doesn't inherit its failure", async () => {
  const { rerender } = render(<Page state={DETECTED} />)
  await userEvent.click(button('Record'))
  // The first answer is still pending, so this press is dropped: the bridge has a request to
  // record 'a' and none to dismiss.
  await userEvent.click(button('Not now'))
  expect([bridge.requests('recorder.recordCall'), bridge.requests('recorder.dismissCall')]).toEqual([[['a']], []])
  await bridge.fail('recorder.recordCall')
  expect(screen.getByRole('alert').textContent).toContain("Couldn't start recording")

  // The new meeting id remounts the notice, which leaves the error of call 'a' behind.
  rerender(<Page state={{ ...DETECTED, meeting: { ...meeting, id: 'b' } }} />)
  expect(screen.queryByRole('alert')).toBeNull()
})

test('a call that cannot be recorded offers recording by hand', async () => {
  render(<Page state={{ ...FAILED, status: 'skipped', canRecord: false, notetaker: { canRecordAnyway: true } }} />)
  await userEvent.click(button('Record by hand'))
  await userEvent.keyboard('{Enter}')
  await bridge.fail('recorder.recordByHand')
  expect(screen.getByRole('alert').textContent).toContain("Couldn't start recording")
  // The same keyboard press works as a retry after the failure, and once it succeeds the focus is
  // back on the button that opened the offer.
  await userEvent.keyboard('{Enter}')
  await bridge.answer('recorder.recordByHand', undefined)
  expect(document.activeElement).toBe(button('Record by hand'))
})

test('a build without a recording service says that it records no calls, and asks for nothing', () => {
  render(
    <>
      <Page state={{ status: 'not-configured' }} />
      <RecorderStatus state={{ status: 'not-configured' }} />
    </>,
  )
  // `getByText` throws on two matches, so this also proves that the notice doesn't repeat the
  // status line.
  expect(screen.getByText(/recording isn't available/)).toBeDefined()
  expect(notice()).toBeNull()
})

test('asks for one permission at a time, and cannot be closed', async () => {
  render(<Page state={{ status: 'needs-permission', missing: ['accessibility', 'microphone'] }} />)
  expect(screen.queryByRole('button', { name: 'Close' })).toBeNull()
  await userEvent.click(button('Allow Microphone'))
  // Comes while the microphone request is pending and must not reach the bridge.
  await userEvent.click(button('Allow Accessibility'))
  expect(button('Asking for Microphone').textContent).toBe('Asking…')
  expect(bridge.requests('recorder.requestPermission')).toEqual([['microphone']])
})
