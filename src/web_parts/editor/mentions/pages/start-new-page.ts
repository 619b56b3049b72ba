import type { Editor, EditorEvents, Range } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { Selection } from '@tiptap/pm/state'
import { Mapping } from '@tiptap/pm/transform'
import { exitSuggestion } from '@tiptap/suggestion'
import { insertPageLink } from '../../chips/page-link-node'
import { MENTION_MENU_PLUGIN_KEY } from '../mention-menu-key'
import type { NewPageOffer } from './use-new-page-offer'

/** Stands for a chip or a picture, so that offsets in a block's text are positions in the block. */
const OBJECT_CHARACTER = '\uFFFC'

/** Makes a page while the writer types on, then puts its link where the typed "@…" stands by then. */
export async function startNewPage(editor: Editor, range: Range, title: string, create: NewPageOffer['create']) {
  const typed = editor.state.doc.textBetween(range.from, range.to)
  exitSuggestion(editor.view, MENTION_MENU_PLUGIN_KEY)

  const edits = new Mapping()
  function follow({ transaction, appendedTransactions }: EditorEvents['transaction']) {
    for (const { mapping } of [transaction, ...appendedTransactions]) edits.appendMapping(mapping)
  }
  editor.on('transaction', follow)
  const page = await create(title).finally(() => editor.off('transaction', follow))
  if (!page || editor.isDestroyed) return

  const place = typedNow(editor.state.doc, edits.map(range.from, 1), edits.map(range.to, -1), typed)
  insertPageLink(editor, place, page, false)
}

/** The mapped range if it still holds the typed text, else its nearest copy in that block, else an empty range. */
function typedNow(doc: Node, from: number, to: number, typed: string): Range {
  if (from < to && doc.textBetween(from, to, OBJECT_CHARACTER, OBJECT_CHARACTER) === typed) return { from, to }

  // When its whole block was replaced, the mapped start lies between two blocks.
  const { parent, parentOffset, pos } = Selection.near(doc.resolve(from), -1).$from
  const text = parent.isTextblock ? parent.textBetween(0, parent.content.size, null, OBJECT_CHARACTER) : ''
  const [left, right] = [text.lastIndexOf(typed, parentOffset), text.indexOf(typed, parentOffset)]
  const [nearest] = [left, right]
    .filter((offset) => offset >= 0)
    .map((offset) => offset - parentOffset)
    .sort((a, b) => Math.abs(a) - Math.abs(b))
  return nearest === undefined ? { from: pos, to: pos } : { from: pos + nearest, to: pos + nearest + typed.length }
}
