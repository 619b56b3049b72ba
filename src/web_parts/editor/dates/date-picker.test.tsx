/*
 * Drives the date picker in a real editor, from keys and clicks to the markdown that results. Most
 * cases open a text holding one chip, act in the dialog and then compare the saved markdown, the
 * caret or the focus. Dates lie in 2090 so that they are still ahead, and a test that needs a
 * moment to arrive sets the clock itself.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { EditorContent } from '@tiptap/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import { markdownOf } from '../markdown/lossless-markdown'

const CHIP_ID = '0a1b2c3d-0000-4000-8000-00000000000f'
/**
 * The label differs from what the picker would write for this day, so a needless rewrite would
 * show in the markdown.
 */
const DAY = '[@The last day](date:2090-01-31)'
/**
 * Reads the text in the time zone of the machine, so the expectations hold in any zone. The
 * milliseconds are dropped because chips store moments to the second.
 */
const localMoment = (local: string) => new Date(local).toISOString().replace('.000', '')
const reminderAt = (local: string, label = 'Soon') => `[@${label}](remind:${CHIP_ID}?at=${localMoment(local)})`

const picker = () => screen.queryByRole('dialog', { name: 'Pick a date' })
const day = (name: string) => screen.getByRole('gridcell', { name })
const save = () => screen.getByRole('button', { name: 'Save' })
const setTime = (value: string) => fireEvent.change(screen.getByLabelText('Time'), { target: { value } })

async function shown(markdown: string) {
  const editor = testEditor(markdown)
  await act(async () => render(<EditorContent editor={editor} />))
  return editor
}

/**
 * Opens the picker by keyboard alone, and waits because the dialog may not be there right after
 * the key press.
 */
async function openedOn(markdown: string) {
  const editor = await shown(markdown)
  await pressIn(editor, 'ArrowLeft')
  await pressIn(editor, 'Enter')
  await screen.findByRole('dialog')
  return editor
}

function setClock(local: string) {
  // Without fake timers this replaces just the date, so real timers go on running and the waits
  // still work. The cleanup is registered at once, so a failing test doesn't leave its clock to
  // the next.
  vi.setSystemTime(local)
  onTestFinished(() => void vi.useRealTimers())
}

test('a date moves by keyboard into the next month, and takes a time', async () => {
  const editor = await openedOn(DAY)
  expect(document.activeElement).toBe(day('January 31, 2090'))
  // One row down is a week later: January 31 plus 7 days is February 7, which turns the grid to
  // the next month.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  screen.getByRole('grid', { name: 'February 2090' })
  setTime('15:30')
  await userEvent.click(save())

  expect(markdownOf(editor)).toBe(`[@Feb 7, 2090, 3:30 PM](date:${localMoment('2090-02-07T15:30')})`)
  // The chip sits at 1 and has size 1, so 2 is the place right after it.
  expect(editor.state.selection).toMatchObject({ from: 2, to: 2 })
  await waitFor(() => expect(picker()).toBeNull())
})

test('turning the month keeps the day within it', async () => {
  await openedOn(DAY)
  await userEvent.click(screen.getByRole('button', { name: 'Next month' }))
  // February 2090 has no 31st, so the day falls back to the 28th. A `tabIndex` of 0 marks the one
  // that the Tab key reaches.
  expect(day('February 28, 2090').tabIndex).toBe(0)
})

test.each<[string, () => Promise<unknown>]>([
  ['saving the same day', () => userEvent.click(save())],
  ['Escape', () => userEvent.keyboard('{ArrowLeft}{Enter}{Escape}')],
])('%s writes nothing, and puts the caret behind the date', async (_, leave) => {
  const editor = await openedOn(DAY)
  await leave()
  await waitFor(() => expect(picker()).toBeNull())
  expect(document.activeElement).toBe(editor.view.dom)
  await typeInto(editor, '!')
  expect(markdownOf(editor)).toBe(`${DAY}!`)
})

test('it follows its chip through an edit, and closes when the chip goes', async () => {
  const editor = await openedOn(DAY)
  await act(async () => editor.view.dispatch(editor.state.tr.insertText('By ', 1)))
  expect(picker()).not.toBeNull()
  // The three characters inserted at 1 moved the chip to 4, so this range is exactly the chip.
  await act(async () => editor.commands.deleteRange({ from: 4, to: 5 }))
  expect(picker()).toBeNull()
})

test('a reminder keeps its id, and is refused a time that passed while the picker was open', async () => {
  const editor = await openedOn(reminderAt('2090-01-31T09:00'))
  setTime('10:00')
  // The clock is set to the very minute chosen, so a reminder due right now already counts as
  // passed.
  setClock('2090-01-31T10:00')
  await userEvent.click(save())
  expect(save().getAttribute('aria-disabled')).toBe('true')

  setTime('11:00')
  await userEvent.click(save())
  expect(markdownOf(editor)).toBe(reminderAt('2090-01-31T11:00', 'Jan 31, 2090, 11:00 AM'))
})

test('a partly typed time cannot be saved as a day', async () => {
  const editor = await openedOn(DAY)
  await userEvent.click(day('January 30, 2090'))
  // Makes the field report a half-typed time. Its value is still empty, which would otherwise mean
  // January 30 without a time.
  Object.defineProperty(screen.getByLabelText('Time'), 'validity', { value: { badInput: true } })
  await userEvent.click(save())
  screen.getAllByText('Finish the time, or clear it.')
  expect(markdownOf(editor)).toBe(DAY)
})

test('a read-only text opens no picker', async () => {
  const editor = await shown(DAY)
  await act(async () => editor.setEditable(false))
  // The click still reaches the chip, but `nextState` ignores a request to open while the editor
  // is not editable.
  await act(async () => screen.getByText('The last day').click())
  expect(picker()).toBeNull()
})

test('a reminder that came due while the computer slept shows as passed', async () => {
  const { view } = await shown(reminderAt('2090-01-31T09:00'))
  expect(view.dom.textContent).toBe('Reminder: Jan 31, 2090, 9:00 AM')
  setClock('2090-01-31T09:01')
  // The moment was too far off for a timer when the chip was drawn, so it is the window's focus
  // that makes it look at the clock again. The spoken prefix goes once the reminder has passed.
  fireEvent.focus(window)
  expect(view.dom.textContent).toBe('Jan 31, 2090, 9:00 AM')
})
