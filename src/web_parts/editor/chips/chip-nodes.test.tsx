/*
 * Runs mentions, page links, dates and reminders through a real editor and compares the markdown
 * that comes out. The shared cases take each chip through an edit, the clipboard and a change of
 * marks. The rest cover malformed chips, Backspace right after a pick, and the highlight that the
 * address hash asks for.
 */
import { act, render } from '@testing-library/react'
import type { Editor, JSONContent } from '@tiptap/core'
import { EditorContent } from '@tiptap/react'
import { describe, expect, onTestFinished, test } from 'vitest'
import { pasteInto, pressIn, testEditor } from '../../../../tests/test-editor'
import { markdownOf } from '../markdown/lossless-markdown'
import { insertAtTypedMention } from './just-picked'

/**
 * Needs its letters: `ID.toUpperCase()` below must differ from it to make a malformed reminder.
 */
const ID = '0a1b2c3d-0000-4000-8000-00000000000f'
const MENTION = `[@Ann \\[Lee\\]](mention:${ID})`
const PAGE = `[Linked page](page:cortex/${ID})`
const DAY = '[@October 9, 2026](date:2026-10-09)'
/**
 * The label is not the text that the editor shows for this moment, and must still be saved
 * unchanged.
 */
const MOMENT = '[@2026](date:2026-10-09T07:00:00Z)'
const REMINDER = `[@Oct 10, 2026, 9:00 AM](remind:${ID}?at=2026-10-10T07:00:00Z)`
const ANN = { type: 'mention', attrs: { id: ID, label: 'Ann' } }

function typeAtStart(editor: Editor, text: string) {
  // Position 1 is the start of the first paragraph's text; 0 lies before the paragraph.
  editor.view.dispatch(editor.state.tr.insertText(text, 1))
}

describe.each([MENTION, PAGE, DAY, MOMENT, REMINDER])('%s', (chip) => {
  test('is one node, and survives an edit that puts "!" before it', () => {
    const editor = testEditor(chip)
    // A chip is an atom of size 1, so any text left beside it would make this larger.
    expect(editor.state.doc.firstChild?.content.size).toBe(1)
    typeAtStart(editor, 'Look!')
    // An unescaped "!" before "[" would turn the link into an image.
    expect(markdownOf(editor)).toBe(`Look\\!${chip}`)
  })

  test('survives the clipboard', async () => {
    const editor = testEditor()
    await pasteInto(editor, { html: testEditor(chip).getHTML() })
    expect(markdownOf(editor)).toBe(chip)
  })

  test('refuses code and links, which the text around it takes', () => {
    const editor = testEditor(`a ${chip}`)
    editor.chain().selectAll().setCode().setLink({ href: 'https://example.com' }).run()
    // The text "a " takes both marks, the chip after it none.
    expect(editor.state.doc.firstChild?.children.map(({ marks }) => marks.length)).toEqual([2, 0])
  })
})

// "abc" is no UUID, and February 30 no day; the valid `at` beside that day doesn't rescue it.
// Words are escaped, so that asterisks in a label don't become emphasis when the text is read
// again.
test.each<[JSONContent, string]>([
  [{ type: 'mention', attrs: { id: 'abc', label: '*Ann*' } }, '@\\*Ann\\*'],
  [{ type: 'pageLink', attrs: { kind: 'doc', id: ID } }, 'Linked page'],
  [{ type: 'dateChip', attrs: { value: { day: '2026-02-30', at: '2026-10-09T07:00:00Z' }, label: 'Soon' } }, 'Soon'],
  [{ type: 'reminderChip', attrs: { chipId: ID.toUpperCase(), at: '2026-10-09T07:00:00Z', label: 'Soon' } }, 'Soon'],
])('a malformed %j is saved as its words', (node, words) => {
  const editor = testEditor()
  // `nodeFromJSON` takes the attributes as they are, so malformed values get in without passing a
  // parse rule.
  editor.view.dispatch(editor.state.tr.insert(1, editor.schema.nodeFromJSON(node)))
  expect(markdownOf(editor)).toBe(words)
})

test('a malformed page link never shows its own words', () => {
  expect(testEditor('[Salaries](page:cortex/nope)').getText()).toBe('Linked page')
})

describe('Backspace after a pick', () => {
  function picked(text: string) {
    const editor = testEditor(text)
    insertAtTypedMention(editor, { from: 4, to: 7 }, ANN)
    return editor
  }

  // In the first text the pick adds the space, and Backspace takes it away with the chip. In the
  // second the space was there before and stays, which leaves two in a row.
  test.each([
    ['Hi @an', 'Hi @Ann ', 'Hi '],
    ['Hi @an there', 'Hi @Ann there', 'Hi  there'],
  ])('removes the chip, and only a space that the pick added: %s', async (text, afterPick, afterKey) => {
    const editor = picked(text)
    expect(editor.getText()).toBe(afterPick)
    await pressIn(editor, 'Backspace')
    expect(editor.getText()).toBe(afterKey)
  })

  // The chip fills 4 to 5 and its space 5 to 6, so the caret returns to exactly where the pick
  // left it. The pick must be forgotten all the same.
  test.each<[string, (editor: Editor) => void]>([
    ['the caret has moved', (editor) => editor.commands.setTextSelection(1) && editor.commands.setTextSelection(6)],
    ['the focus has left', (editor) => editor.view.dom.dispatchEvent(new FocusEvent('blur'))],
  ])('is an ordinary one once %s', async (_, leave) => {
    const editor = picked('Hi @an')
    leave(editor)
    expect(await pressIn(editor, 'Backspace')).toBe(false)
  })
})

test.each(['mention', 'reminder'])('the hash of a %s highlights it once its text has come', async (kind) => {
  location.hash = `#${kind}-${ID}`
  // The hash would otherwise carry over into later tests.
  onTestFinished(() => history.replaceState(null, '', '/'))
  const editor = testEditor()
  render(<EditorContent editor={editor} />)
  // Lets a frame pass with the editor still empty, so that the chips come after the hash was first
  // looked up.
  await new Promise(requestAnimationFrame)
  await act(async () => editor.commands.setContent(`${MENTION} ${REMINDER}`))

  const highlighted = () => [...editor.view.dom.querySelectorAll('.ring-2')].map(({ outerHTML }) => outerHTML)
  // Both chips carry the same id, so this also catches a highlight on the wrong kind.
  await expect.poll(highlighted).toEqual([expect.stringContaining(`data-${kind}-`)])
})
