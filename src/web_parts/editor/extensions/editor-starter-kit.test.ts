import { type Editor, findChildren } from '@tiptap/core'
import { expect, test } from 'vitest'
import { pasteInto, pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import { markdownOf } from '../markdown/lossless-markdown'
import { documentEditorExtensions } from './document-editor-extensions'

const PICTURE = new File(['x'], 'a.png', { type: 'image/png' })
const imageUpload = { upload: async () => ({ ok: true, src: '/a.png' }) as const, onUploadError: () => {} }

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
    editor.commands.setTextSelection(pos + 2)
    takesTab.push(await pressIn(editor, 'Tab'))
  }
  expect(takesTab).toEqual([true, true, true, false])
})
