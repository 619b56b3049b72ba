/*
 * Runs the account pages against a fake bridge. The first table takes each page through loading, a
 * failed read, a retry and a server that doesn't know the read; the second checks the meter's
 * wording on the billing page.
 */
import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { ProfileSettings, TeamSettings } from './people-settings'
import { BillingSettings, UsageSettings } from './plan-settings'
import { ClientsSettings, ModelsSettings, WorkspaceSettings } from './workspace-settings'

const PROFILE = <ProfileSettings user={{ id: 'mara', email: 'mara@example.com', name: 'Mara' }} />

// The pattern is what the page must show after "not-available". Most pages point to the web app,
// but the clients page treats that answer as a failure and offers "Try again", and the profile
// ends with the email from the sign-in.
test.each([
  ['account.profile', PROFILE, /mara@example.com$/],
  ['account.team', <TeamSettings key="team" />, /web app/],
  ['account.workspace', <WorkspaceSettings key="workspace" />, /web app/],
  ['calls.workspaceClients', <ClientsSettings key="clients" />, /Try again/],
  ['account.models', <ModelsSettings key="models" />, /web app/],
  ['account.billing', <BillingSettings key="billing" />, /web app/],
  ['account.usage', <UsageSettings key="usage" />, /web app/],
] as const)('%s while it is slow, unreachable, and unknown to the server', async (channel, page, notAvailable) => {
  // Refused reads of billing and clients are logged as warnings, which would clutter the test's
  // output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const { container } = render(page)
  expect(screen.getByRole('status').textContent).toBe('Loading…')
  await bridge.answer(channel, { status: 'unavailable', retryAfterMs: null })
  screen.getByRole('alert')
  // The retry sends a second read, so the loading status must come back before that read gets its
  // own answer.
  screen.getByRole('button', { name: 'Try again' }).click()
  await screen.findByRole('status')
  await bridge.answer(channel, { status: 'not-available' })
  expect(container.textContent).toMatch(notAvailable)
})

test.each([
  [
    { kind: 'metered', used: 1200, total: 5000, estimated: true },
    '1,200 of 5,000 credits used this month · includes estimates',
  ],
  [{ kind: 'exempt', used: 12, estimated: false }, '12 credits used this month · not billed'],
] as const)('the meter %j', async (meter, line) => {
  // February has no 30th, so the date gets no label and the "Renews" row is left out. Null seats
  // leave out theirs.
  const billing = { planName: 'Studio', meter, seats: null, renewsOn: '2026-02-30' }
  fakeBridge({ account: { billing: async () => ({ status: 'ok', billing }) } })
  render(<BillingSettings />)
  await screen.findByText(line)
  expect(screen.queryByText(/Seats|Renews/)).toBeNull()
})
