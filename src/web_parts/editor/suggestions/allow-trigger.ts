import type { Range } from '@tiptap/core'
import type { EditorState } from '@tiptap/pm/state'

/**
 * A menu opens at a line's start or after white space, and never in code. The library alone would also take the end of
 * bold text or of a chip for the start of a line.
 */
export function allowTrigger({ state, range }: { state: EditorState; range: Range }): boolean {
  const { parent, nodeBefore, nodeAfter } = state.doc.resolve(range.from)
  if (parent.type.spec.code || nodeAfter?.marks.some(({ type }) => type.spec.code)) return false
  return !nodeBefore || nodeBefore.type.name === 'hardBreak' || /\s$/.test(nodeBefore.text ?? '')
}
