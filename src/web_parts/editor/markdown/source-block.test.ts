/*
 * Compares the saved Markdown after key presses beside a table, where any join with its neighbours
 * would show.
 */
import { expect, test } from 'vitest'
import { pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import { markdownOf } from './lossless-markdown'

const TABLE = '| a |\n|---|\n| b |'

test('Backspace and Delete join a table with no text beside it', async () => {
  const text = `- Above\n\n${TABLE}\n\nBelow`
  const editor = testEditor(text)
  const start = editor.$node('sourceBlock')?.pos ?? 0
  const end = start + TABLE.length
  // `start` is the first place inside the table. Four steps back is the end of "Above", and `end +
  // 2` is the start of "Below".
  for (const [key, caret] of [
    ['Delete', start - 4],
    ['Backspace', start],
    ['Delete', end],
    ['Backspace', end + 2],
  ] as const) {
    editor.commands.setTextSelection(caret)
    await pressIn(editor, key)
  }
  expect(markdownOf(editor)).toBe(text)
})

test('Backspace below a table takes back empty code and a heading that was just typed, and goes no further', async () => {
  const editor = testEditor(TABLE)
  editor.commands.setCodeBlock()
  // The first press takes out the empty code; the second meets the table and must do nothing.
  for (let presses = 0; presses < 2; presses++) await pressIn(editor, 'Backspace')
  await typeInto(editor, '# ')
  await pressIn(editor, 'Backspace')
  await typeInto(editor, '1')
  expect(markdownOf(editor)).toBe(`${TABLE}\n\n\\# 1`)
})
