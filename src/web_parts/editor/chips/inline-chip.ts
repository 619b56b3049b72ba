import type { Attribute, Editor, Range } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { type EditorState, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { escapeBangBeforeMention } from '../../../bridge/markdown/link-text'

/** What mentions, page links, dates and reminders have in common as nodes. */
export const INLINE_CHIP_SPEC = { group: 'inline', inline: true, atom: true, selectable: true }

/** The element around a chip's node view. */
export const CHIP_VIEW_OPTIONS = { as: 'span', className: 'inline-chip-view' }

/** Ahead of the link mark, which would take the same anchors. */
export const CHIP_PARSE_PRIORITY = 100

/** An attribute that the node's own parse rules read and its own `renderHTML` writes. */
export const ownAttribute = (byDefault: unknown): Attribute => ({
  default: byDefault,
  rendered: false,
  parseHTML: () => null,
})

/** Writes a chip as its link. One without a link is malformed, and is saved as its plain words. */
export function chipMarkdownSpec(linkOf: (node: Node) => string | null, wordsOf: (node: Node) => string) {
  const serialize: MarkdownNodeSpec['serialize'] = (state, node) => {
    const link = linkOf(node)
    if (!link) return state.text(wordsOf(node))
    state.write() // Settles what is pending, so that the text so far is final.
    const written = state as typeof state & { out: string } // The text so far, which the library's types leave out.
    written.out = escapeBangBeforeMention(written.out)
    state.write(link)
  }
  return { serialize }
}

/** Puts a chip and one space in place of the range. A space that follows the range is taken over. */
export function replaceWithChip(state: EditorState, { from, to }: Range, chip: Node) {
  const reusedSpace = state.doc.resolve(to).nodeAfter?.text?.startsWith(' ') ?? false
  const marks = state.doc.resolve(to).marks()
  const tr = state.tr.replaceWith(from, reusedSpace ? to + 1 : to, [chip.mark(marks), state.schema.text(' ', marks)])
  return { tr, reusedSpace, end: from + chip.nodeSize + 1 }
}

export function dispatchWithCaretAt({ view }: Editor, tr: Transaction, pos: number): void {
  view.dispatch(tr.setSelection(TextSelection.create(tr.doc, pos)).scrollIntoView())
  view.focus()
}
