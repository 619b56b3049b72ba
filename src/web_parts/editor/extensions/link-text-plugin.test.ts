import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { testEditor, typeInto } from '../../../../tests/test-editor'
import { markdownOf } from '../markdown/lossless-markdown'

const ADDRESS = 'https://a.test/1'

const write = (text: string) => (editor: Editor) => typeInto(editor, text)
async function writeBehindBold(editor: Editor) {
  editor.chain().setTextSelection({ from: 3, to: 6 }).toggleBold().setTextSelection(17).run()
  await typeInto(editor, '2')
}
async function rewrite(editor: Editor) {
  for (let end = 17; end > 9; end--) editor.commands.deleteRange({ from: end - 1, to: end })
  await typeInto(editor, 'b.test')
}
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

test('what is written in place of a deleted link is no link', async () => {
  const editor = testEditor(`[a](${ADDRESS})`)
  const { state, view } = editor
  view.dispatch(state.tr.delete(1, 2).ensureMarks(state.selection.$from.marks())) // As the browser's Backspace does.
  await typeInto(editor, 'b')
  expect(markdownOf(editor)).toBe('b')
})
