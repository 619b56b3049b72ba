import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { CellField } from '../../../bridge/tasks/field-config'
import { numberText, typedNumber } from '../../../bridge/tasks/field-numbers'
import { FieldCell, type FieldCellProps } from '../field-cell'
import ListTaskCellEditor from '../list-task-cell-editor'
import { linkCardView } from './link-rules'

const fieldOf = (type: string, config = {}): CellField => ({ id: 'f', name: 'Field', type, config })

function showCell(type: string, value: unknown, props: Partial<FieldCellProps> = {}, config = {}) {
  const onChange = vi.fn()
  const cell = (next: unknown) => (
    <FieldCell compact field={fieldOf(type, config)} value={next} onChange={onChange} {...props} />
  )
  const { rerender, unmount } = render(cell(value))
  return { onChange, store: (next: unknown) => rerender(cell(next)), unmount }
}

async function typeOver(box: HTMLElement, text: string) {
  await userEvent.clear(box)
  await userEvent.type(box, text)
}

test.each<[type: string, stored: unknown, typed: string, written: unknown[]]>([
  ['text', 'a', '  b {Enter}', ['b']],
  ['text', 'a', ' a {Enter}', []],
  ['text', 'a', ' {Enter}', [null]],
  ['text', 'a', 'b{Escape}', []],
  ['text', 7, 'b{Enter}', ['b']],
  ['long_text', 'a', ' b{Enter}{Control>}{Enter}{/Control}', [' b']],
  ['number', 5, '5.0{Enter}', []],
  ['number', 5, '11{Enter}', []],
  ['number', 5, '7{Enter}', [7]],
  ['money', 5, '5{Enter}', []],
  ['money', { amount: 5, currency: 'EUR' }, '5{Enter}', [{ amount: 5, currency: 'USD' }]],
  ['number', 5, '0.1{ArrowUp}{ArrowUp}{Enter}', [0.3]],
  ['number', 5, '9.95{ArrowUp}{Enter}', [10]],
  ['number', 5, '1,5{ArrowUp}{Enter}', []],
  ['number', 5, '-1234567890123456{ArrowUp}{Enter}', [-1_234_567_890_123_456]],
])('a %s field with %j, over which "%s" is typed, writes %j', async (type, stored, typed, written) => {
  const { onChange } = showCell(type, stored, {}, { max: 10, precision: 1 })
  const box = screen.getByRole(type === 'number' || type === 'money' ? 'spinbutton' : 'textbox')
  await typeOver(box, typed)
  expect(onChange.mock.calls).toEqual(written.map((value) => [value]))
})

test('a refused number keeps its text and says why, and a new stored value replaces it only when the box was left', async () => {
  const { onChange, store } = showCell('number', 5, {}, { max: 10 })
  const box = screen.getByRole<HTMLInputElement>('spinbutton')
  await typeOver(box, '11')
  store(6)
  expect(box.value).toBe('11')
  await userEvent.keyboard('{Enter}')
  expect(screen.getByRole('alert').textContent).toBe('Must be at most 10.')
  store(7)
  expect(box.value).toBe('7')
  expect(onChange).not.toHaveBeenCalled()
})

test('a number is saved when the window loses the focus, goes on as it was typed, and is not saved again', async () => {
  const { onChange, store } = showCell('number', null)
  const box = screen.getByRole<HTMLInputElement>('spinbutton')
  await userEvent.type(box, '1.')
  fireEvent.blur(box) // It is still the active element.
  store(1)
  await userEvent.keyboard('5')
  fireEvent.blur(box)
  store(1.5)
  store(7) // By a colleague.
  expect(box.value).toBe('7')
  await userEvent.tab()
  expect(onChange.mock.calls).toEqual([[1], [1.5]])
})

test('a text whose save fails while the window is out of focus is sent again by Enter', async () => {
  const { onChange } = showCell('text', 'a')
  await userEvent.type(screen.getByRole('textbox'), 'b')
  fireEvent.blur(screen.getByRole('textbox')) // It is still the active element.
  await userEvent.keyboard('{Enter}')
  expect(onChange.mock.calls).toEqual([['ab'], ['ab']])
})

test('a box with a text that is no number doesn’t clear the stored one, even when it is removed', async () => {
  const { onChange, unmount } = showCell('number', 5)
  const box = screen.getByRole<HTMLInputElement>('spinbutton')
  await typeOver(box, '5e{Enter}')
  expect(screen.getByRole('alert').textContent).toBe('must be a number')
  box.focus()
  unmount()
  expect(onChange).not.toHaveBeenCalled()
})

test.each([
  ['1.5', '1250,50', null],
  ['1.5', ' -12,500.5', -12_500.5],
  ['1.5', '1,5', null],
  ['1.5', '0,500', null],
  ['1.5', '12,50,000', 1_250_000],
  ['1.5', '12,50', null],
  ['1.5', '1’250.50', 1250.5],
  ['1.5', '250 300', null],
  ['1,5', '1250,50', 1250.5],
  ['1,5', '1250.50', 1250.5],
  ['1,5', '1.250,50', 1250.5],
  ['1,5', '12.500', 12_500],
  ['1,5', '-1.250.000', -1_250_000],
  ['1,5', '1,250.50', 1250.5],
  ['1,5', '0.125', 0.125],
  ['1,5', '0,125', 0.125],
  ['1,5', '1,2500', 1.25],
  ['1,5', '1,250', null],
  ['1,5', '-12,500.', null],
  ['1,5', '1\u00a0250\u202f000,50', 1_250_000.5],
])('where 1.5 is written %s, "%s" is read as %o', (written, typed, number) => {
  const locale = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue(written)
  onTestFinished(() => locale.mockRestore())
  expect(typedNumber(typed)).toBe(number)
})

test('where 1.5 is written 1,5, a box takes what it shows, and a digit less never makes thousands of it', async () => {
  const locale = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue('1,5')
  onTestFinished(() => locale.mockRestore())
  for (const number of [1.234, -12.5, 1234.567, 0.125, 1.234e-7, 1.5e21]) {
    expect(typedNumber(numberText(number))).toBe(number)
  }
  const { onChange } = showCell('number', 1.2345)
  await userEvent.type(screen.getByRole('spinbutton'), '{Backspace}{Enter}')
  expect(screen.getByRole('alert').textContent).toBe('Write 1234 or 1,2340.')
  expect(onChange).not.toHaveBeenCalled()
})

test.each(['text', 'url'])('what is typed into a %s cell is saved when the cell is removed, once', async (type) => {
  const { onChange, unmount } = showCell(type, null)
  await userEvent.type(screen.getAllByRole('textbox')[0] as HTMLElement, 'https://x.test')
  unmount()
  expect(onChange).toHaveBeenCalledOnce()
})

test('a link keeps its text when its address changes, and a text needs an address', async () => {
  const { onChange, store } = showCell('url', { url: 'https://a.test', label: 'A' }, { display: 'row' })
  await userEvent.click(screen.getByRole('button', { name: 'Field: A, a.test' }))
  await userEvent.keyboard('ftp://b.test{Enter}')
  expect(screen.getByRole('alert').textContent).toBe('must be an http:// or https:// URL')
  await typeOver(screen.getByRole('textbox'), 'https://b.test{Enter}')
  expect(onChange).toHaveBeenCalledExactlyOnceWith({ url: 'https://b.test', label: 'A' })

  store(null)
  await userEvent.click(screen.getByRole('button', { name: 'Field' }))
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Field' }))
})

test.each([
  [{ url: 'prj-7' }, true, { mark: 'L', title: 'PRJ-7', href: null }],
  [{ url: 'https://linear.app/tidewell/issue/PRJ-7/echo' }, true, { mark: 'L', title: 'PRJ-7', linear: true }],
  [{ url: 'https://linear.app/tidewell/issue/PRJ-7' }, false, { title: 'linear.app', linear: false }],
  [{ url: 'https://www.x.test/a', label: 'Plan' }, false, { mark: 'X', title: 'Plan', host: 'x.test' }],
])('the card of %j (Linear field: %s)', (value, isLinear, view) => {
  expect(linkCardView(value, isLinear)).toMatchObject(view)
})

test('a long text is saved by leaving its panel, not by Escape, and doesn’t put an old text back', async () => {
  const { onChange, store } = showCell('long_text', 'One\ntwo', { display: 'row' })
  const trigger = screen.getByRole('button', { name: 'Field: One two' })
  await userEvent.click(trigger)
  await userEvent.keyboard(' three{Escape}')
  await userEvent.click(trigger)
  store('Changed by somebody else')
  await userEvent.click(document.body)
  expect(onChange).not.toHaveBeenCalled()
  await userEvent.click(trigger)
  await userEvent.keyboard('!{Tab}')
  expect(onChange).toHaveBeenCalledExactlyOnceWith('Changed by somebody else!')
  expect(document.activeElement).toBe(trigger)
})

test('progress is set with the slider or typed, within its range', async () => {
  const { onChange } = showCell('number', 50, {}, { display: 'progress', min: 0, max: 100 })
  const trigger = screen.getByRole('button', { name: 'Field: 50' })
  await userEvent.click(trigger)
  expect(document.activeElement).toBe(screen.getByRole('slider'))
  await userEvent.keyboard('{PageUp}{Escape}')
  expect(onChange).not.toHaveBeenCalled()
  await userEvent.click(trigger)
  await userEvent.keyboard('{PageUp}{ArrowRight}{ArrowRight}{ArrowLeft}{Enter}')
  await userEvent.click(trigger)
  await typeOver(screen.getByRole('textbox'), '250{Enter}')
  const locale = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue('1,5')
  onTestFinished(() => locale.mockRestore())
  await userEvent.click(trigger)
  await typeOver(screen.getByRole('textbox'), '2,5{Enter}')
  expect(onChange.mock.calls).toEqual([[61], [100], [2.5]])
})

test.each([
  ['text', { maxLength: 3 }, 'too long', '“too long”: Must be at most 3 characters.'],
  ['url', {}, 'no link', '“no link”: must be an http:// or https:// URL'],
])('a refused %s that goes with its box is named in a note', async (type, config, typed, note) => {
  const { unmount } = showCell(type, null, {}, config)
  await userEvent.type(screen.getByRole('textbox'), typed)
  await userEvent.click(document.body)
  unmount()
  await screen.findByText(note)
})

test('an empty checkbox is neither, and Shift clears it', async () => {
  const { onChange, store } = showCell('checkbox', null)
  const box = screen.getByRole<HTMLInputElement>('checkbox')
  expect(box.indeterminate).toBe(true)
  await userEvent.click(box)
  store(true)
  fireEvent.click(box, { shiftKey: true })
  store(null)
  expect([box.checked, box.indeterminate]).toEqual([false, true])
  await userEvent.click(box)
  expect(onChange.mock.calls).toEqual([[true], [null], [true]])
})

test('a date that can be changed shows its year', () => {
  showCell('date', '2028-03-07')
  screen.getByText('2028-03-07')
})

test('an option that was deleted can be replaced', async () => {
  const { onChange } = showCell('dropdown', 'gone', {}, { options: [{ value: 'a', label: 'A' }] })
  const select = screen.getByRole('combobox')
  await userEvent.selectOptions(select, '—')
  await userEvent.selectOptions(select, 'A')
  expect(onChange.mock.calls).toEqual([[null], ['a']])
})

test('an editor of one cell takes what was typed ahead, drops it on Escape, and closes when it is left', async () => {
  const [onCommit, onClose] = [vi.fn(async () => true), vi.fn()]
  const editor = (
    <ListTaskCellEditor field={fieldOf('text')} value="a" {...{ onCommit, onClose }} takeTypedAhead={() => 'b'} />
  )
  const first = render(editor)
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('ab')
  await userEvent.keyboard('c{Escape}')
  expect(onClose.mock.calls).toEqual([[true]])
  first.unmount()
  expect(onCommit).not.toHaveBeenCalled()

  render(editor)
  await userEvent.keyboard('c{Enter}')
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledTimes(2))
  expect(onCommit.mock.calls).toEqual([['abc']])
})
