import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test, vi } from 'vitest'
import { A2uiTaskCellEditsProvider } from '../contract/task-cell-edits'
import { DataView } from '../views/data-view'
import '../../field-cells/list-task-cell-editor' // On a busy machine, loading it can take longer than a test waits.

afterEach(cleanup)

const LIST = (canEdit: boolean) => ({
  dataset: {
    columns: ['title', 'room', 'age', 'team'].map((key) => ({ key, label: key, type: 'string' })),
    rows: [
      { title: 'Baffles', room: 'Foyer', age: '3', team: 'Halls' },
      { title: null, room: 'Studio', age: '4', team: null },
    ],
  },
  listTasks: {
    canEdit,
    columns: {
      title: { kind: 'title' },
      room: { kind: 'field', fieldId: 'f1', name: 'Room', fieldType: 'text', config: {} },
      age: { kind: 'derived' },
      team: { kind: 'field', fieldId: 'f2', name: 'Team', fieldType: 'text' },
    },
    rows: [
      { id: 't1', values: { title: 'Baffles', room: 'Foyer', age: 3, team: 'Halls' } },
      { id: 't2', values: { title: ' ', age: 4 } },
    ],
  },
})

function showList(canEdit = true) {
  const edit = vi.fn(async () => true)
  render(
    <A2uiTaskCellEditsProvider value={{ edit }}>
      <DataView kind="table" source="list.tasks" data={LIST(canEdit)} title="Hall" />
    </A2uiTaskCellEditsProvider>,
  )
  return edit
}
const cells = () => screen.queryAllByTestId('list-task-cell').map((cell) => cell.getAttribute('aria-label'))

test('only what the reader may change can be changed', () => {
  showList()
  expect(cells()).toEqual(['Edit title of Baffles', 'Edit Room of Baffles', 'Edit title of this task'])
  cleanup()
  showList(false)
  expect(cells()).toEqual([])
})

test('what is typed before the editor appears isn’t lost', async () => {
  const edit = showList()
  // Without a pause, or the editor would appear halfway.
  fireEvent.click(screen.getByRole('button', { name: 'Edit Room of Baffles' }))
  const press = (key: string, modifiers = {}) => fireEvent.keyDown(document.body, { key, ...modifiers })
  for (const key of [' ', 'a', 'b', 'Backspace', 'c']) press(key)
  press('x', { ctrlKey: true })
  press('@', { ctrlKey: true, modifierAltGraph: true })
  await waitFor(() => expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Foyer ac@'))
  await userEvent.keyboard('{Enter}')
  const change = { taskId: 't1', target: { kind: 'field', fieldId: 'f1' }, value: 'Foyer ac@' }
  await waitFor(() => expect(edit).toHaveBeenCalledExactlyOnceWith(change, 'Foyer'))
  await waitFor(() => expect(document.activeElement?.ariaLabel).toBe('Edit Room of Baffles'))
})
