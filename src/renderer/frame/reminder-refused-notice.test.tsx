import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { ReminderRefusedNotice } from './reminder-refused-notice'

const REFUSED = { status: 'ready', system: 'mac', canOpenSettings: true, reminderRefused: true } as const

test('opens the settings, and closing gives the focus back to where it came from', async () => {
  const bridge = fakeBridge()
  render(
    <>
      <input />
      <ReminderRefusedNotice />
    </>,
  )
  await bridge.answer('notifications.getState', REFUSED)
  await userEvent.keyboard('{Tab}{Tab}{Enter}{Tab}{Enter}')
  expect(bridge.requests('notifications.openSettings')).toHaveLength(1)

  await bridge.emit('notifications.onStateChanged', { ...REFUSED, reminderRefused: false })
  await bridge.answer('notifications.dismissRefused', undefined)
  expect(screen.queryByRole('region')).toBeNull()
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
})
