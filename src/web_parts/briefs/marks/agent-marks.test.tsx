/*
 * Runs the marks in a real editor to check three things: where they land, how they move with
 * edits, and when their card opens. `showMarks` builds each mark from the words it should cover,
 * so a test can compare the highlighted text with those same words.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { testEditor } from '../../../../tests/test-editor'
import { mentionMarkdown } from '../../../bridge/markdown/mention-links'
import { documentEditorExtensions } from '../../editor/extensions/document-editor-extensions'
import { markdownOf } from '../../editor/markdown/lossless-markdown'
import { AgentMarks } from './agent-marks'
import { AgentMarksExtension } from './agent-marks-extension'

/**
 * A mention is a long link in markdown but a small chip in the editor, so offsets after it no
 * longer match editor positions.
 */
const ADA = mentionMarkdown('0b0e7a52-64a1-4b8e-9d0a-3f1c2a7d9e11', 'Ada')
const TEXT = `# Rooms\n\nAsk ${ADA} about **the hall**.\n\n---\n\n- one\n  - nested item\n\n> quoted\nline\n\nLast words`

/**
 * Each mark covers the first place where its words occur in `TEXT`, so words passed in must not
 * occur earlier by chance. The words are also its id.
 */
function showMarks(...marked: string[]) {
  const editor = testEditor(TEXT, [...documentEditorExtensions({ placeholder: '' }), AgentMarksExtension])
  const marks = marked.map((words) => ({
    id: words,
    startOffset: TEXT.indexOf(words),
    endOffset: TEXT.indexOf(words) + words.length,
    agentId: 'agent',
    agentName: 'Scout',
    confidence: 0.555,
    sourceRefs: [{ type: 'call', id: 'c1' }],
  }))
  render(<AgentMarks editor={editor} markdown={TEXT} marks={marks} />)
  // A function, so that each call reads the page as it is after the latest edit.
  const highlights = () => [...editor.view.dom.querySelectorAll('.agent-maintained')].map((one) => one.textContent)
  return { editor, highlights }
}

test('marks land on their words behind chips and in nested blocks, and unplaceable ones are left out', () => {
  const { editor, highlights } = showMarks('Rooms', 'about', '**the hall**', '\n\n', 'nested item', 'line', 'Last')
  // '**the hall**' includes its asterisks and '\n\n' is the gap between blocks. Neither exists as
  // text in the editor, so both are missing here.
  expect(highlights()).toEqual(['Rooms', 'about', 'nested item', 'line', 'Last'])
  expect(markdownOf(editor)).toBe(TEXT)
})

test('marks follow their text, go with it, and come back in a text that is put back', () => {
  const { editor, highlights } = showMarks('Rooms', 'Last')
  // Position 1 is the start of the heading's text. Four characters go in there, so "Rooms" moves
  // from 1–6 to 5–10, and the new words stay outside the highlight.
  act(() => editor.view.dispatch(editor.state.tr.insertText('Our ', 1)))
  expect(highlights()).toEqual(['Rooms', 'Last'])
  // Exactly the moved word, so its highlight has no text left and goes.
  act(() => editor.view.dispatch(editor.state.tr.delete(5, 10)))
  expect(highlights()).toEqual(['Last'])
  // The old text returns 11 characters further on, behind a new first paragraph. The marks must be
  // placed again by their text, since their stored offsets no longer fit.
  act(() => void editor.commands.setContent(`New start\n\n${TEXT}`, { emitUpdate: true }))
  expect(highlights()).toEqual(['Rooms', 'Last'])
})

test('the card opens by caret and by pointer, and typing closes it', () => {
  const { editor } = showMarks('Rooms')
  const card = () => screen.queryByRole('tooltip', { name: 'Agent edit by Scout, 56% confidence' })
  // Between the two o's of "Rooms", so inside the mark.
  act(() => void editor.commands.setTextSelection(3))
  expect(card()?.textContent).toContain('Call c1')
  // The letter goes in at the caret, and the highlighted word becomes "Roooms". The edit closes
  // the card although the caret is still in the mark.
  act(() => editor.view.dispatch(editor.state.tr.insertText('o')))
  expect(card()).toBeNull()
  // The word was edited, but its highlight still carries the mark's id, so the pointer opens the
  // card again.
  fireEvent.mouseMove(screen.getByText('Roooms'))
  expect(card()).not.toBeNull()
})
