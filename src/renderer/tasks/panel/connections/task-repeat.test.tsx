/*
 * Checks which day of the month is sent when the day field is emptied, typed anew and submitted
 * with Enter, so without the field being left first.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { TaskRepeat } from './task-repeat'

test.each([
  ['15', 15],
  ['45', 31],
  ['0', 1],
  ['05', 5],
  ['', 1],
])('a day of the month that is emptied and typed anew as "%s" is saved as %i', async (typed, monthday) => {
  const bridge = fakeBridge()
  // Day 20 differs from each expected day: a picker whose rule is unchanged closes without sending
  // anything.
  const current = { rule: { freq: 'monthly', interval: 1, monthday: 20 }, summary: 'Monthly' } as const
  render(<TaskRepeat taskId="tune" canEdit today="2026-03-07" current={current} />)
  await userEvent.click(screen.getByRole('button', { name: 'Monthly' }))
  const day = screen.getByRole('spinbutton', { name: 'On day' })
  await userEvent.clear(day)
  await userEvent.type(day, `${typed}{Enter}`)
  expect(bridge.requests('tasks.setRepeat')).toMatchObject([['tune', { monthday }, expect.anything()]])
})
