/*
 * Drives the slash menu by typing and pressing keys in an editor, then compares the saved markdown
 * and the ARIA state that ties the editor to the list. The tables cover both looks of the menu,
 * where a slash opens it, and what rows do to the text around them. Later tests cover closing,
 * focus and the emoji picker, and the last one checks typed bullet markers without the menu.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import { readRecentEmoji } from '../../kit/emoji/recent-emoji'
import { documentEditorExtensions } from '../extensions/document-editor-extensions'
import { markdownOf } from '../markdown/lossless-markdown'

/** By selector: the queries by label take seconds among the picker's hundreds of buttons. */
const labelled = (label: string) => document.querySelector(`[aria-label="${label}"]`)
/**
 * Throws unless exactly one option is selected, so each use also checks that there is a single
 * active row.
 */
const activeRow = () => screen.getByRole('option', { selected: true })

test.each([
  ['Enter', true],
  ['Tab', false],
])('%s picks a command (redesigned: %s)', async (key, taskMgmtRedesign) => {
  const editor = testEditor('', documentEditorExtensions({ placeholder: '', taskMgmtRedesign }))
  await typeInto(editor, '/')
  // From the first row, up wraps round to the last. That is the divider here, as neither emoji nor
  // widgets are switched on.
  await pressIn(editor, 'ArrowUp')
  expect(activeRow().ariaLabel).toBe('Divider')

  // "head" leaves the three headings and the selection starts again at the first, so one step down
  // reaches level 2 and gives `## Title`.
  await typeInto(editor, 'head')
  await pressIn(editor, 'ArrowDown')
  expect(editor.view.dom.getAttribute('aria-activedescendant')).toBe(activeRow().id)
  await pressIn(editor, key)
  await typeInto(editor, 'Title')

  expect(markdownOf(editor)).toBe('## Title')
  // After the pick the list must be gone, and the editor must no longer point to it.
  expect(screen.queryByRole('listbox')).toBeNull()
  expect(editor.view.dom.hasAttribute('aria-controls')).toBe(false)
})

// The slash must not follow a word directly, even across a change of marks, and must not be in
// code: the three backticks and the space have already begun a code block.
test.each([
  { text: '', typed: 'and/', opens: false },
  { text: '**bold**', typed: '/', opens: false },
  { text: '', typed: '``` /', opens: false },
  { text: '', typed: 'and /', opens: true },
])('"$typed" after "$text" opens the menu: $opens', async ({ text, typed, opens }) => {
  await typeInto(testEditor(text), typed)
  expect(screen.queryByRole('listbox') !== null).toBe(opens)
})

// A list's own row takes the line out of the list, the other list's row converts it, and "Text"
// also lifts it out.
test.each([
  ['Text', '- item', 'item'],
  ['Bullet list', '- item', 'item'],
  ['Numbered list', '1. item', 'item'],
  ['Numbered list', '- item', '1. item'],
])('"%s" turns "%s" into "%s"', async (name, line, changed) => {
  const editor = testEditor()
  await typeInto(editor, `${line} /`)
  fireEvent.mouseDown(screen.getByRole('option', { name }))
  // The space typed before the slash is not part of the command and stays behind, hence the trim.
  expect(markdownOf(editor).trim()).toBe(changed)
})

// An unfinished widget leaves nothing in the markdown, so only the paragraphs around it show where
// the new text went.
test.each([
  ['/divider', 'Above \n\n---\n\nSo\n\nBelow', 'Above \n\n---\n\nSoBelow'],
  ['/widget', 'Above \n\nSo\n\nBelow', 'Above \n\nSoBelow'],
])(
  'what is written after %s has a line of its own, or begins the text that follows',
  async (command, between, before) => {
    for (const [text, written] of [
      ['Above\n\nBelow', between],
      ['AboveBelow', before],
    ] as const) {
      const editor = testEditor(text, documentEditorExtensions({ placeholder: '', widgets: true }))
      // Position 1 is before the first letter, so the caret lands at 6, right after "Above". That
      // is the end of the line in the first text and the middle of it in the second.
      editor.commands.setTextSelection('Above'.length + 1)
      await typeInto(editor, ` ${command}`)
      await pressIn(editor, 'Enter')
      await typeInto(editor, 'So')
      expect(markdownOf(editor)).toBe(written)
    }
  },
)

test.each([true, false])('Escape closes the menu and nothing else (redesigned: %s)', async (taskMgmtRedesign) => {
  const editor = testEditor('', documentEditorExtensions({ placeholder: '', taskMgmtRedesign }))
  const keys: string[] = []
  // Listens outside the editor, where a key arrives only if nothing stopped it. An Escape that got
  // through would act on whatever surrounds the editor too.
  editor.view.dom.parentElement?.addEventListener('keydown', ({ key }) => keys.push(key))
  // Nothing matches "zz", so Escape has to work without any row to select.
  await typeInto(editor, '/zz')
  screen.getByText('No matching commands.')
  await pressIn(editor, 'Escape')
  expect(screen.queryByText('No matching commands.')).toBeNull()
  expect(keys).toEqual([])
})

test('the menu stays while another window has the focus, and closes when another element takes it', async () => {
  const editor = testEditor()
  editor.view.focus()
  await typeInto(editor, '/he')
  fireEvent.blur(editor.view.dom) // The editor is still the active element.
  await typeInto(editor, 'ad')
  screen.getByRole('option', { name: 'Heading 1' })
  // Unlike the event fired above, this really moves the focus away from the editor.
  await act(async () => editor.view.dom.blur())
  expect(screen.queryByRole('listbox')).toBeNull()
})

test('an emoji goes where its command was typed, unless that text has gone', async () => {
  const editor = testEditor('', documentEditorExtensions({ placeholder: '', emojiSlash: true }))
  await typeInto(editor, 'Hi /emo')
  await pressIn(editor, 'Enter')
  await waitFor(() => expect(labelled('grinning face')).not.toBeNull())
  // The wait above has already proved that the button exists; the fallback only satisfies the
  // type.
  fireEvent.click(labelled('grinning face') ?? document.body)
  await typeInto(editor, ' /emoji')
  await pressIn(editor, 'Enter')
  // The second command is gone from the text as soon as the picker opens, before an emoji is
  // chosen.
  expect(markdownOf(editor)).toBe('Hi 😀 ')
  expect(readRecentEmoji()).toEqual(['😀'])

  expect(labelled('Emoji')).not.toBeNull()
  // Clearing the document takes away the place the picker was opened for, so it has to close.
  await act(async () => editor.commands.clearContent())
  expect(labelled('Emoji')).toBeNull()
})

test('a bullet marker typed in a bullet is dropped', async () => {
  const editor = testEditor()
  await typeInto(editor, '* one')
  await pressIn(editor, 'Enter')
  // Enter has already begun the second bullet, so the typed marker must neither nest a list nor
  // stay as text. Both bullets are saved with a hyphen, though the first was typed with an
  // asterisk.
  await typeInto(editor, '- two')
  expect(markdownOf(editor)).toBe('- one\n- two')
})
