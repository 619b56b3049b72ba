/*
 * Checks how a patch changes a row, and what request a save makes of a patch.
 */
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { issueRowSchema } from './issue-row'
import { applyTaskPatch, sendTaskPatch } from './task-patch'

const TASK_ID = '6f1c2a90-4b7d-4e25-9a3e-5d0c8b7a6f21'
/**
 * "someday" is no known priority, so reading the row falls back to the default, "none".
 */
const row = issueRowSchema.parse({
  id: TASK_ID,
  title: 'Scan the hall',
  status: 'open',
  priority: 'someday',
  customFieldsJson: { phase: 'design', budget: 40 },
})

test('a patch changes what it names, and null removes a custom value', () => {
  const patched = applyTaskPatch(row, {
    title: 'Scan it',
    dueDate: null,
    description: 'Not part of a row',
    customFieldsPatch: { phase: null, seats: 12 },
  })
  expect(patched).toEqual({ ...row, title: 'Scan it', customFieldsJson: { budget: 40, seats: 12 } })
  // The row that was passed in stays as it was.
  expect(row).toMatchObject({ priority: 'none', customFieldsJson: { phase: 'design' } })
})

test('a save names its view, and a refusal is an answer', async () => {
  const bridge = fakeBridge()
  // Not awaited yet: it settles only when the bridge answers.
  const sending = sendTaskPatch(TASK_ID, { title: 'Scan it' }, { origin: 'web', workspaceId: 'w' })
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 409, body: '{"error":"conflict"}' })
  // A refusal resolves with its status, so callers have to check the response themselves.
  expect((await sending).status).toBe(409)
  const body = JSON.stringify({ title: 'Scan it', origin: 'web' })
  expect(bridge.requests('tasks.webRequest')).toEqual([
    [{ method: 'PATCH', path: `/api/issues/${TASK_ID}`, body }, 'w'],
  ])
})
