/*
 * Tests the small shared pieces of the task screens: label texts, face tones, the click that opens
 * a task on the web, and the signed-out message. The labels and tones are pure functions and are
 * compared directly. The other two are rendered and clicked, with mock callbacks or the fake
 * bridge standing in for what lies beyond them.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { personTone } from './person-face'
import { taskFixture } from './task-fixtures'
import { barLabel, columnLabel, dueChipLabel } from './task-labels'
import { openTaskElsewhere } from './task-web-links'
import { TasksSignedOut } from './tasks-states'

test.each([
  [columnLabel('Done', 1), 'Done, 1 task'],
  [columnLabel('Done', 0), 'Done, 0 tasks'],
  [barLabel('Mar 2', 'Mar 7'), 'Mar 2 to Mar 7'],
  [barLabel('Mar 2', null), 'Mar 2'],
  [dueChipLabel('Mar 7', 'Mar 2'), 'Due date: Mar 7, starts Mar 2'],
  [dueChipLabel(null, 'Mar 2'), 'Due date: No due date'],
])('%s', (label, expected) => {
  expect(label).toBe(expected)
})

test('faces take their tones in the order of the roster, and an outsider keeps one everywhere', () => {
  const people = [...'abcdefgh'].map((id) => ({ id, name: id }))
  // There are six tones for eight people: h has index 7, and 7 % 6 is 1, which is the index of b.
  expect(personTone('h', people)).toBe(personTone('b', people))
  expect(personTone('a', people)).not.toBe(personTone('b', people))
  // With no index to go by, the hash of the id decides, so the roster makes no difference.
  expect(personTone('outsider', people)).toBe(personTone('outsider', []))
})

test('a click with Command opens a loaded task on the web, and every other click goes on', () => {
  const list = { id: 'Hall', name: 'Hall', folderId: '', folderName: '', statuses: [], canAdd: true }
  const data: TaskViewData = {
    view: 'list',
    scope: { spaceId: 'Projects', folderId: null, listId: 'Hall' },
    ...{ lists: [list], members: [], fields: [], filter: { offered: false, conditions: [], fields: [] } },
    sections: [{ list, tasks: [taskFixture('top')], nextCursor: null, subtasks: { top: [taskFixture('sub')] } }],
  }
  const [onOpen, openOnWeb] = [vi.fn(), vi.fn()]
  render(
    <div onClickCapture={(event) => openTaskElsewhere(event, data, openOnWeb)}>
      {['sub', 'unloaded'].map((id) => (
        <button key={id} type="button" data-task-id={id} onClick={onOpen}>
          {id}
        </button>
      ))}
    </div>,
  )
  fireEvent.click(screen.getByText('sub'), { metaKey: true })
  fireEvent.click(screen.getByText('sub'))
  fireEvent.click(screen.getByText('unloaded'), { metaKey: true })
  expect(openOnWeb.mock.calls).toEqual([[taskFixture('sub')]])
  // The plain click on `sub` and the Command click on `unloaded`. The latter finds no loaded task,
  // so it's left to the button.
  expect(onOpen).toHaveBeenCalledTimes(2)
})

test('signing in again says when it failed, until the next try', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  render(<TasksSignedOut />)
  fireEvent.click(screen.getByRole('button'))
  await bridge.fail('auth.signOut')
  expect(screen.getAllByRole('alert')).toHaveLength(2)
  fireEvent.click(screen.getByRole('button'))
  // The failed try had added a second alert. The new click sets the step to busy, which removes it
  // before any answer comes.
  expect(screen.getAllByRole('alert')).toHaveLength(1)
})
