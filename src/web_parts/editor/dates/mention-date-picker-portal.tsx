/*
 * Ties the picker's React tree to the plugin state. ProseMirror calls `update` whenever the view
 * changes; it renders once for each opening and removes the tree when there is no target. What the
 * person picks comes back through callbacks, which dispatch transactions instead of touching the
 * tree themselves.
 */
import type { Editor } from '@tiptap/core'
import type { PluginView } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { dateChipContent, reminderChipContent } from '../chips/date-chip-values'
import { insertAtTypedMention } from '../chips/just-picked'
import { createFloatingRoot, type FloatingRoot } from '../suggestions/create-floating-root'
import { type Picked, writerTimeZone } from './chip-times'
import {
  alsoClosingDatePicker,
  CLOSED_DATE_PICKER,
  changeChipTr,
  DATE_PICKER_ANCHOR_ATTRIBUTE,
  type DateChoice,
  type DatePickerOpening,
  datePickerOpening,
  MENTION_DATE_PICKER_KEY,
} from './date-picker-state'
import { MentionDatePicker } from './mention-date-picker'

/** Shows the picker while its plugin says so, and writes what was picked into the text. */
export function createMentionDatePickerPortal(editor: Editor): PluginView {
  let floating: FloatingRoot | null = null
  let shownOpening: number | null = null

  // Looked up at each read, because ProseMirror may redraw the chip or the decoration and leave an
  // earlier element detached.
  const anchorRef = {
    get current() {
      return editor.isDestroyed ? null : anchorFor(editor.view)
    },
  }

  function update(view: EditorView) {
    const { target, opened } = pickerStateOf(view)
    if (!target) return hide()
    // Other changes during the same opening don't render again. A new number also becomes the
    // React key, so the next opening starts with fresh state.
    if (opened === shownOpening) return
    const timeZone = writerTimeZone()
    const opening = datePickerOpening(view.state.doc, target, timeZone, Date.now())
    if (!opening) return hide()

    shownOpening = opened
    floating ??= createFloatingRoot(view.dom)
    floating.root.render(
      <MentionDatePicker
        key={opened}
        anchorRef={anchorRef}
        mode={opening.mode}
        start={opening.start}
        timeZone={timeZone}
        onConfirm={(choice, picked) => (isUnchanged(opening, picked) ? cancel() : write(choice, timeZone))}
        onCancel={cancel}
        onDismiss={close}
      />,
    )
  }

  function write(choice: DateChoice, timeZone: string) {
    // Read again here, because the document may have changed since the picker was rendered.
    const { target } = pickerStateOf(editor.view)
    if (target?.mode === 'insert') {
      close()
      const chip =
        choice.kind === 'date' ? dateChipContent(choice.value, timeZone) : reminderChipContent(choice.at, timeZone)
      insertAtTypedMention(editor, target.range, chip)
    } else if (target) {
      const change = changeChipTr(editor.state, target.pos, choice, timeZone)
      // Without a change to make, nothing is dispatched and the picker stays open.
      if (!change) return
      editor.view.dispatch(change)
      editor.view.focus()
    }
  }

  function close() {
    editor.view.dispatch(alsoClosingDatePicker(editor.state.tr))
  }

  // With a chip of size 1 selected at 5, the selection ends at 6, so the caret lands right behind
  // the chip.
  function cancel() {
    close()
    editor.commands.setTextSelection(editor.state.selection.to) // A date that is still selected would be typed over.
    editor.view.focus()
  }

  // Also runs when the plugin view is destroyed, and does no harm when nothing is shown. Clearing
  // the number lets a later update render again.
  function hide() {
    floating?.remove()
    floating = null
    shownOpening = null
  }

  return { update, destroy: hide }
}

const pickerStateOf = ({ state }: EditorView) => MENTION_DATE_PICKER_KEY.getState(state) ?? CLOSED_DATE_PICKER

function anchorFor(view: EditorView): HTMLElement | null {
  const { target } = pickerStateOf(view)
  const anchor =
    target?.mode === 'edit' ? view.nodeDOM(target.pos) : view.dom.querySelector(`[${DATE_PICKER_ANCHOR_ATTRIBUTE}]`)
  return anchor instanceof HTMLElement ? anchor : null
}

/**
 * Confirming the values that a chip already has leaves the document alone. A start that didn't
 * come from a chip counts as a change even when it is accepted as it stands.
 */
function isUnchanged({ start, fromChip }: DatePickerOpening, { day, time }: Picked): boolean {
  return fromChip && day === start.day && time === start.time
}
