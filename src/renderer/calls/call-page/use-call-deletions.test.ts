import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type AnswerOf, type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { DELETE_RECORDING_COPY, OUTCOME_MESSAGE } from './delete-recording'
import { useCallDeletions } from './use-call-deletions'

let bridge: FakeBridge
let stillThere: 'ok' | 'not-found'
beforeEach(() => {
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
  const area = { workspace }
  const { result } = renderHook(() =>
    useCallDeletions({
      workspaceId: () => area.workspace,
      isOpen: () => open,
      onCallChanged: record('changed'),
      onDeletedWhileOpen: record('deleted while open'),
      onAnswerAfterLeaving: record('toast'),
      onGoneAfterLeaving: record('gone'),
    }),
  )
  return { result, events, area }
}

const { 'not-found': notFound, unclear, failed } = OUTCOME_MESSAGE

test.each([
  { open: true, status: 'ok', events: [['changed'], ['deleted while open', 'a']], onPage: undefined },
  { open: true, status: 'refused', events: [], onPage: failed },
  { open: true, status: 'unavailable', events: [['changed']], onPage: unclear },
  {
    open: false,
    status: 'ok',
    events: [['changed'], ['gone', 'a'], ['toast', DELETE_RECORDING_COPY.deleted, 'status']],
  },
  { open: false, status: 'not-found', events: [['changed'], ['gone', 'a'], ['toast', notFound, 'alert']] },
])('a deletion answered "$status" with the page open: $open', async ({ open, status, events, onPage }) => {
  const area = openArea({ open })
  act(() => area.result.current.start('a'))
  expect(area.result.current.deleting.has('a')).toBe(true)
  await answer(status)
  expect(area.events).toEqual(events)
  expect(area.result.current.pageMessages.get('a')).toBe(onPage)
  expect(area.result.current.deleting.size).toBe(0)
})

test('without an answer, a call that is gone counts as deleted', async () => {
  const { result, events } = openArea({ open: true })
  act(() => result.current.start('a'))
  stillThere = 'not-found'
  await answer('unavailable')
  expect(events).toContainEqual(['deleted while open', 'a'])
})

test('deletes a call once, and only marks the lists stale after a workspace change', async () => {
  const { result, events, area } = openArea({ open: true })
  act(() => {
    result.current.start('a')
    result.current.start('a')
  })
  expect(bridge.requests('calls.deleteCall')).toHaveLength(1)
  area.workspace = 'school'
  await answer('ok')
  expect(events).toEqual([['changed']])
})
