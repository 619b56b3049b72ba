/*
 * Covers which text `InlineField` saves and which ways of losing the focus count as leaving it.
 * The tests can type without clicking first, since the field focuses itself and selects its text
 * when it mounts.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { InlineField } from './inline-field'

test("a colleague's new name isn't undone by a box in which nothing was typed", async () => {
  const onSave = vi.fn()
  const box = (name: string) => <InlineField defaultValue={name} onSave={onSave} onCancel={() => {}} />
  const { rerender } = render(box('Plan'))
  rerender(box('Plan for spring'))
  // The box still holds "Plan", the text it opened with, so `save` passes on the newest
  // `defaultValue` instead.
  await userEvent.keyboard('{Enter}')
  expect(onSave).toHaveBeenLastCalledWith('Plan for spring')
  // "Plan B" differs from the "Plan" of the opening, so now the typed text wins.
  await userEvent.type(screen.getByRole('textbox'), ' B{Enter}')
  expect(onSave).toHaveBeenLastCalledWith('Plan B')
})

test('a name is saved when its box is left, not when only the window loses the focus', async () => {
  const onSave = vi.fn()
  render(<InlineField onSave={onSave} onCancel={() => {}} />)
  await userEvent.keyboard('Plan ')
  fireEvent.blur(screen.getByRole('textbox')) // It is still the active element.
  await userEvent.keyboard('B')
  await userEvent.tab()
  expect(onSave.mock.calls).toEqual([['Plan B']])
})

test('a dialog over a box leaves it open, and a box in a dialog can be left', async () => {
  const onSave = vi.fn()
  const box = <InlineField onSave={onSave} onCancel={() => {}} />
  const { rerender } = render(box)
  const find = vi.spyOn(document, 'querySelector').mockReturnValue(document.body) // jsdom knows no modal dialogs.
  onTestFinished(() => find.mockRestore())
  await userEvent.keyboard('Plan')
  await userEvent.tab()
  expect(onSave).not.toHaveBeenCalled()
  // The root changes from an input to a dialog, so React mounts a new, empty field, which takes
  // the focus again.
  rerender(<dialog open>{box}</dialog>)
  await userEvent.keyboard('Plan B')
  await userEvent.tab()
  expect(onSave.mock.calls).toEqual([['Plan B']])
})
