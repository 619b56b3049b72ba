/*
 * Runs the list's changes, moves and adds in a rendered hook, with a fake bridge in place of the
 * server. The rows live in real React state, so each test sees what a person would see between the
 * press and the answer. A test starts a change without waiting for it, checks the list, then
 * answers the open request through `reply` and checks again. One test calls the restoring of moved
 * rows directly, without the hook.
 */
import { act, renderHook } from '@testing-library/react'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { FAILURE_REASON_COPY } from '../../runtime/failures/describe-failure'
import { isTaskPageChanging } from '../../runtime/relay/task-page-family'
import { type IssueRow, issueRowSchema } from './issue-row'
import { restoreMovedTasks } from './row-moves'
import { useXeluListMutations } from './use-xelu-list-mutations'

/**
 * The title of a row is the first letter of its id, so a whole list reads as "abcd" and an order
 * can be compared as one word.
 */
const ids = ['a', 'b', 'c', 'd'].map((letter) => `${letter.repeat(8)}-4b7d-4e25-9a3e-5d0c8b7a6f21`)
const [a = '', b = '', c = '', d = ''] = ids
const LIST = '6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21'
const row = (id: string, fields: object = {}) =>
  issueRowSchema.parse({ id, title: id.charAt(0), status: 'open', listId: LIST, ...fields })

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
const reply = (status: number, body: object = {}) =>
  act(() => bridge.answer('tasks.webRequest', { kind: 'answer', status, body: JSON.stringify(body) }))

function openList() {
  const showToast = vi.fn()
  const counts = vi.fn()
  const { result } = renderHook(() => {
    // The hook reads the rows back from this state, so its updates have to land here for later
    // steps to find them.
    const [tasks, setTasks] = useState<readonly IssueRow[]>(() => ids.map((id) => row(id)))
    const input = { tasks, setTasks, showToast, listId: LIST, statusColumns: [], applyStatusCountDelta: counts }
    return { tasks, ...useXeluListMutations(input) }
  })
  return { result, showToast, counts, titles: () => result.current.tasks.map(({ title }) => title).join('') }
}

test('two saves of one row go out in turn, and the refused one takes back its own values alone', async () => {
  const { result, showToast, counts } = openList()
  const shown = () => result.current.tasks[0]
  // The saves themselves aren't awaited: they settle only after the replies further down.
  await act(async () => {
    void result.current.patchTask(a, { title: 'First', status: 'in_progress' })
    void result.current.patchTask(a, { title: 'Second' }, 'Second')
  })
  expect(shown()).toMatchObject({ title: 'Second', status: 'in_progress' })
  // Both changes show already, but the second request waits until the first is answered.
  expect(bridge.requests('tasks.webRequest')).toHaveLength(1)
  await reply(403, { error: 'not_allowed' })
  // The first save named title and status. Only the status goes back, because the second save is
  // still pending and names the title.
  expect(shown()).toMatchObject({ title: 'Second', status: 'open' })
  expect(counts.mock.calls).toEqual([[{ open: -1, in_progress: 1 }], [{ open: 1, in_progress: -1 }]])
  expect(showToast).toHaveBeenCalledExactlyOnceWith({
    message: "You don't have permission to change this task.",
    tone: 'error',
  })
  // Answers the second save. With nothing pending any more, the title returns to the one that the
  // server has. The text was given as typed, so the message offers to copy it.
  await reply(500)
  expect(shown()?.title).toBe('a')
  expect(showToast.mock.lastCall?.[0].action.label).toBe('Copy my text')
})

test('a tag that a colleague added meanwhile stays on the task through two changes', async () => {
  const { result } = openList()
  async function save(tags: readonly string[], stored: readonly string[]) {
    await act(async () => void result.current.patchTask(a, { customFieldsPatch: { tags } }))
    // A change of a list takes two requests. This answers the read of the task, and the later
    // reply answers the save.
    await reply(200, { customFields: { tags: stored } })
    // Has to be picked between the two replies, when the latest request is the save.
    const [request] = bridge.requests('tasks.webRequest').at(-1) ?? []
    await reply(200)
    return JSON.parse(request?.body ?? '').customFieldsPatch.tags
  }
  expect(await save(['one'], ['theirs'])).toEqual(['one', 'theirs'])
  // The row still shows only "one", so the change is worked out as adding "two". The colleague's
  // tag doesn't look removed, since the row never had it.
  expect(await save(['one', 'two'], ['one', 'theirs'])).toEqual(['one', 'two', 'theirs'])
})

test('a tag whose task couldn’t be read was never sent, and the page counts as changing until then', async () => {
  const { result, showToast } = openList()
  await act(async () => void result.current.patchTask(a, { customFieldsPatch: { tags: ['mine'] } }))
  expect(isTaskPageChanging()).toBe(true)
  await act(() => bridge.answer('tasks.webRequest', { kind: 'unreachable' }))
  expect(isTaskPageChanging()).toBe(false)
  expect(showToast.mock.lastCall?.[0].message).toBe(FAILURE_REASON_COPY.offline)
  // The field had no value before, so taking back gives null for it, which removes the key.
  expect(result.current.tasks[0]?.customFieldsJson).toEqual({})
})

test('a task that isn’t there is not saved', async () => {
  const { result } = openList()
  expect(await act(() => result.current.patchTask('gone', { title: 'New' }))).toBe(false)
  expect(bridge.requests('tasks.webRequest')).toEqual([])
})

test('a move that fails goes back, and tells why', async () => {
  const { result, showToast, titles } = openList()
  await act(async () => result.current.onXeluRowReorder(c, { kind: 'before', rowId: b }))
  expect(titles()).toBe('acbd')
  await reply(409, { error: 'placement_blocked' })
  expect(titles()).toBe('abcd')
  expect(showToast).toHaveBeenCalledWith({ message: 'The task can’t be placed there.', tone: 'error' })
})

// Row b has changed its status meanwhile and can't serve as a landmark, so c lands before d. It
// also gets back its old status, while b keeps its new one.
test('a moved row goes back before the next one that has kept its place', () => {
  const snapshot = [row(a), row(b), row(c), row(d)]
  const now = [row(a), row(b, { status: 'done' }), row(d), row(c, { status: 'done' })]
  const restored = restoreMovedTasks(now, snapshot, new Set([c]))
  expect(restored.map(({ title, status }) => `${title} ${status}`)).toEqual(['a open', 'b done', 'c open', 'd open'])
})

test('a new task shows at once, and only once', async () => {
  const { result, titles } = openList()
  await act(async () => {
    void result.current.createTask('open', ' New ')
    // The first add to this status is still on its way, so a second one is refused.
    expect(await result.current.createTask('open', 'Again')).toBe(false)
  })
  expect(titles()).toBe('abcdNew')
  // The answer has the id of a row that is in the list already. The placeholder becomes that row,
  // and then the later of the two is dropped.
  await reply(201, row(a, { title: 'New' }))
  expect(titles()).toBe('abcd')
})
