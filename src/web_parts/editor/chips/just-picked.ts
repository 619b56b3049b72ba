import type { Editor, JSONContent, Range } from '@tiptap/core'
import { type EditorState, Plugin, PluginKey } from '@tiptap/pm/state'
import { dispatchWithCaretAt, replaceWithChip } from './inline-chip'

/** `pos` is the caret's place after the space that follows the picked chip. */
type JustPicked = { readonly pos: number; readonly reusedSpace: boolean }

const JUST_PICKED_KEY = new PluginKey<JustPicked | null>('justPicked')

/** Remembers a pick until the caret moves, the text changes or the focus leaves. An editor can have only one. */
export function justPickedPlugin() {
  return new Plugin<JustPicked | null>({
    key: JUST_PICKED_KEY,
    state: {
      init: () => null,
      apply(tr, picked) {
        const marked: JustPicked | null | undefined = tr.getMeta(JUST_PICKED_KEY)
        if (marked !== undefined) return marked
        return !tr.docChanged && tr.selection.empty && tr.selection.from === picked?.pos ? picked : null
      },
    },
    props: {
      handleDOMEvents: {
        blur(view) {
          if (JUST_PICKED_KEY.getState(view.state)) view.dispatch(view.state.tr.setMeta(JUST_PICKED_KEY, null))
          return false
        },
      },
    },
  })
}

/** Replaces the typed "@" and query with a chip, which one Backspace then removes again. */
export function insertAtTypedMention(editor: Editor, range: Range, node: JSONContent): void {
  const { tr, end, reusedSpace } = replaceWithChip(editor.state, range, editor.schema.nodeFromJSON(node))
  dispatchWithCaretAt(editor, tr.setMeta(JUST_PICKED_KEY, { pos: end, reusedSpace }), end)
}

/** Backspace for chips of one type: the chip before the caret, or the one just picked. Gives whether it took the key. */
export function deleteChipBeforeCaret({ state, commands }: Editor, typeName: string): boolean {
  const { empty, from, $from } = state.selection
  const isAfterChip = empty && $from.nodeBefore?.type.name === typeName
  const range = isAfterChip ? { from: from - 1, to: from } : pickedMentionRange(state, typeName)
  return range !== null && commands.deleteRange(range)
}

function pickedMentionRange(state: EditorState, typeName: string): Range | null {
  const picked = JUST_PICKED_KEY.getState(state)
  const { empty, from: caret, $from } = state.selection
  if (!picked || !empty || caret !== picked.pos || !$from.nodeBefore?.text?.endsWith(' ')) return null
  const chip = state.doc.resolve(caret - 1).nodeBefore
  if (chip?.type.name !== typeName) return null
  return { from: caret - 1 - chip.nodeSize, to: picked.reusedSpace ? caret - 1 : caret }
}
