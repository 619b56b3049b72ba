import { getMarkRange } from '@tiptap/core'
import { isHistoryTransaction } from '@tiptap/pm/history'
import type { MarkType, Node as ProseMirrorNode } from '@tiptap/pm/model'
import { type EditorState, Plugin } from '@tiptap/pm/state'

/** What people write right behind an address is no part of it: a full stop, a bracket, a quotation mark, "を". */
const ADDRESS = /^(?=\S*$)https?:\/\/[\w~:/?#@!$&*+,;=%.-]*(?<![.,:;!?])/

/**
 * A link that shows its own address leads to what it shows, also once that is changed. A link with a name keeps its
 * address until a whole one is typed in place of the name. No link outlives its words.
 */
export function linkTextPlugin(link: MarkType): Plugin {
  return new Plugin({
    props: {
      // What makes another address of the one at the caret goes in as if it were typed.
      handlePaste({ state, dispatch }, _event, { content }) {
        const { doc, selection, tr } = state
        const { from, to, empty } = selection
        const old = linkAtCaret(state, link)
        const leafText = ({ type }: ProseMirrorNode) => (type.name === 'hardBreak' ? '\n' : '\ufffc')
        const text = content.textBetween(0, content.size, '\n', leafText).trimEnd()
        const hasLink = doc.copy(content).rangeHasMark(0, content.size, link)
        // A link with a name stays one, and at a mere caret another address stands beside the old one.
        if (!old?.showsOwn || !text || (ADDRESS.test(text) ? empty : hasLink)) return false
        const outcome = doc.textBetween(old.from, from) + text + doc.textBetween(Math.min(to, old.to), old.to)
        if (ADDRESS.exec(outcome)?.[0] !== outcome) return false
        dispatch(tr.insertText(text).scrollIntoView())
        return true
      },
    },
    appendTransaction(transactions, before, after) {
      if (!transactions.some(({ docChanged }) => docChanged)) return null
      const now = linkAtCaret(after, link)
      if (!now) return link.isInSet(after.storedMarks ?? []) ? after.tr.removeStoredMark(link) : null

      // An input method still changes its letters, and an undo brings the old address back by itself.
      if (transactions.some((one) => one.getMeta('composition') || isHistoryTransaction(one))) return null
      const old = linkAtCaret(before, link)
      if (!old || old.mark.attrs.href !== now.mark.attrs.href) return null // It is a neighbour.
      const { from, to } = before.selection
      const { address } = now
      if (!address) {
        const isReplaced = old.showsOwn && from <= old.from && to >= old.to
        return isReplaced ? after.tr.removeMark(now.from, now.to, link) : null
      }
      const isTyped = !old.address && after.selection.from > from
      if (address === old.address || !(old.showsOwn || isTyped)) return null
      return after.tr.addMark(now.from, now.to, link.create({ ...now.mark.attrs, href: address }))
    },
  })
}

function linkAtCaret({ doc, selection }: EditorState, link: MarkType) {
  const range = getMarkRange(selection.$from, link)
  const mark = range && link.isInSet(doc.nodeAt(range.from)?.marks ?? [])
  if (!mark) return null
  const address = ADDRESS.exec(doc.textBetween(range.from, range.to))?.[0]
  return { ...range, mark, address, showsOwn: address === mark.attrs.href }
}
