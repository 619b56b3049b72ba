import type { Fragment, MarkType, Node, NodeType } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { AddMarkStep, AddNodeMarkStep, ReplaceAroundStep, ReplaceStep, type Step } from '@tiptap/pm/transform'

/** A chip is saved as a link, and markdown can hold one neither inside another link nor inside code. */
const REFUSED_MARKS = ['link', 'code']

/** Takes the refused marks off nodes of these types. */
export function refusedMarksPlugin(types: readonly NodeType[]) {
  return new Plugin({
    appendTransaction(transactions, _before, state) {
      const refused = REFUSED_MARKS.flatMap((name) => state.schema.marks[name] ?? [])
      if (!transactions.some(({ steps }) => steps.some((step) => mayMarkANode(step, types, refused)))) return null

      const { tr } = state
      state.doc.descendants((node, pos) => {
        if (!types.includes(node.type)) return
        for (const mark of refused) tr.removeMark(pos, pos + node.nodeSize, mark)
      })
      return tr.docChanged ? tr : null
    },
  })
}

/** Spares ordinary typing the walk over the whole document. */
function mayMarkANode(step: Step, types: readonly NodeType[], refused: readonly MarkType[]): boolean {
  if (step instanceof AddMarkStep || step instanceof AddNodeMarkStep) return refused.includes(step.mark.type)
  const isMarked = (node: Node) => types.includes(node.type) && node.marks.some(({ type }) => refused.includes(type))
  const holdsMarked = ({ content }: Fragment): boolean =>
    content.some((node) => isMarked(node) || holdsMarked(node.content))
  return (step instanceof ReplaceStep || step instanceof ReplaceAroundStep) && holdsMarked(step.slice.content)
}
