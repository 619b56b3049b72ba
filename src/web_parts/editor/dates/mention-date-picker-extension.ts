/*
 * Connects the date picker to the editor. Shortcuts first select a chip beside the caret and then
 * open the picker on it, while a plugin holds the picker's state. Each transaction goes through
 * `nextState`, and the decoration and the portal read the result. In insert mode the typed range
 * carries an attribute by which the portal finds the place to anchor the picker.
 */
import { type Editor, Extension } from '@tiptap/core'
import { NodeSelection, Plugin } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { MENTION_MENU_PLUGIN_KEY } from '../mentions/mention-menu-key'
import { SLASH_MENU_QUERY_CLASS } from '../suggestions/create-suggestion-menu-render'
import {
  CLOSED_DATE_PICKER,
  canOpenDatePickerOn,
  DATE_PICKER_ANCHOR_ATTRIBUTE,
  type DatePickerState,
  isDateOrReminder,
  MENTION_DATE_PICKER_KEY,
  nextState,
  openDatePicker,
  opensAtTypedMention,
} from './date-picker-state'
import { createMentionDatePickerPortal } from './mention-date-picker-portal'

/** Ahead of the editor's own Enter, which would replace the selected chip. */
const DATE_PICKER_PRIORITY = 250

/** Hosts the date picker. The arrow keys stop on a date or a reminder, and Enter or Space opens the picker on it. */
export const MentionDatePickerExtension = Extension.create({
  name: 'mentionDatePicker',
  priority: DATE_PICKER_PRIORITY,

  addKeyboardShortcuts: () => ({
    Enter: ({ editor }) => openDatePickerOnChip(editor),
    Space: ({ editor }) => openDatePickerOnChip(editor),
    ArrowLeft: ({ editor }) => selectChipBesideCaret(editor, 'before'),
    ArrowRight: ({ editor }) => selectChipBesideCaret(editor, 'after'),
  }),

  addProseMirrorPlugins() {
    return [datePickerPlugin(this.editor)]
  },
})

/**
 * False passes the key on to the next handler, so Enter and Space keep their usual effect in plain
 * text and in a read-only editor.
 */
function openDatePickerOnChip(editor: Editor): boolean {
  const { doc, selection } = editor.state
  const target = { mode: 'edit', pos: selection.from } as const
  if (!editor.isEditable || !(selection instanceof NodeSelection) || !canOpenDatePickerOn(doc, target)) return false
  openDatePicker(editor, target)
  return true
}

function selectChipBesideCaret(editor: Editor, side: 'before' | 'after'): boolean {
  const { empty, from, $from } = editor.state.selection
  const chip = side === 'before' ? $from.nodeBefore : $from.nodeAfter
  if (!editor.isEditable || !empty || !isDateOrReminder(chip)) return false
  // A node is selected by the position in front of it. With the caret at 8 behind a chip of size
  // 1, that is 7; for a chip after the caret, it is the caret's own position.
  const pos = side === 'before' ? from - chip.nodeSize : from
  return editor.chain().setNodeSelection(pos).scrollIntoView().run()
}

function datePickerPlugin(editor: Editor) {
  return new Plugin<DatePickerState>({
    key: MENTION_DATE_PICKER_KEY,
    state: { init: () => CLOSED_DATE_PICKER, apply: (tr, previous) => nextState(tr, previous, editor) },

    appendTransaction(transactions, _before, { tr }) {
      // The mention menu is told to exit when a typed mention opens the picker, so that the two
      // don't compete for the same text. The added transaction changes no text and stays out of
      // the undo history.
      if (!transactions.some(opensAtTypedMention)) return null
      return tr.setMeta(MENTION_MENU_PLUGIN_KEY, { exit: true }).setMeta('addToHistory', false)
    },

    props: {
      decorations(state) {
        const target = MENTION_DATE_PICKER_KEY.getState(state)?.target
        // Edit mode needs no mark, because the portal finds the chip's own element by its
        // position.
        if (target?.mode !== 'insert') return null
        const look = { class: SLASH_MENU_QUERY_CLASS, [DATE_PICKER_ANCHOR_ATTRIBUTE]: '' }
        return DecorationSet.create(state.doc, [Decoration.inline(target.range.from, target.range.to, look)])
      },
    },

    view: () => createMentionDatePickerPortal(editor),
  })
}
