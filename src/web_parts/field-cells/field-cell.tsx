import type { CellField, FieldOption } from '../../bridge/tasks/field-config'
import { CheckboxCell } from './custom/checkbox-cell'

export type FieldCellProps = {
  readonly field: CellField
  /** As the task stores it, in any shape. */
  readonly value: unknown
  /** Gets a value that the field takes, or null. May answer whether it was saved. */
  readonly onChange: (next: unknown) => unknown
  /** In a table or an editor of one cell. */
  readonly compact?: boolean
  /** "row" in the rows of the task table. */
  readonly display?: 'row'
  readonly disabled?: boolean
  /** For people who may add options to the field. */
  readonly onCreateOption?: (label: string) => Promise<FieldOption>
  /** Opens the cell's picker at once. */
  readonly openPicker?: boolean
}

/** The value of a custom field, which can be changed where it stands. */
export function FieldCell(props: FieldCellProps) {
  if (props.field.type === 'checkbox') return <CheckboxCell {...props} />
  // Not built yet.
  return null
}
