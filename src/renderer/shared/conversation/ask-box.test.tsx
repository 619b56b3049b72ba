/*
 * Presses keys, pastes, drops and clicks on a rendered `AskBox`, and checks what reaches the
 * owner's callbacks and what is left to the browser. `renderBox` supplies usual props that each
 * test overrides in part. Several tests read the result of `fireEvent`, which is false once a
 * handler has called `preventDefault`.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { AskBox, type AskBoxProps } from './ask-box'

const PICTURE = new File([''], 'wall.png')
/**
 * `any` stands for files that are already staged, which makes a message without text sendable.
 */
const filesProp = (any = false) => ({ strip: null, button: null, any, onFiles: vi.fn() })

function renderBox(props: Partial<AskBoxProps>) {
  const onSend = vi.fn()
  // The spaces around "Hi" show that `onSend` gets the text untrimmed.
  const usual = { label: 'Message', placeholder: '', value: ' Hi ', sendLabel: 'Send', sendBlocked: false, stop: null }
  render(<AskBox {...usual} onChange={() => {}} onSend={onSend} {...props} />)
  return { onSend, field: screen.getByRole('textbox') }
}

// `isLeftToField` says whether the textarea handles Enter itself, as a line break or as the end of
// a composition. A key that sends nothing can still be kept from it: blocked, empty or held down,
// Enter adds no line.
test.each([
  { when: 'with text', props: {}, key: {}, sends: [' Hi '], isLeftToField: false },
  { when: 'in an empty box', props: { value: ' ' }, key: {}, sends: [], isLeftToField: false },
  {
    when: 'with files alone',
    props: { value: '', files: filesProp(true) },
    key: {},
    sends: [''],
    isLeftToField: false,
  },
  { when: 'while blocked', props: { sendBlocked: true }, key: {}, sends: [], isLeftToField: false },
  { when: 'held down', props: {}, key: { repeat: true }, sends: [], isLeftToField: false },
  { when: 'with Shift', props: {}, key: { shiftKey: true }, sends: [], isLeftToField: true },
  { when: 'while composing', props: {}, key: { isComposing: true }, sends: [], isLeftToField: true },
  {
    when: 'that the suggestions take',
    props: { suggest: { onKey: () => true, onCaret() {}, open: null } },
    key: {},
    sends: [],
    isLeftToField: false,
  },
])('Enter $when', ({ props, key, sends, isLeftToField }) => {
  const { onSend, field } = renderBox(props)
  expect(fireEvent.keyDown(field, { key: 'Enter', ...key })).toBe(isLeftToField)
  // Flattened, one call with empty text gives `['']` and no call gives `[]`, so files sent alone
  // differ from nothing sent.
  expect(onSend.mock.calls.flat()).toEqual(sends)
})

test('takes pasted and dropped files, and leaves text to the field', () => {
  const files = filesProp()
  const { field } = renderBox({ files })
  expect(fireEvent.paste(field, { clipboardData: { files: [] } })).toBe(true)
  expect(fireEvent.drop(field, { dataTransfer: { types: ['text/plain'], files: [] } })).toBe(true)
  expect(fireEvent.paste(field, { clipboardData: { files: [PICTURE], getData: () => '' } })).toBe(false)
  expect(fireEvent.drop(field, { dataTransfer: { types: ['Files'], files: [PICTURE] } })).toBe(false)
  expect(files.onFiles.mock.calls).toEqual([[[PICTURE]], [[PICTURE]]])
})

// True means that the paste isn't prevented, so the browser inserts the text and the picture that
// came along is dropped.
test.each([
  ['cells', true, '<table><td>1'],
  ['words from a word processor', true, '<style>p { margin: 0 }</style><p>54 dB</p>'],
  ['a picture from a web page', false, '<style>p { margin: 0 }</style><p><img src="wall.png" alt="Wall">&nbsp;</p>'],
  ['a file', false, ''],
])('of %s that come with a picture, the text is pasted: %s', (_, isText, html) => {
  const { field } = renderBox({ files: filesProp() })
  // Plain text is there in each case, even for the lone file, so the HTML is what tells the cases
  // apart.
  const getData = (type: string) => (type === 'text/html' ? html : 'wall.png')
  expect(fireEvent.paste(field, { clipboardData: { files: [PICTURE], getData } })).toBe(isText)
})

test('a press between the buttons puts the cursor into the text', async () => {
  const { field } = renderBox({ tools: { start: <button type="button">Model</button> } })
  const button = screen.getByRole('button', { name: 'Model' })
  await userEvent.click(button)
  expect(document.activeElement).toBe(button)
  // The parent is the button row itself. Only a press whose target is the row moves the focus; one
  // on a button inside it doesn't.
  await userEvent.click(button.parentElement ?? button)
  expect(document.activeElement).toBe(field)
})

test.each([false, true])('the stop button stops once (stopping: %s)', (stopping) => {
  const onStop = vi.fn()
  renderBox({ stop: { label: 'Stop', title: 'Stop', stopping, onStop } })
  fireEvent.click(screen.getByRole('button', { name: 'Stop' }))
  expect(onStop).toHaveBeenCalledTimes(stopping ? 0 : 1)
})

test('the cursor is in the text while "Stop" is held down, since the answer may end before its click', async () => {
  const { field } = renderBox({ stop: { label: 'Stop', title: 'Stop', stopping: false, onStop() {} } })
  // The `>` keeps the mouse button down, so no click follows and the focus must come from the
  // mousedown handler.
  await userEvent.pointer({ keys: '[MouseLeft>]', target: screen.getByRole('button', { name: 'Stop' }) })
  expect(document.activeElement).toBe(field)
})

test("a double click on send doesn't stop the answer that it started", () => {
  const onStop = vi.fn()
  renderBox({ stop: { label: 'Stop', title: 'Stop', stopping: false, onStop } })
  // `detail` is the click count. The plain click in the test above has 0 and does stop.
  fireEvent.click(screen.getByRole('button', { name: 'Stop' }), { detail: 2 })
  expect(onStop).not.toHaveBeenCalled()
})
