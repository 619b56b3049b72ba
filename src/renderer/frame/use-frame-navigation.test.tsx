/*
 * Runs the frame's navigation with a small page and three buttons in place of the real areas. A
 * button calls `navigate`, the guard lets the move pass or not, and the calls page then receives
 * the target, if there is one. The guard and the two mocks are shared by all tests here, so a test
 * that registers a check has to unregister it before it ends.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { createLeaveGuard } from '../shared/navigation/create-leave-guard'
import { NavigationProvider, useNavigate, useNavigationTarget } from '../shared/navigation/navigation'
import { useFrameNavigation } from './use-frame-navigation'

const guard = createLeaveGuard()
const open = vi.fn()
const save = vi.fn()

function Frame() {
  const { area, navigate, pendingTarget } = useFrameNavigation(guard)
  return (
    <NavigationProvider navigate={navigate} pendingTarget={pendingTarget}>
      <Links />
      {area === 'calls' && <CallsPage />}
    </NavigationProvider>
  )
}

function Links() {
  const navigate = useNavigate()
  // "live" leads to the calls area too, but as an object with a target. The other two pass the
  // bare area name.
  return (['inbox', 'calls', 'live'] as const).map((name) => (
    <button
      key={name}
      type="button"
      onClick={() => navigate(name === 'live' ? { area: 'calls', kind: 'live-call' } : name)}
    >
      {name}
    </button>
  ))
}

/**
 * The panel's attribute matters: navigation makes a field save only inside `main`, `aside` or
 * `[data-task-panel]`.
 */
function CallsPage() {
  useNavigationTarget('calls', open)
  return (
    <div data-task-panel>
      <input onBlur={save} />
    </div>
  )
}

test('a target opens once per navigation, not again on a later visit, and not when the guard refuses', async () => {
  fakeBridge({ app: { takeReopenArea: async () => null } })
  render(<Frame />)
  const visit = async (...names: string[]) => {
    for (const name of names) await userEvent.click(screen.getByRole('button', { name }))
  }
  // The second "live" is pressed with the calls already on screen. An object never equals the
  // shown area's name, so it counts as a new navigation and opens again: two in all.
  await visit('inbox', 'live', 'live')
  expect(open).toHaveBeenCalledTimes(2)

  // A plain visit to the calls carries no target and clears the last one, so the count stays at
  // two.
  await visit('inbox', 'calls', 'inbox')
  const unregister = guard.register(() => false)
  // Refused, so the target isn't stored either, and the later plain visit finds nothing to open.
  await visit('live')
  unregister()
  await visit('calls')
  expect(open).toHaveBeenCalledTimes(2)
})

test('pressing the area on screen ends a move that waits for a save', async () => {
  fakeBridge({ app: { takeReopenArea: async () => null } })
  render(<Frame />)
  let endSave = (_isSaved: boolean) => {}
  const unregister = guard.register(() => new Promise((resolve) => (endSave = resolve)))
  await userEvent.click(screen.getByRole('button', { name: 'inbox' }))
  // The calls are still the shown area, so this ends the waiting move through `guard.stay()`. The
  // save that succeeds afterwards must not carry it out.
  await userEvent.click(screen.getByRole('button', { name: 'calls' }))
  await act(async () => endSave(true))
  unregister()
  screen.getByRole('textbox') // The calls page is still there.
})

test('a field that is half typed in is saved when a shortcut opens another area, and stays in its own', async () => {
  fakeBridge({ app: { takeReopenArea: async () => null } })
  render(<Frame />)
  await userEvent.click(screen.getByRole('button', { name: 'calls' }))
  await userEvent.click(screen.getByRole('textbox'))
  // A real click would move the focus and blur the field by itself. `click()` leaves it there, as
  // a shortcut does.
  const go = (name: string) => act(async () => screen.getByRole('button', { name }).click()) // Without the focus.
  // The area stays the same and the field stays mounted, so there is no reason to save it yet.
  await go('live')
  expect(save).not.toHaveBeenCalled()
  await go('inbox')
  expect(save).toHaveBeenCalledOnce()
})
