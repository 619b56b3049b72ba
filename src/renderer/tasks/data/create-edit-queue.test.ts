/*
 * Checks how the edit queue sends changes, shows them and settles them once they are answered.
 * Each test sets up its own queue on a fake bridge, saves changes and then gives the answers by
 * hand, so it can look at the state between two steps. The draft laid over a read tells what a
 * person would see.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { setWorkWorkspace, startWorkSession } from '../../shared/unsent/begin-work'
import { DONE, OPEN, taskFixture } from '../common/task-fixtures'
import { createEditQueue, shownDrafts } from './create-edit-queue'

const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const
const saved = (fields: Parameters<typeof taskFixture>[1]) =>
  ({ status: 'ok', task: taskFixture('a', fields), changeId: 'change' }) as const

function setUp() {
  const bridge = fakeBridge()
  const deps = {
    isCurrent: vi.fn(() => true),
    // Fixed at two, so a saved value is still laid over read 2 and gives way to read 3.
    startedReads: () => 2,
    refresh: vi.fn(),
    onSaved: vi.fn(),
    onStored: vi.fn(),
  }
  const queue = createEditQueue({ tasks: vemra.tasks, ...deps })
  const draftAt = (shownRead: number) =>
    shownDrafts(queue.state.get().pending, queue.state.get().saved, shownRead).get('a')
  // The timer lets waiting promise callbacks run first. The result holds all updates since the
  // start of the test, not just new ones.
  const sent = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    return bridge.requests('tasks.update').map(([, change]) => change)
  }
  return { bridge, queue, draftAt, sent, ...deps }
}

test('changes of one task go out in turn, and only the newest of a field is offered for undo', async () => {
  const { bridge, queue, draftAt, sent, onSaved, refresh } = setUp()
  queue.save('a', { status: OPEN })
  queue.save('a', { status: DONE })
  // The second change waits for the first one's answer.
  expect(await sent()).toEqual([{ status: 'open' }])
  await bridge.answer('tasks.update', saved({ status: OPEN }))
  // The status now belongs to the second change, so the first answer neither removes it nor offers
  // an undo.
  expect(draftAt(1)).toEqual({ status: DONE })
  expect(onSaved).not.toHaveBeenCalled()

  await bridge.answer('tasks.update', saved({ status: DONE }))
  expect(onSaved).toHaveBeenCalledExactlyOnceWith('a', ['status'], 'change')
  // Caused by the closed status: the first answer, with an open one, led to no refresh.
  expect(refresh).toHaveBeenCalledOnce()
  expect([draftAt(2), draftAt(3)]).toEqual([{ status: DONE }, undefined])
})

test('the next change is sent, also when the answer to the last one could not be shown', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { bridge, queue, sent, onStored } = setUp()
  // The error makes this send reject after its answer has come. The queue logs that and lets the
  // next change go.
  onStored.mockImplementationOnce(() => {
    throw new Error('Not shown')
  })
  queue.save('a', { status: OPEN })
  queue.save('a', { status: DONE })
  await sent()
  await bridge.answer('tasks.update', saved({ status: OPEN }))
  expect(await sent()).toHaveLength(2)
})

test('a failure keeps, and tries again, only the fields that were not changed since', async () => {
  const { bridge, queue, draftAt, sent } = setUp()
  queue.save('a', { title: 'First', dueDay: '2026-03-07' })
  queue.save('a', { title: 'Second' })
  await sent()
  await bridge.answer('tasks.update', UNAVAILABLE)
  // The second save has taken over the title, so only the due day falls back and is kept with the
  // failure.
  expect(draftAt(1)).toEqual({ title: 'Second' })
  await bridge.answer('tasks.update', saved({ title: 'Second' }))
  queue.retry('a')
  expect((await sent()).at(-1)).toEqual({ dueDay: '2026-03-07' })
  // Sending the due day again took it out of the failure, which had no other field left.
  expect(queue.state.get().failures.size).toBe(0)
})

test('a move that is refused because the board has changed reads the board again', async () => {
  const { bridge, queue, sent, refresh } = setUp()
  // A move goes out through tasks.place, so `sent` serves here only to wait.
  queue.save('a', { place: { afterId: 'b' } })
  await sent()
  await bridge.answer('tasks.place', { status: 'board-changed' })
  expect(refresh).toHaveBeenCalledOnce()
})

test('after a change of workspace the rest is still sent, to its own, and nothing of it is shown', async () => {
  const { bridge, queue, sent, isCurrent, onStored } = setUp()
  const endSession = startWorkSession()
  setWorkWorkspace({ id: 'hall', name: 'Hall' })
  queue.save('a', { title: 'First' })
  queue.save('a', { title: 'Second' })
  await sent()
  // From here on answers count as coming from a workspace that is no longer on screen.
  isCurrent.mockReturnValue(false)
  setWorkWorkspace({ id: 'school', name: 'School' })
  await bridge.answer('tasks.update', saved({ title: 'First' }))
  expect(await sent()).toHaveLength(2)
  // Both changes keep the workspace in which they were made, though the second was sent after the
  // switch.
  expect(bridge.requests('tasks.update').map(([, , workspace]) => workspace)).toEqual(['hall', 'hall'])
  expect(onStored).not.toHaveBeenCalled()

  // This one is still waiting when the session ends, so it is dropped and the count stays at two.
  queue.save('a', { title: 'Third' })
  endSession()
  await bridge.answer('tasks.update', saved({ title: 'Second' }))
  expect(await sent()).toHaveLength(2)
})

// Needs no waiting, as showChanges only alters what is shown and sends nothing itself.
test('of a bulk change, what was saved stays and the rest falls back', () => {
  const { queue } = setUp()
  const settle = queue.showChanges(new Map(['a', 'b'].map((id) => [id, { priority: 'high' }])))
  // Reports b alone as saved: a loses its pending value, while that of b becomes a saved one and
  // still covers read 2.
  settle(new Set(['b']))
  const { pending, saved } = queue.state.get()
  expect([...shownDrafts(pending, saved, 2)]).toEqual([['b', { priority: 'high' }]])
})
