/*
 * Checks that useKeptCallsHome restores the picked view when its component is mounted again under
 * a KeptPagesProvider that stayed mounted.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { homeTitle, useKeptCallsHome } from './calls-home'

const TIDEWELL = { id: 'tidewell', name: 'Tidewell' }

test.each([
  { whose: 'a chosen workspace', chosen: TIDEWELL },
  { whose: 'the only workspace, which nobody chooses', chosen: null },
])('keeps the picked view after visiting another area, in $whose', async ({ chosen }) => {
  fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen, options: [] }) } })
  const windowWith = (area: 'calls' | 'tasks') => (
    <KeptPagesProvider userId="maren">{area === 'calls' && <CallsArea />}</KeptPagesProvider>
  )
  const { rerender } = render(windowWith('calls'))
  // Lets pending promises, such as the answer of getState, settle before the click.
  await act(async () => {})
  act(() => screen.getByRole('button', { name: 'My calls' }).click())
  // Removes CallsArea and its state, so only the provider can still hold the pick.
  rerender(windowWith('tasks'))
  rerender(windowWith('calls'))
  // A fresh start would show 'My calls', so this text proves that the pick was kept.
  expect(screen.getByRole('button').textContent).toBe('Team calls')
})

function CallsArea() {
  const [home, setHome] = useKeptCallsHome()
  return (
    <button type="button" onClick={() => setHome({ view: 'team' })}>
      {homeTitle(home)}
    </button>
  )
}
