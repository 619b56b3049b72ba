/*
 * Checks how the task detail copes with replies that fit only in part, how long it keeps picture
 * addresses, and how single field values are read. The first two tests run the service against
 * prepared answers, handed out in order, and the last calls `toPanelField` directly.
 */
import { assert, expect, test } from 'vitest'
import { accepted, tasksAnswering } from '../tasks-answering'
import { PICTURE_TASKS_KEPT } from './create-task-detail'
import { toPanelField } from './field-records'

/**
 * The smallest task these tests send. They spread or wrap it to change one thing at a time.
 */
const TASK = {
  id: 't',
  key: 'T-1',
  title: 'A',
  status: { key: 'open', label: 'To do' },
  priority: 'none',
  canEdit: true,
  canDelete: true,
  position: 1,
}

test('a part that does not fit is left out and named once, and the rest shows', async () => {
  // `fields` and `subtasksByParentId` have the wrong shape, and the server already names `fields`
  // as unread. That shows the name isn't listed twice.
  const reply = { task: TASK, fields: 7, subtasksByParentId: [3], timeEntries: [], unread: ['fields'] }
  const { tasks, logged } = tasksAnswering(accepted(reply))
  const answer = await tasks.detail('t')
  assert(answer.status === 'ok')
  expect(answer.detail).toMatchObject({
    fields: null,
    time: { entries: [] },
    subtasks: {},
    subtasksComplete: false,
    unread: ['fields', 'subtasks'],
  })
  // The reply says nothing of a recurrence, so the key must be absent and not null.
  expect(answer.detail).not.toHaveProperty('recurrence')
  // One warning for each of the two parts that don't fit.
  expect(logged).toHaveLength(2)
})

test('picture addresses stay in main, for the tasks that were read last', async () => {
  const replyFor = (id: string) => accepted({ task: { ...TASK, id }, pictures: [{ id: 'p', url: 'https://signed' }] })
  // Exactly as many other tasks as are kept, so reading them all pushes out `t`, which was read
  // first.
  const others = Array.from({ length: PICTURE_TASKS_KEPT }, (_, at) => `other ${at}`)
  const { tasks } = tasksAnswering(replyFor('t'), ...others.map(replyFor))

  // Null at first, because asking for a picture doesn't read the detail by itself.
  expect(await tasks.picture('t', 'p')).toBeNull()
  expect(JSON.stringify(await tasks.detail('t'))).not.toContain('signed')
  expect(await tasks.picture('t', 'p')).toBe('picture of p')
  for (const id of others) await tasks.detail(id)
  expect(await tasks.picture('t', 'p')).toBeNull()
})

// Each row gives the type, the config, the sent value and the part of the result that matters.
// Equal `min` and `max` leave no range, so `progress` is false.
test.each<[string, Record<string, unknown>, unknown, object]>([
  ['dropdown', { options: [{ value: 'a' }] }, '', { options: [], value: null }],
  ['labels', {}, ['a', 3, 'b'], { value: ['a', 'b'] }],
  ['checkbox', {}, 'true', { value: false }],
  ['number', { display: 'progress', min: 10, max: 10 }, 0, { progress: false, precision: 6, value: 0 }],
  ['money', { currency: 'euro' }, { amount: 12.5 }, { currency: 'USD', value: 12.5 }],
  ['url', {}, ' https://a.example ', { value: { url: 'https://a.example', label: null } }],
  ['url', {}, 'javascript:alert(1)', { value: null }],
  ['url', { linear: true }, 'PRJ-7', { value: { url: 'PRJ-7' } }],
  ['person', {}, 'maren', { value: null }],
  ['long_text', { maxLength: -1 }, undefined, { maxLength: 8000, value: null }],
])('a %s field configured %j reads %j', (type, config, value, expected) => {
  expect(toPanelField({ id: 'f', listId: 'l', name: 'F', type, config }, value)).toMatchObject(expected)
})
