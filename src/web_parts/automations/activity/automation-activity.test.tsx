/*
 * Renders the activity view on a fake bridge and checks what it says while a list known to be
 * empty is read a second time.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { AutomationActivity } from './automation-activity'

test('an empty activity says that it is loading while it is read again', async () => {
  const bridge = fakeBridge()
  const activity = (active: boolean) => (
    <AutomationActivity
      active={active}
      location={{ listId: '6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21' }}
      rules={[]}
      onLeave={() => {}}
    />
  )
  const { rerender } = render(activity(true))
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 200, body: '{"runs":[]}' })
  screen.getByText('No activity yet')
  // Hiding and showing the view starts a second read. It stays unanswered, so the empty list is
  // still held while the loading text is checked.
  rerender(activity(false))
  rerender(activity(true))
  screen.getByText('Loading activity…')
  expect(screen.queryByText('No activity yet')).toBeNull()
})
