/*
 * Checks what becomes of typed time when its task's panel is left and opened again. Each test
 * types into the section, swaps task 'a' for 'b' and back, and reads the text boxes that return.
 * The fake bridge leaves writes waiting until the test answers them, so the swap can fall before,
 * during or after a write.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { KeptPagesProvider } from '../../../shared/reads/kept-pages'
import { TimeSection } from './time-section'

const ENTRY = { id: 'e', durationMs: 60_000, startedAt: null, description: 'Survey', userName: null, synced: false }
const TIME = { entries: [ENTRY], totalMs: 60_000 }
/**
 * On its own this says that the write was not made. With `mayBeDone: true` added, the outcome is
 * unknown and the section looks for the entry itself.
 */
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))
/**
 * Box values in page order, the duration before the description. An empty list means that no form
 * is open.
 */
const typed = () => screen.queryAllByRole<HTMLInputElement>('textbox').map(({ value }) => value)

/**
 * `onChange` does nothing and `time` is fixed, so the list keeps showing the one entry whatever
 * the writes answer.
 */
async function openTask() {
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  const panelOf = (taskId: string) => (
    <KeptPagesProvider userId="me">
      <TimeSection
        key={taskId}
        {...{ taskId, time: TIME, canEdit: true, today: '2026-03-07' }}
        {...{ onChange() {}, onUnconfirmed() {} }}
      />
    </KeptPagesProvider>
  )
  const { rerender } = await act(async () => render(panelOf('a')))
  // The key differs by task, so the swap unmounts the section and its state. The provider around
  // it stays mounted, and what was typed can outlast the form.
  async function leaveAndReturn() {
    await act(async () => rerender(panelOf('b')))
    expect(typed()).toEqual([])
    await act(async () => rerender(panelOf('a')))
  }
  return { bridge, leaveAndReturn }
}

test('time that was typed but not added is back with its task, until it is added or given up', async () => {
  const { bridge, leaveAndReturn } = await openTask()
  await press('Track time')
  await userEvent.keyboard('2:45')
  await leaveAndReturn()
  // The form comes back without taking the focus.
  expect([typed(), document.activeElement]).toEqual([['2:45', ''], document.body])

  await press('Add')
  await bridge.answer('tasks.addTime', UNAVAILABLE) // It was never sent.
  await leaveAndReturn()
  expect(typed()).toEqual(['2:45', ''])

  await press('Add')
  await bridge.answer('tasks.addTime', { ...UNAVAILABLE, mayBeDone: true })
  // The look for the entry fails as well, so the add may have arrived. Offering the text again
  // could count the time twice.
  await bridge.answer('tasks.detail', UNAVAILABLE)
  await leaveAndReturn()
  expect(typed()).toEqual([])

  await press('Track time')
  await userEvent.keyboard('1h')
  await press('Cancel')
  await leaveAndReturn()
  expect(typed()).toEqual([])
})

test('a half-typed correction is back with its task, and one that is being saved only if it is refused', async () => {
  const { bridge, leaveAndReturn } = await openTask()
  await press('Edit entry')
  await leaveAndReturn()
  expect(typed()).toEqual([])

  await press('Edit entry')
  await userEvent.keyboard(' 30s')
  await leaveAndReturn()
  expect(typed()).toEqual(['1m 30s', 'Survey'])
  await press('Save')
  // The entry's 60,000 ms plus the typed 30 seconds makes 90,000. The description was not touched,
  // so it isn't sent.
  expect(bridge.requests('tasks.editTime')).toEqual([['a', 'e', { durationMs: 90_000 }]])
  await leaveAndReturn()
  expect(typed()).toEqual([])
  await bridge.answer('tasks.editTime', UNAVAILABLE)
  expect(typed()).toEqual(['1m 30s', 'Survey'])
})

test('time that was added is not offered again when a later change is refused', async () => {
  const { bridge, leaveAndReturn } = await openTask()
  await press('Track time')
  await userEvent.keyboard('2:45{Enter}')
  await bridge.answer('tasks.addTime', { status: 'ok', entry: { ...ENTRY, id: 'new' } })
  await press('Remove entry')
  await leaveAndReturn()
  await bridge.answer('tasks.removeTime', UNAVAILABLE)
  // The refused removal must not bring back the add form, whose time was already stored.
  expect(typed()).toEqual([])
})
