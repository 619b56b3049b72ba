import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { testEditor } from '../../../../tests/test-editor'
import { Markdown } from '../../../web_parts/reader/markdown'
import { keepPlace } from './keep-place'

const ADA = '[@Ada](mention:0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5)'
const TEXT = `| Room | Seats |
| --- | --- |
| [Hall](https://halls.test/Hall) | 400 |
| **Hall** | 20 |
| ${ADA} | 7 |
|  | 7 |

Hall:

- [ ] Hall

${ADA} is in the Hall[^1]

Ask ${ADA}

${ADA}

    if (Hall)
      open()

[^1]: Or near it.`

/** The editor's state after a press on a text node of the same text being read. */
function editorAfterPress(words: string, nth: number, offset: number, chosen = 0) {
  const root = document.body.appendChild(document.createElement('div'))
  root.innerHTML = render(<Markdown variant="document">{TEXT}</Markdown>).container.innerHTML
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  for (let left = nth; left > 0 && walker.nextNode(); ) if (walker.currentNode.textContent?.includes(words)) left--
  getSelection()?.setBaseAndExtent(walker.currentNode, offset, walker.currentNode, offset + chosen)
  const returnToPlace = keepPlace(root)
  const editor = testEditor(TEXT)
  root.replaceChildren(editor.view.dom)
  returnToPlace()
  root.remove()
  return editor.state
}

test.each([
  { place: 'a link in a table', words: 'Hall', nth: 1, offset: 4, caret: '| [Hall](https://halls.test/Hall)' },
  { place: 'the same word below it, in bold', words: 'Hall', nth: 2, offset: 2, caret: '| **Ha' },
  { place: 'the next cell', words: '20', nth: 1, offset: 0, caret: '| **Hall** | ' },
  { place: 'a name in a table', words: 'Ada', nth: 1, offset: 1, caret: `| ${ADA}` },
  { place: 'a cell behind an empty one', words: '7', nth: 2, offset: 1, caret: '|  | 7' },
  { place: 'the end of a short line', words: 'Hall:', nth: 1, offset: 5, caret: 'Hall:' },
  { place: 'the start of a task', words: 'Hall', nth: 4, offset: 0, caret: '[ ] ' },
  { place: 'a footnote’s number', words: '1', nth: 1, offset: 1, caret: '@ is in the Hall[^1]' },
  { place: 'a mention at the end of a line', words: 'Ada', nth: 3, offset: 3, caret: 'Ask @' },
  { place: 'a line with nothing else', words: 'Ada', nth: 4, offset: 3, caret: '@' },
  { place: 'a line of code', words: 'open()', nth: 1, offset: 14, caret: '  op' },
])('a press on $place', ({ words, nth, offset, caret }) => {
  const { doc, selection } = editorAfterPress(words, nth, offset)
  expect(doc.textBetween(0, selection.from, '\n', '@').split('\n').at(-1)).toBe(caret)
})

test.each([
  ['from its start', 0, 3],
  ['from its end', 3, -3],
])('an amount that was selected %s before its editor came can be written over', (_, offset, chosen) => {
  const { doc, selection } = editorAfterPress('400', 1, offset, chosen)
  expect(doc.textBetween(selection.from, selection.to)).toBe('400')
})

const SHARED =
  '# Hall\n\nThe seats are ordered.\n\n- Ada\n- Ben\n\n| Room | Seats |\n| --- | --- |\n| Hall | 400 |\n| Foyer | 20 |'

/** The last line before the caret, after the writer of the words has taken the text of somebody else. */
function caretAfterChange(mine: string, words: string, hers: string) {
  const root = document.body.appendChild(document.createElement('div'))
  const old = testEditor(mine)
  root.append(old.view.dom)
  old.state.doc.descendants((node, position) => {
    const at = node.text?.indexOf(words) ?? -1
    if (at >= 0) old.commands.setTextSelection(position + at + words.length)
  })
  const returnToPlace = keepPlace(root)
  const editor = testEditor(hers)
  root.replaceChildren(editor.view.dom)
  returnToPlace()
  root.remove()
  return editor.state.doc.textBetween(0, editor.state.selection.from, '\n').split('\n').at(-1)
}

test.each([
  { place: 'a short line', line: '- Ben', words: ' and Priya', caret: 'Ben' },
  { place: 'a line before one that begins alike', line: '- Ada', words: ' Ben knows', caret: 'Ada' },
  { place: 'the row of a table', line: '| Hall | 400 |', words: ' and more', caret: '| Hall | 400 |' },
  {
    place: 'a line that is gone, the one above it',
    line: 'The seats are ordered.',
    words: '\n\nMine',
    caret: 'The seats are ordered.',
  },
])('whoever wrote in $place goes on at its end', ({ line, words, caret }) => {
  const mine = SHARED.replace(line, `${line}${words}`)
  expect(caretAfterChange(mine, words.trim(), `Hers.\n\n${SHARED.replace('- Ben', '- Ben\n- Hers')}`)).toBe(caret)
})

test('whoever wrote a new first line goes on in the first line', () => {
  expect(caretAfterChange(`A whole new beginning.\n\n${SHARED}`, 'new', `${SHARED}\n\nHers.`)).toBe('Hall')
})
