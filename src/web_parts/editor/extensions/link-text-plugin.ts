import { getMarkRange } from '@tiptap/core'
import type { MarkType } from '@tiptap/pm/model'
import { type EditorState, Plugin } from '@tiptap/pm/state'

/** What people write right behind an address is no part of it: a full stop, a bracket, a quotation mark, "を". */
const ADDRESS = /^(?=\S*$)https?:\/\/[\w~:/?#@!$&*+,;=%.-]*(?<![.,:;!?])/

/** A link that shows its own address leads to what it shows, also once that is changed. No link outlives its words. */
export function linkTextPlugin(link: MarkType): Plugin {
  return new Plugin({
    appendTransaction(transactions, before, after) {
      if (!transactions.some(({ docChanged }) => docChanged)) return null
      const now = linkAtCaret(after, link)
      if (!now) return link.isInSet(after.storedMarks ?? []) ? after.tr.removeStoredMark(link) : null

      // What is written over selected text stays as Tiptap has it. An input method still changes its letters.
      if (!before.selection.empty || transactions.some((one) => one.getMeta('composition'))) return null
      const shown = linkAtCaret(before, link)?.address
      const { from, to, mark, address } = now
      if (!address || address === shown || mark.attrs.href !== shown) return null
      return after.tr.addMark(from, to, link.create({ ...mark.attrs, href: address }))
    },
  })
}

function linkAtCaret({ doc, selection }: EditorState, link: MarkType) {
  const range = getMarkRange(selection.$from, link)
  const mark = range && link.isInSet(doc.nodeAt(range.from)?.marks ?? [])
  return mark && { ...range, mark, address: ADDRESS.exec(doc.textBetween(range.from, range.to))?.[0] }
}
