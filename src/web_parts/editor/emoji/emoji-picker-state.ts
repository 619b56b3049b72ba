/*
 * Holds where the emoji picker is open, as plugin state changed only through transactions. Opening
 * and closing travel as metadata, and other edits move the position along with the text. A pick
 * inserts the emoji and closes the picker in one transaction.
 */
import { type EditorState, PluginKey, TextSelection, type Transaction } from '@tiptap/pm/state'

/** `pos` is where the emoji goes, and null while closed. `opened` counts the openings. */
export type EmojiPickerState = { readonly pos: number | null; readonly opened: number }
type EmojiPickerMeta = { readonly open: number } | { readonly close: true }

export const CLOSED_EMOJI_PICKER: EmojiPickerState = { pos: null, opened: 0 }
export const EMOJI_PICKER_KEY = new PluginKey<EmojiPickerState>('emojiPicker')

export const openEmojiPickerTr = (tr: Transaction, pos: number) => tr.setMeta(EMOJI_PICKER_KEY, { open: pos })
export const closeEmojiPickerTr = (tr: Transaction) => tr.setMeta(EMOJI_PICKER_KEY, { close: true })

export function nextEmojiPickerState(tr: Transaction, held: EmojiPickerState, isEditable: boolean): EmojiPickerState {
  const meta: EmojiPickerMeta | undefined = tr.getMeta(EMOJI_PICKER_KEY)
  // The count survives a closing, so that the next opening gets a number not used before.
  if (meta && 'close' in meta) return { ...held, pos: null }
  if (meta && isEditable && canInsertEmojiAt(tr, meta.open)) return { pos: meta.open, opened: held.opened + 1 }
  if (held.pos === null || !tr.docChanged) return held
  // With -1 the position stays before text inserted right at it: two letters at 5 leave 5, but two
  // letters at 3 make it 7. If the content just before it is deleted, the picker closes.
  const { pos, deleted } = tr.mapping.mapResult(held.pos, -1)
  return { ...held, pos: deleted ? null : pos }
}

/** Null when the emoji has no place to go any more. */
export function insertPickedEmojiTr(state: EditorState, char: string): Transaction | null {
  const pos = EMOJI_PICKER_KEY.getState(state)?.pos ?? null
  if (pos === null || char === '' || !canInsertEmojiAt(state, pos)) return null
  const tr = state.tr.insertText(char, pos)
  // Positions count UTF-16 units, as `length` does: an emoji of two units at 5 puts the caret at
  // 7.
  return closeEmojiPickerTr(tr.setSelection(TextSelection.create(tr.doc, pos + char.length))).scrollIntoView()
}

function canInsertEmojiAt({ doc }: Pick<EditorState, 'doc'>, pos: number): boolean {
  // The range is tested first, because `resolve` throws outside the document.
  return pos >= 0 && pos <= doc.content.size && doc.resolve(pos).parent.inlineContent
}
