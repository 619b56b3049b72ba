/*
 * Keeps the highlights of agent-written text as the state of an editor plugin. `showAgentMarks`
 * sends a new set in a transaction's metadata, the plugin turns it into decorations, and each
 * later transaction moves them along with the text. `markIdAtCaret` reads the same state to find
 * the mark at the caret.
 */
import { type Editor, Extension } from '@tiptap/core'
import { type EditorState, Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import type { EditorMark } from './mark-ranges'
import './agent-marks.css'

/**
 * The one handle for both ways in: it labels the metadata and finds the plugin's state.
 */
const AGENT_MARKS_KEY = new PluginKey<DecorationSet>('agentMarks')

/** Highlights what agents wrote. They are decorations: they follow the text, and never reach the markdown. */
export const AgentMarksExtension = Extension.create({
  name: 'agentMarks',
  addProseMirrorPlugins: () => [
    new Plugin<DecorationSet>({
      key: AGENT_MARKS_KEY,
      state: {
        init: () => DecorationSet.empty,
        apply(transaction, highlights) {
          // An empty list is truthy, so showing no marks clears the highlights. Undefined means
          // that the transaction has nothing to do with them.
          const marks: readonly EditorMark[] | undefined = transaction.getMeta(AGENT_MARKS_KEY)
          if (marks) return DecorationSet.create(transaction.doc, buildDecorations(marks))
          // Moves each highlight past the edits before it. One whose text is deleted disappears.
          return highlights.map(transaction.mapping, transaction.doc)
        },
      },
      props: { decorations: (state) => AGENT_MARKS_KEY.getState(state) },
    }),
  ],
})

/** Replaces all highlights. */
export function showAgentMarks({ view }: Editor, marks: readonly EditorMark[]): void {
  // This changes no text, so listeners that look at `docChanged` don't take it for typing.
  view.dispatch(view.state.tr.setMeta(AGENT_MARKS_KEY, marks))
}

export function markIdAtCaret(state: EditorState): string | null {
  const { empty, head } = state.selection
  // `find` also returns highlights that just touch the caret, so both edges of a mark count. If
  // several meet there the first wins, and a selected range gives null.
  return (empty && AGENT_MARKS_KEY.getState(state)?.find(head, head)[0]?.spec.markId) || null
}

function buildDecorations(marks: readonly EditorMark[]): Decoration[] {
  // Drops ranges that can't be drawn: a start below 0, or an empty one such as 5 to 5.
  return marks
    .filter(({ from, to }) => from >= 0 && to > from)
    .map(({ id, from, to, agentId, confidence }) => {
      // `data-mark-id` lets the pointer find the mark from an element. The same id goes into the
      // spec below, where the caret finds it without the DOM.
      const attributes = {
        class: 'agent-maintained',
        'data-mark-id': id,
        'data-agent-id': agentId,
        'data-confidence': String(confidence),
      }
      return Decoration.inline(from, to, attributes, { markId: id })
    })
}
