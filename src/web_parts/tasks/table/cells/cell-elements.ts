// Finds the cells of the Table in the page, and opens and closes their editors.
import { flushSync } from 'react-dom'
import { mayBeTwoAmounts } from '../../../../bridge/tasks/field-numbers'
import { tabStopsIn } from '../../../../renderer/shared/focus/restore-focus'
import { closePanels, isOverlayOpen } from '../../../../renderer/shared/overlays/overlay-stack'
import { type CellAddress, isSameCell } from './cell-focus'

/** On the frame of each cell that can be edited. */
export const ROW_MARK = 'data-cell-row'
export const COLUMN_MARK = 'data-cell-column'

const FRAMES = `[${ROW_MARK}]`
const FIELDS = 'input:not([type="file"], [type="hidden"]), select, textarea'
const TYPING_FIELDS =
  'input:not([type="checkbox"], [type="radio"], [type="range"], [type="file"], [type="button"]), textarea, [contenteditable]:not([contenteditable="false"])'
const CONTROLS =
  'button, input, select, textarea, a[href], [role="button"], [role="combobox"], [role="checkbox"], [role="switch"], [contenteditable]:not([contenteditable="false"])'
const REFUSED = '[aria-invalid="true"]:not([data-saved])'
const MODAL = 'dialog[open], [aria-modal="true"]'

export const isTypingField = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLElement && element.matches(TYPING_FIELDS)

export const insideModal = (element: Element | null) => element?.closest(MODAL) != null
export const isModalOpen = () => document.querySelector(MODAL) !== null

function frameAddress(frame: Element): CellAddress | null {
  const [rowId, columnKey] = [frame.getAttribute(ROW_MARK), frame.getAttribute(COLUMN_MARK)]
  return rowId === null || columnKey === null ? null : { rowId, columnKey }
}

const framesIn = (parent: Element | null) => [...(parent?.querySelectorAll<HTMLElement>(FRAMES) ?? [])]

export function findFrame(root: Element | null, { rowId, columnKey }: CellAddress): HTMLElement | null {
  const frames = framesIn(root)
  return frames.find((frame) => isSameCell(frameAddress(frame), { rowId, columnKey })) ?? null
}

type Step = 1 | -1

/** The cell above or below, in the next row that can be edited. */
export function columnNeighbour(root: Element | null, cell: CellAddress, step: Step): CellAddress | null {
  const row = findFrame(root, cell)?.closest('tr') ?? null
  for (let next = rowBeside(row, step); next; next = rowBeside(next, step)) {
    const found = framesIn(next).find((frame) => frame.getAttribute(COLUMN_MARK) === cell.columnKey)
    if (found) return frameAddress(found)
  }
  return null
}

export function rowNeighbour(root: Element | null, cell: CellAddress, step: Step): CellAddress | null {
  const frame = findFrame(root, cell)
  const frames = framesIn(frame?.closest('tr') ?? null)
  const next = frame && frames[frames.indexOf(frame) + step]
  return next ? frameAddress(next) : null
}

/** The next cell in reading order. */
export function stepFrame(root: Element | null, cell: CellAddress, step: Step): CellAddress | null {
  const beside = rowNeighbour(root, cell, step)
  if (beside) return beside
  const row = findFrame(root, cell)?.closest('tr') ?? null
  for (let next = rowBeside(row, step); next; next = rowBeside(next, step)) {
    const frame = framesIn(next).at(step > 0 ? 0 : -1)
    if (frame) return frameAddress(frame)
  }
  return null
}

/** None when that row isn't drawn: the one with the focus stays drawn wherever the table is scrolled to. */
function rowBeside(row: Element | null, step: Step): Element | null {
  const index = Number(row?.getAttribute('aria-rowindex')) + step
  return row?.closest('table')?.querySelector(`tr[aria-rowindex="${index}"]`) ?? null
}

/** Focuses the cell's field with its text selected, or presses the button that opens its picker. */
export function openCellEditor(frame: Element) {
  const refused = refusedInPanel(frame)
  if (refused) return refused.focus()
  const field = frame.querySelector<HTMLElement>(FIELDS)
  if (field) {
    field.focus()
    if (isTypingField(field) && 'select' in field && typeof field.select === 'function') field.select()
    return
  }
  const buttons = [...frame.querySelectorAll('button')].filter((button) => !button.disabled)
  const button = buttons.find((candidate) => candidate.hasAttribute('aria-haspopup')) ?? buttons[0]
  flushSync(() => button?.click())
}

/** As the `ref` of a box that has just taken the place of a button. */
export function focusNewBox(box: Element | null) {
  if (box && !box.contains(document.activeElement)) openCellEditor(box)
}

export const hitsCellControl = (frame: Element, target: Element) => {
  const control = target.closest(CONTROLS)
  return control !== null && frame.contains(control)
}

export function alertSnapshot(frame: Element): string {
  return [...frame.querySelectorAll('[role="alert"]')].map((alert) => alert.textContent).join('\n')
}

/** Whether the cell's editor didn't take what was typed. It then keeps the text, and says why. */
export function refusedSince(frame: Element, alertBefore: string): boolean {
  if (!frame.isConnected) return false
  if (refusedInPanel(frame)) return true
  const alert = alertSnapshot(frame)
  if (alert === '') return false
  const box = frame.querySelector<HTMLInputElement>('[aria-invalid="true"]')
  if (mayBeTwoAmounts(box?.value ?? '')) return false
  return box ? !box.hasAttribute('data-saved') : alert !== alertBefore
}

/** The box of a long text, which is typed in a panel that its cell draws elsewhere on the page. */
function refusedInPanel(frame: Element): HTMLElement | null {
  if (!frame.querySelector('[aria-haspopup="dialog"][aria-expanded="true"]')) return null
  return document.querySelector(`[data-overlay-primitive] ${REFUSED}`)
}

/** Whether Tab leads out of an open picker. Otherwise it moves within it. */
export function tabLeavesPicker(target: EventTarget | null, backwards: boolean): boolean {
  if (!(target instanceof HTMLElement)) return true
  let panel: HTMLElement = target
  while (panel.parentElement && panel.parentElement !== document.body) panel = panel.parentElement
  const stops = tabStopsIn(panel)
  const at = stops.indexOf(target)
  return at < 0 || at === (backwards ? 0 : stops.length - 1)
}

export function dismissOpenPickers() {
  flushSync(closePanels)
}

/** Whether the focus is in a picker, which its cell draws elsewhere on the page. */
export function isInPicker(frame: Element | null): boolean {
  return isOverlayOpen() && !frame?.contains(document.activeElement) && document.activeElement !== document.body
}
