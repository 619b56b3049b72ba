import { type OverrideTarget, targetIdOf } from '../../overrides/leadership-override'

/**
 * Moves the focus between a cell, its conflict prompt and the rows around them. Cell ids and row keys hold names, and a
 * quote in one would break a selector: elements are found by comparing their attributes.
 */

const BOARD_ROOT = '[data-leadership-board-root]'
export const TABLE_SCROLL = '[data-leadership-table-scroll]'

/** A field, a select, a slider, or the first of several toggles. */
const VALUE_CONTROLS = 'input, select, [role="slider"], button[aria-pressed]'

type DataName = 'conflictFor' | 'field' | 'client'

const ATTRIBUTES: Readonly<Record<DataName, string>> = {
  conflictFor: '[data-conflict-for]',
  field: '[data-field]',
  client: '[data-client]',
}

export function findByData(scope: ParentNode, name: DataName, value: string): HTMLElement | undefined {
  return [...scope.querySelectorAll<HTMLElement>(ATTRIBUTES[name])].find(({ dataset }) => dataset[name] === value)
}

/** Gives whether there was a control to focus. */
export function focusControlIn(cell: ParentNode | null | undefined): boolean {
  const control = cell?.querySelector<HTMLElement>(VALUE_CONTROLS)
  control?.focus()
  return control !== null && control !== undefined
}

/** Focuses the control of a field inside a row, a line or a card. */
export function focusIn(scope: ParentNode | null | undefined, field: string): boolean {
  return focusControlIn(scope && findByData(scope, 'field', field))
}

/** A conflict on a whole row belongs to the row's first field. */
export function ownField({ field }: OverrideTarget, firstField: string): string {
  return field === 'added' || field === 'removed' ? firstField : field
}

/** The conflict prompt of a cell, on the same board. */
export function promptFor(target: OverrideTarget, from: Element): HTMLElement | undefined {
  return findByData(from.closest(BOARD_ROOT) ?? document, 'conflictFor', targetIdOf(target))
}

/** Whether the focus goes from a cell into the conflict prompt of that cell. */
export function goesToOwnPrompt(goesTo: EventTarget | null, promptId: string | undefined): boolean {
  if (promptId === undefined || !(goesTo instanceof Element)) return false
  return goesTo.closest<HTMLElement>(ATTRIBUTES.conflictFor)?.dataset.conflictFor === promptId
}
