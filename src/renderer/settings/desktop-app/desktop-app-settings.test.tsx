/*
 * Runs the desktop app page against a fake bridge, which lets each test answer, fail or push a
 * call when it chooses. The order of those steps is the point: each test checks which of two
 * competing messages or states is left on screen.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { DesktopAppSettings } from './desktop-app-settings'

const OFF = { status: 'ready', availability: 'available', on: false, needsApproval: false } as const
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

// The failures below are logged, so the log is silenced. `void` keeps the mock from being
// returned, because Vitest would run a returned function as cleanup.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

test('the login switch shows a choice at once, drops one that failed, and follows the system on focus', async () => {
  const bridge = fakeBridge()
  render(<DesktopAppSettings recording={false} />)
  await bridge.answer('openAtLogin.getState', OFF)
  await userEvent.click(screen.getByRole('switch', { name: 'Open Vemra at login' }))
  // Finding the switch checked shows that the choice appears before the answer. This second press
  // comes while the first save is open, and the next line expects that no other request was sent.
  await userEvent.click(screen.getByRole('switch', { checked: true }))
  expect(bridge.requests('openAtLogin.set')).toEqual([[true]])
  await bridge.fail('openAtLogin.set')
  screen.getByRole('switch', { checked: false })
  screen.getByRole('alert')

  fireEvent.focus(window)
  await bridge.answer('openAtLogin.getState', { ...OFF, on: true })
  screen.getByRole('switch', { checked: true })
  // The push comes after the reread that said `on: true`, and must replace it.
  await bridge.emit('openAtLogin.onStateChanged', { ...OFF, needsApproval: true })
  screen.getByRole('switch', { checked: false })
  await press('Open Login Items')
  expect(bridge.requests('openAtLogin.openLoginItems')).toHaveLength(1)
})

test("a check's error gives way to the next status, and a restart's problem to a call", async () => {
  const bridge = fakeBridge()
  const { rerender } = render(<DesktopAppSettings recording={false} />)
  await bridge.answer('updates.getState', { status: 'up-to-date' })
  await press('Check for updates')
  await bridge.fail('updates.check')
  screen.getByRole('alert')
  await bridge.emit('updates.onStateChanged', { status: 'failed' })
  expect(screen.queryByRole('alert')).toBeNull()

  await bridge.emit('updates.onStateChanged', {
    status: 'ready',
    version: '2.0.0',
    dismissed: false,
    installFailed: false,
  })
  await press('Restart to update')
  await bridge.fail('updates.restart')
  screen.getByRole('alert')
  rerender(<DesktopAppSettings recording />)
  // The button is still there during a call, but this press must do nothing: the count at the end
  // stays at one.
  await press('Restart to update')
  rerender(<DesktopAppSettings recording={false} />)
  expect(screen.queryByRole('alert')).toBeNull()
  expect(bridge.requests('updates.restart')).toHaveLength(1)
})
