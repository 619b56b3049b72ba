/*
 * Checks on the clip panel that a mouse click doesn't leave the focus on a button whose meaning
 * then changes.
 */
import { render, screen } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../tests/fake-bridge'
import { pageFor } from './page-for'

test('a click on a button of a small window leaves no button that the next space would press', async () => {
  Object.defineProperty(navigator, 'mediaDevices', { value: new EventTarget() }) // jsdom has no devices.
  const bridge = fakeBridge()
  render(await pageFor('#clip-panel'))
  await bridge.answer('clips.getState', { status: 'idle' })
  await bridge.emit('clips.onStateChanged', { status: 'recording', elapsedMs: 0, runningSince: Date.now() })
  // `userEvent` counts its clicks as a real mouse does, which `leaveButton` needs in order to take
  // the focus away.
  await userEvent.click(screen.getByRole('button', { name: 'Pause' }))
  await bridge.answer('clips.pause', undefined)
  await bridge.emit('clips.onStateChanged', { status: 'paused', elapsedMs: 0 })
  // The recording is paused by now. Had the clicked button kept the focus, this space could press
  // "Resume" in its place and send the request that must not appear.
  await userEvent.keyboard(' ')
  expect(bridge.requests('clips.resume')).toEqual([])
})
