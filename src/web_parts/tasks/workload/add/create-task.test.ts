/*
 * Tests what `createTask` sends and reports when part of the work fails or no answer comes. A fake
 * bridge records each request body, and each test decides how the bridge answers.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { createTask, type NewTaskForm } from './create-task'

const LIST = '6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21'
const TASK = '7a1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21'
const FORM: NewTaskForm = {
  title: ' Measure the foyer ',
  description: 'With the doors open',
  status: 'spotted',
  assigneeUserId: 'ada',
  assigneeAgentId: null,
  dueDay: '2026-03-04',
  priority: 'high',
  recurrenceRule: null,
  attachments: [new File(['plan'], 'plan.pdf')],
  followers: [],
}

/**
 * Starts the creation without waiting for it: the caller awaits `created` first, and then looks at
 * the recorded bodies and toasts.
 */
function create(answer: (body: object) => object) {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bodies: object[] = []
  fakeBridge({
    tasks: {
      async webRequest({ body }) {
        const sent = JSON.parse(body ?? '{}')
        bodies.push(sent)
        // What the test returns is spread last and so overrides the default, a 200 with the task's
        // id. An empty object keeps that default, and a thrown error makes the request reject.
        return { kind: 'answer', status: 200, body: JSON.stringify({ id: TASK }), ...answer(sent) }
      },
    },
  })
  const showToast = vi.fn()
  return { bodies, showToast, created: createTask(LIST, FORM, showToast) }
}

test('a refused description costs itself alone, and can be copied', async () => {
  const { bodies, showToast, created } = create((body) => {
    if ('description' in body) throw new Error('Not a body this request sends')
    return {}
  })
  // Null means that the task exists, even though its description and its attachment were lost.
  expect(await created).toBeNull()
  // The description travels in a request of its own, so its refusal leaves status, priority and
  // assignee untouched. The title arrives trimmed.
  expect(bodies).toEqual([
    { title: 'Measure the foyer', status: 'spotted', dueDate: '2026-03-04T00:00:00.000Z' },
    { priority: 'high', assigneeUserId: 'ada' },
    { description: 'With the doors open' },
  ])
  expect(showToast.mock.calls.map(([{ message, action }]) => [message, action?.label])).toEqual([
    ['The task was created, but its description wasn’t saved. Add it in the task itself.', 'Copy my text'],
    [
      'The task was created, but its attachment “plan.pdf” wasn’t uploaded. This change is made in Vemra on the web.',
      undefined,
    ],
    ['Task created', undefined],
  ])
})

test('without an answer the task may be there, and nothing more is sent', async () => {
  // The request may have reached the server before the connection failed.
  const { bodies, showToast, created } = create(() => ({ kind: 'unreachable', neverSent: false }))
  expect(await created).toMatch(/may or may not have been created/)
  // One request and no toast: the uncertainty is told through the returned sentence alone.
  expect([bodies.length, showToast.mock.calls]).toEqual([1, []])
})
