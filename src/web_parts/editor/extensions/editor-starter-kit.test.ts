/*
 * Drives a real editor with keys, typing and pastes, then checks the markdown or whether a key was
 * taken. The first test guards dividers against being overwritten. The others settle when Tab
 * belongs to the text and when it moves on to the next control.
 */
import userEvent from '@testing-library/user-event'
import { type Editor, findChildren } from '@tiptap/core'
import { expect, onTestFinished, test } from 'vitest'
import { pasteInto, pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import { markdownOf } from '../markdown/lossless-markdown'
import { documentEditorExtensions } from './document-editor-extensions'

const PICTURE = new File(['x'], 'a.png', { type: 'image/png' })
const imageUpload = { upload: async () => ({ ok: true, src: '/a.png' }) as const, onUploadError: () => {} }

/**
 * Key code 229 announces an input method, which is the moment the new line has to be made, before
 * the composed text arrives.
 */
async function compose(editor: Editor) {
  await pressIn(editor, 'Process', { keyCode: 229 })
  await typeInto(editor, '注')
}

test.each([
  ['a composed word', compose, '注'],
  ['a pasted word', (editor: Editor) => pasteInto(editor, { plain: 'new' }), 'new'],
  ['a pasted picture', (editor: Editor) => pasteInto(editor, { files: [PICTURE] }), '![a](/a.png)'],
])('%s stands above a selected divider, or below it if a text is above', async (_what, write, written) => {
  const editor = testEditor('---\n\nText\n\n---', documentEditorExtensions({ placeholder: '', imageUpload }))
  // The dividers stand at 0 and 7, with the six positions of the paragraph between them. The later
  // one goes first, since a line added above the first would move it. It has a text before it, so
  // its line goes below.
  for (const divider of [7, 0]) {
    editor.commands.setNodeSelection(divider)
    await write(editor)
  }
  expect(markdownOf(editor)).toBe(`${written}\n\n---\n\nText\n\n---\n\n${written}`)
})

test('Tab leaves the text from a paragraph, but not from a list that can’t be indented, a table or code', async () => {
  const editor = testEditor('- one\n\n| a |\n|---|\n\n```\nb\n```\n\nLast')
  const takesTab: boolean[] = []
  for (const { pos } of findChildren(editor.state.doc, ({ isTextblock }) => isTextblock)) {
    // One letter into each block, as `pos + 1` is its start.
    editor.commands.setTextSelection(pos + 2)
    takesTab.push(await pressIn(editor, 'Tab'))
  }
  // Nothing has been typed, so the last paragraph lets Tab go.
  expect(takesTab).toEqual([true, true, true, false])
})

test('whoever has written stays in the text with Tab, also after a look at another window', async () => {
  const editor = testEditor()
  editor.view.focus()
  await typeInto(editor, 'Name:')
  // This blur names no element that gets the focus, which is how a switch to another window looks.
  // The Tab below then still writes the space in "Name: Ann".
  editor.view.dom.blur()
  editor.view.focus()
  await pressIn(editor, 'Tab')
  await typeInto(editor, 'Ann')
  await pressIn(editor, 'Enter')
  await typeInto(editor, '- one')
  await pressIn(editor, 'Enter')
  await pressIn(editor, 'Tab') // Lists take it first.
  await typeInto(editor, 'two')
  expect(markdownOf(editor)).toBe('Name: Ann\n\n- one\n  - two')
})

test.each([
  ['Escape', (editor: Editor) => pressIn(editor, 'Escape')],
  ['a visit to another control', () => userEvent.tab({ shift: true })],
])('after writing and %s, Tab leaves the text', async (_what, leave) => {
  // Added ahead of the editor, so that Shift+Tab has a control to go back to and the blur names
  // it.
  const before = document.body.appendChild(document.createElement('button'))
  onTestFinished(() => before.remove())
  const editor = testEditor()
  editor.view.focus()
  await typeInto(editor, 'Name:')
  await leave(editor)
  editor.view.focus()
  // False leaves the key to the browser, which moves the focus.
  expect(await pressIn(editor, 'Tab')).toBe(false)
})
