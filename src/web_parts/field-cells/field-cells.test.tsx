/*
 * Tests the task cells and their pickers, mostly by rendering one, using it with mouse and
 * keyboard, and checking what its callbacks were given and where the focus went. Due dates are
 * tested as plain functions, and the editing of statuses as a hook whose deletions are answered by
 * hand. Tests that type words into an open picker switch on `guardTypedWords` and hand the
 * function it returns to `onTestFinished`, so the guard doesn't outlast them.
 */
import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { guardTypedWords } from '../../renderer/shared/controls/guard-typed-words'
import { AttributePicker } from './attribute-picker'
import { DatePicker } from './date-picker'
import { PersonPicker } from './person-picker'
import { TaskRowV9Provider } from './row-look'
import { useStatusOptionEdit } from './statuses/use-status-option-edit'
import { dueDay, dueState } from './task-due-cell'
import { TitleEditor } from './task-title-cell'

// 2024 is a leap year and 2023 is not. A day that doesn't exist must give null and not roll over,
// as 2023-02-29 would to 1 March.
test.each([
  ['2024-02-29T12:00:00Z', '2024-02-29'],
  ['2023-02-29', null],
  ['2024-13-01', null],
  ['soon', null],
  [null, null],
])('the due date %s names the day %s', (iso, day) => {
  expect(dueDay(iso)).toBe(day)
})

// Due on 1 March and looked at on 2 March, the task is one day late in both cases. Just the
// finished flag differs.
test('a finished task is never overdue', () => {
  expect([false, true].map((finished) => dueState('2026-03-01', '2026-03-02', finished))).toEqual([
    'overdue',
    'planned',
  ])
})

test('a title is saved when its box is removed, but not after Escape, and not when only blanks changed', async () => {
  const onCommit = vi.fn()
  const task = { id: '1', title: 'Budget' }
  const show = () => render(<TitleEditor task={task} onOpen={() => {}} onCommit={onCommit} clickToRename />)
  async function type(text: string) {
    // Clicks the title again each time, so it also relies on the step before having closed the
    // box. What is typed replaces the old title: the last step saves "Budget 2027", not
    // "BudgetBudget 2027".
    await userEvent.click(screen.getByRole('button', { name: 'Edit title for Budget' }))
    await userEvent.keyboard(text)
  }
  const first = show()
  await type('Dropped{Escape}')
  // Without its outer blanks this is the stored title, so even Enter has nothing to save.
  await type(' Budget {Enter}')
  expect(onCommit).not.toHaveBeenCalled()
  await type('Budget 2027')
  // Neither Enter nor a blur came first, so the removal itself has to save the draft. The exact
  // list of calls below also shows that it is saved once.
  first.unmount()
  expect(onCommit.mock.calls).toEqual([['Budget 2027']])
})

test('in the newer look the row doesn’t see the Enter that saves a title', async () => {
  const onKeyDown = vi.fn()
  const onCommit = vi.fn()
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: the row of the example.
    <div onKeyDown={({ key }) => onKeyDown(key)}>
      <TaskRowV9Provider>
        <TitleEditor task={{ id: '1', title: 'Budget' }} onOpen={() => {}} onCommit={onCommit} renaming />
      </TaskRowV9Provider>
    </div>,
  )
  // No click is needed before typing, since `renaming` opens the box with the focus in it.
  await userEvent.keyboard('New{Enter}')
  expect(onCommit).toHaveBeenCalledWith('New')
  expect(onKeyDown).not.toHaveBeenCalledWith('Enter')
})

test('the date picker begins at the picked day, turns the month within it, and gives days or instants', async () => {
  const onChange = vi.fn()
  const onDay = vi.fn()
  const value = '2025-01-31T12:00:00Z'
  const { rerender } = render(<DatePicker label="Due date" value={value} onChange={onChange} />)
  const trigger = screen.getByRole('button', { name: 'Due date, 2025-01-31' })
  await userEvent.click(trigger)
  await userEvent.click(screen.getByRole('button', { name: 'Next month' }))
  // February 2025 has no 31st, so the focus moves to its last day, the 28th. One step to the right
  // from there is 1 March, in the month after.
  expect(document.activeElement?.getAttribute('data-ymd')).toBe('2025-02-28')
  await userEvent.keyboard('{ArrowRight}{Enter}')
  // Without a "Z" this text is read as noon in local time, so the expected instant is right in
  // whichever time zone the test runs.
  expect(onChange).toHaveBeenCalledWith(new Date('2025-03-01T12:00:00').toISOString())
  expect(document.activeElement).toBe(trigger)

  // The value is still 31 January, as the test never passes the picked day back. "Clear" is
  // therefore enabled.
  rerender(<DatePicker label="Due date" value={value} onChange={onChange} onCalendarDayChange={onDay} />)
  await userEvent.click(trigger)
  onTestFinished(guardTypedWords())
  await userEvent.keyboard('12 March{Enter}') // Which picks no day.
  await userEvent.click(screen.getByRole('button', { name: 'Clear due date' }))
  // One call in all proves two things: the typed words picked no day, and "Clear" gave null.
  // `onChange` still has its single call from the first half, so it is silent once days are asked
  // for.
  expect(onDay).toHaveBeenCalledExactlyOnceWith(null)
  expect(onChange).toHaveBeenCalledOnce()
})

test('people are found by any part of their name, and a picked one is taken back', async () => {
  const anchor = document.body.appendChild(document.createElement('button'))
  const onToggleUser = vi.fn()
  const person = (label: string) => ({ id: label, label })
  render(
    <PersonPicker
      anchorRef={{ current: anchor }}
      open
      onClose={() => {}}
      users={['Dana', 'Anders', 'Bo'].map(person)}
      agents={[person('Ann')]}
      selectedUserIds={new Set(['Dana'])}
      selectedAgentIds={new Set()}
      onToggleUser={onToggleUser}
      ariaLabel="Pick"
      testIdPrefix="people"
    />,
  )
  const magnifier = screen.getByRole('textbox').previousElementSibling
  // The keys go to whatever has the focus, so the search below works only if a click on the icon
  // leaves the focus in the text box.
  await userEvent.click(magnifier ?? anchor)
  await userEvent.keyboard(' AN ')
  // The search ignores case and outer blanks. Of the users, Dana and Anders contain "an" and Bo
  // doesn't. Dana is already picked, so her button is pressed and isn't counted here.
  expect(screen.getAllByRole('button', { pressed: false })).toHaveLength(1)
  await userEvent.click(screen.getByRole('button', { name: /Dana/ }))
  expect(onToggleUser).toHaveBeenCalledWith('Dana', false)
})

test('no status moves while one is being deleted, and a late answer leaves another status’s menu open', async () => {
  // Holds the `resolve` of each deletion, so that the test decides when the answer comes.
  const answers: ((isRemoved: boolean) => void)[] = []
  const editor = {
    rename: vi.fn(),
    recolor: vi.fn(),
    reorder: vi.fn(async () => {}),
    remove: vi.fn(() => new Promise<boolean>((resolve) => answers.push(resolve))),
  }
  const columns = ['a', 'b', 'c'].map((key) => ({ key, label: key, color: '' }))
  const options = columns.map(({ key, label }) => ({ value: key, label }))
  const { result } = renderHook(() => useStatusOptionEdit({ editor, columns }, options, { current: null }))

  act(() => result.current.toggleSide('a'))
  // Not awaited, because this promise stays open until the test answers it. The second deletion
  // and the move below come while it is pending and must not reach the editor.
  act(() => void result.current.remove('a'))
  act(() => void result.current.remove('a'))
  act(() => void result.current.reorder('b', 'c'))
  expect(result.current.moveShown(1, 1)).toBeNull()
  expect([editor.remove.mock.calls, editor.reorder.mock.calls]).toEqual([[['a']], []])

  // Another status's menu is opened before the answer for "a" arrives. That answer may close the
  // menu of "a" but not this one.
  act(() => result.current.toggleSide('b'))
  await act(async () => answers[0]?.(true))
  expect(result.current.side).toBe('b')
  await act(async () => void result.current.reorder('b', 'c'))
  // Moving b to the place of c gives a, c, b. The hook still gets the same columns, which is why
  // "a" is in the list after its deletion.
  expect(editor.reorder).toHaveBeenCalledWith(['a', 'c', 'b'])
})

test('a name typed into an open list picks no option', async () => {
  onTestFinished(guardTypedWords())
  const onChange = vi.fn()
  const options = ['To do', 'Done'].map((label) => ({ label, value: label }))
  render(
    <AttributePicker ariaLabel="Status" triggerLabel="Status" trigger="" {...{ options, onChange }} value="Gone" />,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Status' }))
  // The words contain a space and end with Enter, two keys that press a focused button. Neither
  // may pick an option here.
  await userEvent.keyboard('In review{Enter}')
  expect(onChange).not.toHaveBeenCalled()
})
