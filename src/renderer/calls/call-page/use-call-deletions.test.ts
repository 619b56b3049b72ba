/*
 * Checks what useCallDeletions reports for each outcome of a deletion, with the call's page open
 * or closed. Each test starts a deletion, then answers the pending request through the fake
 * bridge. If that answer leaves the outcome in doubt, the status in stillThere decides whether the
 * call counts as gone. openArea records the callbacks in one list, so the tests compare their
 * order as well.
 */
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type AnswerOf, type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { setToastPlace } from '../../shared/overlays/toast-list'
import { OUTCOME_MESSAGE } from './delete-recording'
import { useCallDeletions } from './use-call-deletions'

let bridge: FakeBridge
/**
 * Read at the moment of the request, so a test can still change it after the deletion has started.
 */
let stillThere: 'ok' | 'not-found'
beforeEach(() => {
  act(() => setToastPlace('signed-out'))
  act(() => setToastPlace({ userId: 'maren', scope: 'harbour', workspaceName: 'Harbour' }))
  stillThere = 'ok'
  vi.spyOn(console, 'error').mockImplementation(() => {})
  bridge = fakeBridge({ calls: { get: async () => ({ status: stillThere }) as AnswerOf<'calls.get'> } })
})

// Of both answers, the hook reads only the status.
const answer = (status: string) =>
  bridge.answer('calls.deleteCall', { status, mayBeDone: true } as AnswerOf<'calls.deleteCall'>)

/** A calls area that records its callbacks. */
function openArea({ open, workspace = 'harbour' }: { open: boolean; workspace?: string }) {
  const events: unknown[] = []
  const record =
    (name: string) =>
    (...args: unknown[]) =>
      void events.push([name, ...args])
  // The hook asks for the workspace through a function, so changing this object mid-deletion takes
  // effect without another render.
  const area = { workspace }
  const { result } = renderHook(() =>
    useCallDeletions({
      workspaceId: () => area.workspace,
      isOpen: () => open,
      onCallChanged: record('changed'),
      onDeletedWhileOpen: record('deleted while open'),
      onDeleted: record('deleted'),
      onGoneAfterLeaving: record('gone'),
    }),
  )
  return { result, events, area }
}

const { 'not-found': notFound, unclear, failed } = OUTCOME_MESSAGE

// A refused deletion changed nothing, so the lists aren't marked stale. An unavailable one is
// unclear while the call can still be read, and marks them in case it went through. A failure
// shows either on the page or in a note, not in both.
test.each([
  { open: true, status: 'ok', events: [['changed'], ['deleted while open', 'a']] },
  { open: true, status: 'refused', events: [], onPage: failed },
  { open: true, status: 'unavailable', events: [['changed']], onPage: unclear },
  {
    open: false,
    status: 'ok',
    events: [['changed'], ['gone', 'a'], ['deleted', 'Grain Street']],
  },
  { open: false, status: 'not-found', events: [['changed'], ['gone', 'a']], note: `“Grain Street”: ${notFound}` },
  { open: false, status: 'refused', events: [], note: `“Grain Street”: ${failed}` },
])('a deletion answered "$status" with the page open: $open', async ({ open, status, events, onPage, note }) => {
  const area = openArea({ open })
  act(() => area.result.current.start('a', 'Grain Street'))
  expect(area.result.current.deleting.has('a')).toBe(true)
  await answer(status)
  expect(area.events).toEqual(events)
  // Rows without onPage expect undefined, which means that the map has no entry for the call.
  expect(area.result.current.pageMessages.get('a')).toBe(onPage)
  expect(area.result.current.deleting.size).toBe(0)
  expect(document.querySelector('[role=status]')?.textContent ?? '').toBe(note ?? '')
})

test('without an answer, a call that is gone counts as deleted', async () => {
  const { result, events } = openArea({ open: true })
  act(() => result.current.start('a', 'Grain Street'))
  // Set before the answer arrives, so the check that follows finds the call gone.
  stillThere = 'not-found'
  await answer('unavailable')
  expect(events).toContainEqual(['deleted while open', 'a'])
})

test('deletes a call once, and only marks the lists stale after a workspace change', async () => {
  const { result, events, area } = openArea({ open: true })
  // Both starts happen before a render, when the deleting state is still empty. The set in the
  // hook's ref is what stops the second one.
  act(() => {
    result.current.start('a', 'Grain Street')
    result.current.start('a', 'Grain Street')
  })
  expect(bridge.requests('calls.deleteCall')).toHaveLength(1)
  // The deletion began in another workspace, so the page and area callbacks are skipped even
  // though the page reports itself open.
  area.workspace = 'school'
  await answer('ok')
  expect(events).toEqual([['changed']])
})
