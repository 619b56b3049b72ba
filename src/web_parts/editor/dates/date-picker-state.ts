/**
 * The date picker is closed, or open on a target: a chip to change ("edit"), or the typed "@…" that a new chip will
 * replace ("insert"). Transactions open and close it, and an edit of the text moves its target along.
 */
import type { Editor, NodeViewProps, Range } from '@tiptap/core'
import type { Attrs, Node } from '@tiptap/pm/model'
import { type EditorState, PluginKey, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { DateTarget } from '../../../bridge/markdown/chip-links'
import {
  DATE_CHIP_NODE_NAME,
  dateChipAttrValue,
  dateChipValueOf,
  REMINDER_CHIP_NODE_NAME,
  reminderChipOf,
} from '../chips/date-chip-values'
import { chipMomentText, labelOf, type Picked, pickedWhenFor, todayIn } from './chip-times'

/**
 * `pos` is the position right before the chip. `range` covers the typed text, and its `start` is
 * the date to begin from, or null to begin from today.
 */
export type DatePickerTarget =
  | { readonly mode: 'edit'; readonly pos: number }
  | { readonly mode: 'insert'; readonly range: Range; readonly start: DateTarget | null }

/** `opened` counts the openings. Each gets a fresh picker. */
export type DatePickerState = { readonly target: DatePickerTarget | null; readonly opened: number }

/**
 * `mode` says what the picker edits: a new chip, or one of the two kinds of existing chip.
 */
export type DatePickerOpening = {
  readonly mode: 'insert' | 'date' | 'reminder'
  readonly start: Picked
  /** Whether `start` is the chip's own value. */
  readonly fromChip: boolean
}

export type DateChoice =
  { readonly kind: 'date'; readonly value: DateTarget } | { readonly kind: 'reminder'; readonly at: string }

/**
 * Travels as transaction metadata under the plugin key, and `nextState` acts on it.
 */
type DatePickerRequest = { readonly type: 'open'; readonly target: DatePickerTarget } | { readonly type: 'close' }

export const MENTION_DATE_PICKER_KEY = new PluginKey<DatePickerState>('mentionDatePicker')
export const CLOSED_DATE_PICKER: DatePickerState = { target: null, opened: 0 }
/** Marks the typed "@…" while the picker is open on it. */
export const DATE_PICKER_ANCHOR_ATTRIBUTE = 'data-date-picker-anchor'

/**
 * This just asks. `nextState` may refuse, for instance when the editor is read-only or the target
 * no longer fits the document.
 */
export function openDatePicker({ view }: Editor, target: DatePickerTarget): void {
  view.dispatch(view.state.tr.setMeta(MENTION_DATE_PICKER_KEY, { type: 'open', target }))
}

/** The click handler of a chip's node view. */
export function openPickerOnClick({ editor, getPos }: Pick<NodeViewProps, 'editor' | 'getPos'>) {
  return () => {
    // Asked at the click and not earlier, since edits move the chip. It is undefined once the node
    // has left the document.
    const pos = getPos()
    if (pos !== undefined) openDatePicker(editor, { mode: 'edit', pos })
  }
}

/**
 * Adds the request to a transaction that may already hold an edit, so that the edit and the
 * closing happen as one step.
 */
export const alsoClosingDatePicker = (tr: Transaction) => tr.setMeta(MENTION_DATE_PICKER_KEY, { type: 'close' })

export function opensAtTypedMention(tr: Transaction): boolean {
  const request = datePickerMetaOf(tr)
  return request?.type === 'open' && request.target.mode === 'insert'
}

/**
 * A request in the transaction takes precedence over moving the target along. `opened` goes up on
 * a real opening and is kept on closing, so going from closed at 1 to open gives 2, and the next
 * picker can be told from the last.
 */
export function nextState(tr: Transaction, previous: DatePickerState, editor: Editor): DatePickerState {
  const request = datePickerMetaOf(tr)
  if (request?.type === 'close') return { ...previous, target: null }
  if (request) {
    const { target } = request
    // A refused request leaves the previous state as it is, including a picker that is open
    // elsewhere. Asking again for the same target therefore doesn't restart the picker.
    const opens = editor.isEditable && canOpenDatePickerOn(tr.doc, target) && !alreadyOpenOn(previous, target)
    return opens ? { target, opened: previous.opened + 1 } : previous
  }
  if (!previous.target || !tr.docChanged) return previous
  const target = mappedTarget(previous.target, tr)
  // The moved target is checked against the new document, because a position can survive an edit
  // and no longer point at a chip.
  return { ...previous, target: target && canOpenDatePickerOn(tr.doc, target) ? target : null }
}

export function isDateOrReminder(node: Node | null): node is Node {
  return node?.type.name === DATE_CHIP_NODE_NAME || node?.type.name === REMINDER_CHIP_NODE_NAME
}

/**
 * The typed range must hold something and end within the document. A date chip can be opened even
 * if its value is unreadable, but a reminder must have valid attributes.
 */
export function canOpenDatePickerOn(doc: Node, target: DatePickerTarget): boolean {
  if (target.mode === 'insert') return target.range.from < target.range.to && target.range.to <= doc.content.size
  const chip = chipAt(doc, target.pos)
  return chip !== null && (chip.type.name === DATE_CHIP_NODE_NAME || reminderChipOf(chip.attrs) !== null)
}

/** What a picker starts from. */
export function datePickerOpening(
  doc: Node,
  target: DatePickerTarget,
  timeZone: string,
  nowMs: number,
): DatePickerOpening | null {
  if (!canOpenDatePickerOn(doc, target)) return null
  // An empty time means a day alone, so without a date the picker starts on today in the writer's
  // zone.
  const startAt = (when: DateTarget | null) =>
    when ? pickedWhenFor(when, timeZone) : { day: todayIn(nowMs, timeZone), time: '' }
  if (target.mode === 'insert') return { mode: 'insert', start: startAt(target.start), fromChip: false }

  const chip = chipAt(doc, target.pos)
  if (chip?.type.name === REMINDER_CHIP_NODE_NAME) {
    return { mode: 'reminder', start: startAt({ kind: 'moment', at: chip.attrs.at }), fromChip: true }
  }
  // A date chip with an unreadable value starts from today, and `fromChip` is then false.
  const when = dateChipValueOf(chip?.attrs.value)
  return { mode: 'date', start: startAt(when), fromChip: when !== null }
}

/** Changes the chip in place, puts the caret after it and closes the picker. */
export function changeChipTr(state: EditorState, pos: number, choice: DateChoice, timeZone: string) {
  // Returns null when no chip is at `pos` or the choice is of the other kind, so a date can't be
  // turned into a reminder here.
  const chip = chipAt(state.doc, pos)
  const attrs = chip && changedAttrs(chip, choice, timeZone)
  if (!attrs) return null
  // A null type keeps the node's type. The selection has to be made on `tr.doc`, the changed
  // document: for a chip at 1 with size 1, the caret goes to 2.
  const tr = state.tr.setNodeMarkup(pos, null, attrs)
  return alsoClosingDatePicker(tr.setSelection(TextSelection.create(tr.doc, pos + chip.nodeSize)))
}

/**
 * The label is rewritten together with the value, so the two stay in step. Spreading the old
 * attributes keeps the rest, such as a reminder's chip id.
 */
function changedAttrs({ type, attrs }: Node, choice: DateChoice, timeZone: string): Attrs | null {
  if (type.name === DATE_CHIP_NODE_NAME && choice.kind === 'date') {
    return { ...attrs, value: dateChipAttrValue(choice.value), label: labelOf(choice.value, timeZone) }
  }
  if (type.name === REMINDER_CHIP_NODE_NAME && choice.kind === 'reminder') {
    return { ...attrs, at: choice.at, label: chipMomentText(choice.at, timeZone) }
  }
  return null
}

function datePickerMetaOf(tr: Transaction): DatePickerRequest | undefined {
  return tr.getMeta(MENTION_DATE_PICKER_KEY)
}

/**
 * Compares the mode and the start but not the end, so a typed range that has grown still counts as
 * the same target.
 */
function alreadyOpenOn({ target: open }: DatePickerState, target: DatePickerTarget): boolean {
  const startOf = (one: DatePickerTarget) => (one.mode === 'edit' ? one.pos : one.range.from)
  return open?.mode === target.mode && startOf(open) === startOf(target)
}

function mappedTarget(target: DatePickerTarget, { mapping }: Transaction): DatePickerTarget | null {
  if (target.mode === 'edit') {
    // Text inserted right at the chip pushes it along: three characters at 1 move a chip from 1 to
    // 4. `deletedAfter` tells that the content after the position, the chip itself, was removed.
    const { pos, deletedAfter } = mapping.mapResult(target.pos, 1)
    return deletedAfter ? null : { ...target, pos }
  }
  // The two ends lean inwards, so text inserted at either edge stays outside: for the range 1 to
  // 5, three characters at 1 give 4 to 8, and at 5 they change nothing. Deleting the first or the
  // last character drops the target.
  const from = mapping.mapResult(target.range.from, 1)
  const to = mapping.mapResult(target.range.to, -1)
  return from.deleted || to.deleted ? null : { ...target, range: { from: from.pos, to: to.pos } }
}

function chipAt(doc: Node, pos: number): Node | null {
  // The bound is checked first because `nodeAt` can throw for a position outside the document.
  const node = pos < doc.content.size ? doc.nodeAt(pos) : null
  return isDateOrReminder(node) ? node : null
}
