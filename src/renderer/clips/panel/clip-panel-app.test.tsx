/*
 * Drives the whole panel against a fake bridge, from a person's keys and clicks to the requests
 * that go out. `showSetup` brings the panel to its setup, and each test goes on from there by
 * answering or failing requests, or by emitting a new recorder state. The expectations look at
 * what is on the page and at which bridge calls were made with what.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { ClipPanelApp } from './clip-panel-app'

const WINDOWS = [...'abcdefg'].map((id) => ({ id, name: `Window ${id}`, app: null, preview: null, icon: null }))

// jsdom has no devices.
const mediaDevices = new EventTarget()
// A bare `EventTarget` lets a test fire `devicechange` by hand.
Object.defineProperty(navigator, 'mediaDevices', { value: mediaDevices })

const button = (name: string | RegExp) => screen.getByRole('button', { name })

/**
 * The setup comes up only after both answers: a recorder that is idle and a view that is `setup`.
 * The console is silenced because some tests fail requests on purpose, and the panel logs those.
 */
async function showSetup() {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge({ clips: { openWindowIds: async () => WINDOWS.map(({ id }) => id) } })
  render(<ClipPanelApp />)
  await bridge.answer('clips.getState', { status: 'idle' })
  await bridge.answer('clips.getPanelView', 'setup')
  return bridge
}

// Start is pressed three times: once while there is no window to record, and twice by the double
// click. Only one request may go out, since `start` returns early without a source and while an
// earlier press is pending. The arrow keys move the focus to `f` but check nothing until the space
// bar is pressed.
test('a window is picked by keyboard after its list failed once', async () => {
  const bridge = await showSetup()
  await bridge.fail('clips.listWindows')
  await userEvent.keyboard('{Tab}{Enter}')
  await userEvent.click(button('Start recording'))
  await userEvent.click(button('Try again'))
  await bridge.answer('clips.listWindows', WINDOWS)
  button(/Camera only/).focus()
  await userEvent.keyboard('{Tab}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowLeft}')
  expect(screen.queryByRole('radio', { checked: true })).toBeNull()
  await userEvent.keyboard(' ')
  await userEvent.selectOptions(screen.getByLabelText('Microphone'), 'No microphone')
  await userEvent.dblClick(button('Start recording'))
  expect(bridge.requests('clips.start')).toEqual([
    [{ source: { kind: 'window', windowId: 'f' }, microphoneId: null, bubbleCameraId: null, computerSound: false }],
  ])
})

// jsdom has no `animate`, so a mock is put on the prototype and removed after the test. Its
// `contexts` are the elements it was called on, which shows that the source button was held.
test('a source takes no click that was meant for "New clip"', async () => {
  const hold = vi.fn()
  Element.prototype.animate = hold
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'animate'))
  await showSetup()
  expect(hold.mock.contexts).toContain(button(/Camera only/))
})

// The event makes the panel ask for the devices a second time, and the final `1` answers that
// second request.
test.each([
  ['when it is plugged in', () => mediaDevices.dispatchEvent(new Event('devicechange'))],
  ['on a return to the panel', () => fireEvent.focus(window)],
])('a new device is found %s', async (_when, happen) => {
  const bridge = await showSetup()
  await bridge.answer('clips.listDevices', { microphones: [], cameras: [] })
  act(() => void happen())
  await bridge.answer('clips.listDevices', { microphones: [{ id: 'desk', label: 'Desk' }], cameras: [] }, 1)
  expect(screen.getByRole('option', { name: 'Desk' })).toBeDefined()
})

// One button serves two problems in turn. With a permission it opens the settings; once the
// recheck says `reopen`, it quits the app instead.
test('a missing permission leads to the settings, and on return to a restart', async () => {
  const bridge = await showSetup()
  await userEvent.click(button('Start recording'))
  await bridge.answer('clips.start', { status: 'needs-permission', permission: 'screen', message: 'Allow it' })
  await userEvent.click(button('Open System Settings'))
  expect(bridge.requests('clips.openPermissionSettings')).toEqual([['screen']])
  fireEvent.focus(window)
  await bridge.answer('clips.recheckPermission', { status: 'reopen', message: 'Reopen it' })
  await userEvent.click(button('Quit and reopen'))
  await bridge.fail('clips.quitAndReopen')
  expect(screen.getByRole('alert').textContent).toContain('Couldn’t quit')
})

// `detail: 2` marks the second click of a double click, which finds Resume where Pause was.
test('a double click on Pause pauses', async () => {
  const bridge = await showSetup()
  await bridge.emit('clips.onStateChanged', { status: 'recording', elapsedMs: 0, runningSince: Date.now() })
  await userEvent.click(button('Pause'))
  await bridge.answer('clips.pause', undefined)
  await bridge.emit('clips.onStateChanged', { status: 'paused', elapsedMs: 0 })
  fireEvent.click(button('Resume'), { detail: 2 })
  expect(bridge.requests('clips.resume')).toEqual([])
})

// Escape sends no request while a clip is under way. A failure without a clip has nothing to open,
// so the focus goes to "Try again".
test('Escape leaves a recording alone, and closes its failure', async () => {
  const bridge = await showSetup()
  await bridge.emit('clips.onStateChanged', { status: 'paused', elapsedMs: 65_000 })
  await userEvent.keyboard('{Escape}')
  expect([screen.getByRole('timer').textContent, bridge.requests('clips.closePanel')]).toEqual(['1:05', []])

  await bridge.emit('clips.onStateChanged', { status: 'failed', message: 'Gone', clip: null })
  expect(document.activeElement).toBe(button('Try again'))
  await userEvent.keyboard('{Escape}')
  expect(bridge.requests('clips.closePanel')).toHaveLength(1)
})

test('the setup can be closed without a keyboard', async () => {
  const bridge = await showSetup()
  await userEvent.click(button('Close'))
  expect(bridge.requests('clips.closePanel')).toHaveLength(1)
})
