import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { DELETE_RECORDING_COPY, OUTCOME_MESSAGE } from './delete-recording'
import { useCallDeletions } from './use-call-deletions'

let answer: (status: string) => Promise<void>
let stillThere: string
beforeEach(() => {
  stillThere = 'ok'
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const deleteCall = vi.fn(
    () =>
      new Promise((resolve) => {
        answer = (status) => act(async () => resolve({ status }))
      }),
  )
  vi.stubGlobal('vemra', { calls: { deleteCall, get: async () => ({ status: stillThere }) } })
})

/** A calls area that writes down what it is told. */
function openArea({ open, workspace = 'harbour' }: { open: boolean; workspace?: string }) {
  const told: unknown[] = []
  const tell =
    (name: string) =>
    (...args: unknown[]) =>
      void told.push([name, ...args])
  const area = { workspace }
  const { result } = renderHook(() =>
    useCallDeletions({
      workspaceId: () => area.workspace,
      isOpen: () => open,
      onCallChanged: tell('changed'),
      onDeletedWhileOpen: tell('deleted while open'),
      onAnswerAfterLeaving: tell('told'),
      onGoneAfterLeaving: tell('gone'),
    }),
  )
  return { result, told, area }
}

const { 'not-found': notFound, unclear, failed } = OUTCOME_MESSAGE

test.each([
  { open: true, status: 'ok', told: [['changed'], ['deleted while open', 'a']], onPage: undefined },
  { open: true, status: 'refused', told: [], onPage: failed },
  { open: true, status: 'unavailable', told: [['changed']], onPage: unclear },
  { open: false, status: 'ok', told: [['changed'], ['gone', 'a'], ['told', DELETE_RECORDING_COPY.deleted, 'status']] },
  { open: false, status: 'not-found', told: [['changed'], ['gone', 'a'], ['told', notFound, 'alert']] },
])('a deletion answered "$status" with the page open: $open', async ({ open, status, told, onPage }) => {
  const area = openArea({ open })
  act(() => area.result.current.start('a'))
  expect(area.result.current.deleting.has('a')).toBe(true)
  await answer(status)
  expect(area.told).toEqual(told)
  expect(area.result.current.pageMessages.get('a')).toBe(onPage)
  expect(area.result.current.deleting.size).toBe(0)
})

test('without an answer, a call that is gone counts as deleted', async () => {
  const { result, told } = openArea({ open: true })
  act(() => result.current.start('a'))
  stillThere = 'not-found'
  await answer('unavailable')
  expect(told).toContainEqual(['deleted while open', 'a'])
})

test('a call is deleted once, and another workspace only hears that its lists may be old', async () => {
  const { result, told, area } = openArea({ open: true })
  act(() => {
    result.current.start('a')
    result.current.start('a')
  })
  expect(vemra.calls.deleteCall).toHaveBeenCalledTimes(1)
  area.workspace = 'school'
  await answer('ok')
  expect(told).toEqual([['changed']])
})
