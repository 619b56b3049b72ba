/*
 * Runs the button, panel and notice under the real provider with a fake bridge, to check where the
 * answer to a send ends up. `sendLink` opens the panel, enters a link and presses Send, but leaves
 * the request unanswered. Each test then answers it, in two cases after the page or the workspace
 * has changed.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { RecordCallNotice, SendNotetaker } from './send-notetaker'
import { SendNotetakerProvider } from './send-notetaker-provider'

const LINK = 'https://zoom.us/j/8123456789?pwd=secret'

async function sendLink() {
  // The provider warns on the console about each refusal, and these tests cause them on purpose.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  const onOpenCall = vi.fn()
  // With false, the button and the notice unmount while the provider stays, as when the person
  // leaves the calls page.
  const frame = (showsCalls: boolean) => (
    <SendNotetakerProvider>
      {showsCalls && (
        <>
          <SendNotetaker
            visible
            disabledReason={null}
            heading={{ current: null }}
            onOpen={() => {}}
            onOpenCall={onOpenCall}
          />
          <RecordCallNotice visible />
        </>
      )}
    </SendNotetakerProvider>
  )
  const { rerender } = render(frame(true))
  await act(async () => press('Send notetaker'))
  fireEvent.change(linkField(), { target: { value: LINK } })
  press('Send')
  return { bridge, onOpenCall, showCalls: (shown: boolean) => rerender(frame(shown)) }
}
/**
 * A name given as a string has to match in full, so 'Send' doesn't find the 'Send notetaker'
 * button.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
const linkField = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'Meeting link' })

test('an answer that is lost while the person is elsewhere is told on return, and nothing is sent again', async () => {
  const { bridge, showCalls } = await sendLink()
  // A second press during the send; the count of requests at the end shows that it did nothing.
  press('Sending…')
  showCalls(false)
  await bridge.answer('calls.recordCall', { status: 'unavailable', retryAfterMs: null, mayBeDone: true })
  showCalls(true)
  await screen.findByText(/may not have been sent/)
  await act(async () => press('Send notetaker'))
  expect(screen.getByRole('alert').textContent).toContain('may be on its way')
  expect(linkField().value).toBe(LINK)
  expect(bridge.requests('calls.recordCall')).toEqual([[{ meetingUrl: LINK }]])
})

test('a meeting that the notetaker is booked for offers its call', async () => {
  const { bridge, onOpenCall } = await sendLink()
  await bridge.answer('calls.recordCall', { status: 'already-scheduled', callSessionId: 'booked' })
  press('Open the call')
  expect(onOpenCall).toHaveBeenCalledWith('booked')
})

test('an answer for the previous workspace is not shown', async () => {
  const { bridge } = await sendLink()
  // This has to come before the answer, so that the send is still under way when the workspace
  // changes.
  await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: { id: '2', name: 'Other' }, options: [] })
  await bridge.answer('calls.recordCall', { status: 'try-again' })
  expect(screen.queryByRole('alert')).toBe(null)
  expect(linkField().value).toBe('')
})
