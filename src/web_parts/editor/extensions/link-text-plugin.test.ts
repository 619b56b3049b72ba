/*
 * Types, pastes, deletes and composes at one link in a test editor, to check that its address
 * follows the visible text where it should and stays put elsewhere. The first table reads the href
 * at the caret after a change. The second compares the whole saved markdown, then undoes until
 * nothing is left, so the loaded markdown must come back.
 */
import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { pasteInto, testEditor, typeInto } from '../../../../tests/test-editor'
import { markdownOf } from '../markdown/lossless-markdown'

/**
 * Sixteen characters long, so as the first text of a document it runs from position 1 to 17. The
 * fixed positions below count on that.
 */
const ADDRESS = 'https://a.test/1'

const write = (text: string) => (editor: Editor) => typeInto(editor, text)
/**
 * Bold on three letters splits the link into several text nodes, and it must still be read as one
 * address.
 */
async function writeBehindBold(editor: Editor) {
  editor.chain().setTextSelection({ from: 3, to: 6 }).toggleBold().setTextSelection(17).run()
  await typeInto(editor, '2')
}
async function rewrite(editor: Editor) {
  for (let end = 17; end > 9; end--) editor.commands.deleteRange({ from: end - 1, to: end })
  await typeInto(editor, 'b.test')
}
/**
 * The composition meta marks unfinished letters: "ni" joins the text, but the href has to stay.
 */
const compose = ({ state, view }: Editor) => view.dispatch(state.tr.insertText('ni').setMeta('composition', 1))

test.each([
  ['an address that goes on', `<${ADDRESS}>`, write('2/3'), `${ADDRESS}2/3`],
  ['an address whose middle is bold', `<${ADDRESS}>`, writeBehindBold, `${ADDRESS}2`],
  ['an address that is written anew', `<${ADDRESS}>`, rewrite, 'https://b.test'],
  ['what follows an address', `<${ADDRESS}>`, write("'s)."), ADDRESS],
  ['letters of an input method', `<${ADDRESS}>`, compose, ADDRESS],
  ['words', `[guide](${ADDRESS})`, write('s'), ADDRESS],
])('a link leads where it should after %s', async (_what, markdown, change, href) => {
  const editor = testEditor(markdown)
  await change(editor)
  expect(editor.getAttributes('link').href).toBe(href)
})

const paste = (plain: string) => (editor: Editor) => pasteInto(editor, { plain })
const OWN = `<${ADDRESS}>`
const SHORT = `[https://a.test](${ADDRESS})`

test.each([
  [OWN, '1', write('23'), '<https://a.test/23>'],
  [OWN, 'https://a.test', write('https://b.test'), '<https://b.test/1>'],
  [OWN, 'https://', (editor: Editor) => editor.commands.deleteSelection(), `[a.test/1](${ADDRESS})`],
  [OWN, ADDRESS, write('the new offer'), 'the new offer'],
  [OWN, '1', paste('23\n'), '<https://a.test/23>'],
  [OWN, ADDRESS, paste('https://b.test/2'), '<https://b.test/2>'],
  [OWN, '', paste('https://b.test/2'), `${OWN}<https://b.test/2>`],
  [OWN, '', paste('[guide](https://b.test/2)'), `${OWN}[guide](https://b.test/2)`],
  [`[guide](${ADDRESS})`, 'guide', write('the plan'), `[the](${ADDRESS}) plan`],
  [`[guide](${ADDRESS})`, 'guide', write('https://b.test/2'), '<https://b.test/2>'],
  [`[guide](${ADDRESS})`, 'guide', paste('https://b.test/2'), '[guide](https://b.test/2)'],
  [SHORT, 'a.test', write('b.test'), `[https://b.test](${ADDRESS})`],
])('in %s, "%s" is replaced, and undone', async (markdown, part, change, changed) => {
  const editor = testEditor(`${markdown} now`)
  // An empty part stands for a mere caret behind the link: " now" begins at index 16 after the
  // bare address, which gives position 17.
  const end = editor.getText().indexOf(part || ' now') + 1 + part.length
  editor.commands.setTextSelection({ from: end - part.length, to: end })
  await change(editor)
  expect(markdownOf(editor)).toBe(`${changed} now`)
  while (editor.can().undo()) editor.commands.undo()
  expect(markdownOf(editor)).toBe(`${markdown} now`)
})

test('what is written in place of a deleted link is no link', async () => {
  const editor = testEditor(`[a](${ADDRESS})`)
  const { state, view } = editor
  // The link is among the marks kept here, so unless the plugin drops it from the stored marks,
  // the "b" becomes a link again.
  view.dispatch(state.tr.delete(1, 2).ensureMarks(state.selection.$from.marks())) // As the browser's Backspace does.
  await typeInto(editor, 'b')
  expect(markdownOf(editor)).toBe('b')
})
