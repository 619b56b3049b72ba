/*
 * Walks through the dialog for editing a list's statuses in one session: validation, saving, and
 * the question of where the tasks of a deleted status should go. Requests are counted as it goes,
 * which shows the steps that must send nothing.
 */
import { fireEvent, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { click, openTasksPage } from '../../../../tests/open-tasks-page'
import { listDataFixture, taskFixture } from '../common/task-fixtures'

/**
 * The refusal for a deleted status that still has a task. The inner type keeps the array mutable
 * in spite of the outer const assertion.
 */
const IN_USE = { status: 'in-use', affected: [{ key: 'open', count: 1 }] as { key: string; count: number }[] } as const

test('a blank name is not sent, an edit drops the reassignment, and tasks need a kept status to go to', async () => {
  const bridge = await openTasksPage(listDataFixture({ tasks: [taskFixture('a')] }))
  await click('Options for To do')
  await click('Edit statuses', 'menuitem')
  await click('Delete To do')
  await click('Add status')
  // Relies on the new status's name field having the focus. The fallback is there for the type, as
  // activeElement can be null.
  const name = document.activeElement ?? document.body
  fireEvent.change(name, { target: { value: ' ' } })
  await click('Save')
  screen.getByText('Every status needs a name.')

  fireEvent.change(name, { target: { value: 'Next' } })
  await click('Status color: Default')
  await click('Pink', 'radio')
  await click('Save')
  // A kept status has its key and nulls for what wasn't edited, while a new one has a null key. To
  // do is deleted by being absent.
  const columns = [
    { key: 'done', label: null, color: null },
    { key: null, label: 'Next', color: 'pink' },
  ]
  expect(bridge.requests('tasks.changeStatuses')).toEqual([['Hall', { columns, shown: ['open', 'done'] }, '']])
  await bridge.answer('tasks.changeStatuses', IN_USE)
  expect(screen.getByLabelText<HTMLSelectElement>('Move 1 tasks from To do to').value).toBe('done')

  // This edit withdraws the open question, so the button is Save again. Just the new status is
  // left, so reassigning has no target and the count stays at 2.
  await click('Delete Done')
  await click('Save')
  await bridge.answer('tasks.changeStatuses', IN_USE)
  await click('Reassign & apply')
  expect(bridge.requests('tasks.changeStatuses')).toHaveLength(2)
})
