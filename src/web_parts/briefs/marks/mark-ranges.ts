// The server's marks count characters of the markdown, and the editor counts positions in its document. A mark is
// placed by looking for its words in the editor's text.
import type { Node } from '@tiptap/pm/model'
import type { BriefRecord } from '../../../bridge/tasks/brief'

/** Stands for a chip or a picture, and matches no markdown. */
const OBJECT_REPLACEMENT = '\uFFFC'

export type StoredMark = BriefRecord['marks'][number]
export type EditorRange = { readonly from: number; readonly to: number }
export type EditorMark = EditorRange & Pick<StoredMark, 'id' | 'agentId' | 'confidence' | 'sourceRefs'>

/** A mark whose words aren't in the editor's text, such as one that takes in formatting, is left out. */
export function marksToEditorRanges(markdown: string, marks: readonly StoredMark[], editorText: string): EditorMark[] {
  return marks.flatMap(({ id, agentId, confidence, sourceRefs, startOffset, endOffset }) => {
    const range = findRangeInText(markdown, startOffset, endOffset, editorText)
    return range ? [{ id, ...range, agentId, confidence, sourceRefs }] : []
  })
}

function findRangeInText(markdown: string, start: number, end: number, editorText: string): EditorRange | null {
  if (start < 0 || end > markdown.length || start >= end) return null
  const marked = markdown.slice(start, end)
  const index = marked.trim() === '' ? -1 : editorText.indexOf(marked)
  return index === -1 ? null : { from: index + 1, to: index + 1 + marked.length }
}

/**
 * The document's text with one character for every position: the one at an index stands at that index plus one. Each
 * border of a block is a line feed, so two paragraphs are a blank line apart, as they are in markdown.
 */
export function positionTextOf(doc: Node): string {
  let text = ''
  doc.descendants((node, position) => {
    if (!node.isLeaf) return
    const leaf = node.text ?? (node.type.name === 'hardBreak' ? '\n' : OBJECT_REPLACEMENT)
    text = text.padEnd(position, '\n') + leaf
  })
  return text.slice(1)
}
