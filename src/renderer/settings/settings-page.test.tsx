/*
 * Checks two behaviours across the settings pieces: a failed read can be retried without losing
 * the focus, and the web app button follows what the current page reports.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { useOpenOnWebAllowed } from './open-on-web'
import { ReadFailed } from './read-failed'
import { Section } from './section'
import { SettingsPage } from './settings-page'
import { useSettingsRead } from './use-settings-read'

const read = vi.fn<() => Promise<string>>()

function PlanPage() {
  const { view, retry } = useSettingsRead({ read, name: 'plan.read_failed' })
  return (
    <Section title="Plan">
      {view.status === 'failed' && <ReadFailed message="Your plan did not load." onRetry={retry} />}
      {view.status === 'done' && view.result}
    </Section>
  )
}

test('a failed page can be retried, and the focus stays in its group', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The first read fails and the second gives 'Studio'.
  read.mockRejectedValueOnce(new Error('No main process')).mockResolvedValueOnce('Studio')
  render(<PlanPage />)
  await screen.findByRole('alert')
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  // The retry button calls `focusCard` before `onRetry`, so the group's heading has the focus even
  // if the button goes away.
  expect(document.activeElement).toBe(screen.getByRole('heading', { name: 'Plan' }))
  await screen.findByText('Studio')
  // One read on mount and one for the retry.
  expect(read).toHaveBeenCalledTimes(2)
})

function Reporting({ allowed }: { allowed: boolean }) {
  useOpenOnWebAllowed(allowed)
  return null
}

test('the web app button shows only on the page that allows it', () => {
  const shown = () => screen.queryByRole('button', { name: /Open on the web/ }) !== null
  const { rerender } = render(
    <SettingsPage page="team">
      <Reporting allowed />
    </SettingsPage>,
  )
  expect(shown()).toBe(true)
  // The new child never calls `useOpenOnWebAllowed`, so the permission that the team page gave
  // must not carry over to billing.
  rerender(<SettingsPage page="billing">loading</SettingsPage>)
  expect(shown()).toBe(false)
})
