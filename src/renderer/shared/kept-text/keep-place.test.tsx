/*
 * Checks where the caret or selection lands when one editor replaces another under the same root.
 * Each test selects words in an old editor, swaps in one with somebody else's text, and reads the
 * new state as a position or as the line up to the caret. Both texts derive from the same shared
 * one, so that keepPlace has common words to go by.
 */
import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { testEditor } from '../../../../tests/test-editor'
import { keepPlace } from './keep-place'

const SHARED =
  '# Hall\n\nThe seats are ordered.\n\n- Ada\n- Ben\n\n| Room | Seats |\n| --- | --- |\n| Hall | 400 |\n| Foyer | 20 |'

/** The new editor's state after somebody else's text has taken the place of the old one. */
function stateAfterChange(old: Editor, hers: string) {
  const root = document.body.appendChild(document.createElement('div'))
  root.append(old.view.dom)
  // Must run while the old editor is still in the root, since it reads words and selection there;
  // the returned function looks the editor up again, so it comes after the swap.
  const returnToPlace = keepPlace(root)
  const editor = testEditor(hers)
  editor.commands.setTextSelection(1) // As in every new editor.
  root.replaceChildren(editor.view.dom)
  returnToPlace()
  root.remove()
  return editor.state
}

function editorWithSelected(text: string, words: string) {
  const editor = testEditor(text)
  editor.state.doc.descendants((node, position) => {
    // A node without the words gives -1, so from falls below position and is skipped. The words
    // must lie within one text node, and the last match wins.
    const from = position + (node.text?.indexOf(words) ?? -1)
    if (from >= position) editor.commands.setTextSelection({ from, to: from + words.length })
  })
  return editor
}

function lineBeforeCaret(mine: string, words: string, hers: string) {
  const old = editorWithSelected(mine, words)
  old.commands.setTextSelection(old.state.selection.to)
  const { doc, selection } = stateAfterChange(old, hers)
  return doc.textBetween(0, selection.from, '\n').split('\n').at(-1)
}

// Words match in pairs: in the second case "Ada Ben" differs from the list item's "\n Ben", so the
// caret stays with Ada.
test.each([
  { place: 'a short line', line: '- Ben', words: ' and Priya', caret: 'Ben' },
  { place: 'a line before one that begins alike', line: '- Ada', words: ' Ben knows', caret: 'Ada' },
  { place: 'a line, of names that another one has, too', line: '- Ben', words: ' asks for seats', caret: 'Ben' },
  { place: 'a cell', line: '| Hall', words: ' and more', caret: '| Hall' },
  { place: 'the row of a table', line: '| Hall | 400 |', words: ' and more', caret: '| Hall | 400 |' },
  {
    place: 'a line that is gone, the one above it',
    line: 'The seats are ordered.',
    words: '\n\nMine',
    caret: 'The seats are ordered.',
  },
])('whoever wrote in $place goes on at its end', ({ line, words, caret }) => {
  const mine = SHARED.replace(line, `${line}${words}`)
  expect(lineBeforeCaret(mine, words.trim(), `Hers.\n\n${SHARED.replace('- Ben', '- Ben\n- Hers')}`)).toBe(caret)
})

test('whoever wrote a new first line goes on in the first line', () => {
  // No word before the caret survives, so it goes to the end of the first word's line.
  expect(lineBeforeCaret(`A whole new beginning.\n\n${SHARED}`, 'new', `${SHARED}\n\nHers.`)).toBe('Hall')
})

test('what is selected stays selected', () => {
  // The added row holds a second 400 above the selected one.
  const hers = SHARED.replace('| Hall', '| Cellar | 400 |\n| Hall')
  const { doc, selection } = stateAfterChange(editorWithSelected(SHARED, '400'), hers)
  expect(doc.textBetween(selection.from - 7, selection.to)).toBe('Hall | 400')
})

test('a selected word that somebody else has changed takes nothing else along', () => {
  const old = editorWithSelected(SHARED, 'seats')
  const { from, to } = old.state.selection
  old.commands.setTextSelection({ from: to, to: from }) // As by keyboard, from its end.
  const { doc, selection } = stateAfterChange(old, SHARED.replace('seats', 'chairs'))
  // The ends land after "The " and at the line's end, 19 characters apart instead of 5, so the
  // selection collapses to the earlier.
  expect(selection.empty).toBe(true)
  expect(doc.textBetween(0, selection.from, '\n').split('\n').at(-1)).toBe('The ')
})

test('who has selected the whole text writes over nothing in the next one', () => {
  const old = testEditor(SHARED)
  old.commands.selectAll()
  expect(stateAfterChange(old, `${SHARED}\n\nHers.`).selection.empty).toBe(true)
})
