/*
 * Drives `useCreateOnce` through three creates of the same task, all without an answer, while the
 * faked view gains a new task before the second.
 */
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { HALL, listDataFixture, taskFixture } from '../common/task-fixtures'
import { useCreateOnce } from './use-create-once'

const TUNE = { listId: HALL.id, title: 'Tune' }
/**
 * `mayBeDone` leaves open whether the task was made.
 */
const NO_ANSWER = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const

test('a task whose answer was lost is found in the view, but not in an older one of its name', async () => {
  const older = taskFixture('older', { title: 'Tune' })
  let stored = [older]
  fakeBridge({ tasks: { view: async () => ({ status: 'ok', data: listDataFixture({ tasks: stored }) }) } })
  const shown = listDataFixture({ tasks: [older] })
  const read = { key: 'k', request: { ...shown.scope, view: 'list' } } as const
  const create = renderHook(() => useCreateOnce(read, shown)).result.current

  const send = vi.fn(async () => NO_ANSWER)
  expect(await create(TUNE, send)).toEqual(NO_ANSWER)
  const arrived = taskFixture('new', { title: 'Tune' })
  stored = [older, arrived]
  // `older` matches in list and title too, but its id is known from `shown`. Once found, `arrived`
  // joins the hook's own ids, so the third create can't take it for its own.
  expect(await create(TUNE, send)).toEqual({ status: 'ok', task: arrived })
  // The next one of the same name is another task.
  expect(await create(TUNE, send)).toEqual(NO_ANSWER)
  expect(send).toHaveBeenCalledTimes(3)
})
