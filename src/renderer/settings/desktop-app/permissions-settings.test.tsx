/*
 * Checks the permission list through a fake bridge: a good read, then a failed one on focus.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { PermissionsSettings } from './permissions-settings'

test('shows each permission with the way to its settings, and keeps them when reading again fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  render(<PermissionsSettings />)
  await bridge.answer('clips.getPermissions', {
    system: 'windows',
    permissions: [
      { permission: 'screen', status: 'allowed', canOpenSettings: false },
      { permission: 'camera', status: 'denied', canOpenSettings: true },
    ],
  })
  // The failed reread must leave the list in place.
  fireEvent.focus(window)
  await bridge.fail('clips.getPermissions')
  // `getByRole` throws unless it finds exactly one button, so this also shows that the allowed row
  // has none and that no retry appeared.
  await userEvent.click(screen.getByRole('button'))
  expect(bridge.requests('clips.openPermissionSettings')).toEqual([['camera']])
})
