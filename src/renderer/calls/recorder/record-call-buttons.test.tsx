/*
 * Checks recording by hand from the page's button to the bridge, with a fake bridge answering for
 * the main process. Both tests share a helper that renders an idle page, answers the settings read
 * and presses the button once. They part on whether the warning was seen before: one goes through
 * the panel, the other starts at once and meets the panel after a failure.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef } from 'react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { RecorderView } from '../../shared/reads/use-remote-state'
import { RecordCallButtons } from './record-call-buttons'

const IDLE = { status: 'idle' } as const
const SETTINGS = {
  status: 'ready',
  recordVideo: true,
  soundOnly: 'available',
  meetingReminders: true,
  menuBarMeeting: true,
  nightUpdate: false,
  theme: 'system',
  notchChoice: 'auto',
} as const

function Page({ recorder }: { recorder: RecorderView }) {
  const heading = useRef<HTMLHeadingElement>(null)
  return (
    <>
      <h1 ref={heading} tabIndex={-1}>
        Calls
      </h1>
      <RecordCallButtons recorder={recorder} heading={heading} />
    </>
  )
}

/**
 * With `warningSeen` false this press opens the panel; with true it already sends the start, which
 * stays pending until the test answers it.
 */
async function pressRecordLocally({ warningSeen }: { warningSeen: boolean }) {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  const { rerender } = render(<Page recorder={IDLE} />)
  await bridge.answer('settings.getState', { ...SETTINGS, recordLocallyWarningSeen: warningSeen })
  await userEvent.click(screen.getByRole('button', { name: 'Record by hand' }))
  return { bridge, rerender }
}

test('the first press warns and names a missing microphone; starting marks the warning as seen', async () => {
  const { bridge, rerender } = await pressRecordLocally({ warningSeen: false })
  // The padded name shows the trimming: " Headset " comes out as “Headset” in the line below.
  const input = { chosen: { id: 'headset', name: ' Headset ' }, options: [], missing: true }
  await bridge.answer('recordingDevices.getState', { status: 'ready', input, output: input })
  screen.getByText("Microphone: Automatic. Your microphone “Headset” isn't connected.")
  expect(bridge.requests('recorder.recordByHand')).toEqual([])

  // Enter lands on the start button, which has the focus. Escape comes while the start is pending
  // and must not close the panel, or the alert below would have no place.
  await userEvent.keyboard('{Enter}{Escape}')
  expect(bridge.requests('settings.setRecordLocallyWarningSeen')).toEqual([[true]])
  await bridge.fail('recorder.recordByHand')
  screen.getByRole('alert')

  // Leaving the ready mode closes the panel for good, so going back to idle must not bring it
  // back.
  rerender(<Page recorder={{ status: 'preparing', meeting: { id: 'a', title: null, app: null } }} />)
  rerender(<Page recorder={IDLE} />)
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('later one press starts, and a failure opens the panel to say so', async () => {
  const { bridge } = await pressRecordLocally({ warningSeen: true })
  expect(document.activeElement).toBe(screen.getByRole('heading'))
  // The first start is still pending, so this press must not send a second request.
  await userEvent.click(screen.getByRole('button', { name: 'Record by hand' }))
  expect(bridge.requests('recorder.recordByHand')).toHaveLength(1)
  await bridge.fail('recorder.recordByHand')
  expect(screen.getByRole('dialog').textContent).toContain("Couldn't start recording")
})
