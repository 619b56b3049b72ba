/*
 * Draws a row's value of a custom field in one of three ways: blank where the field doesn't apply,
 * read-only where the row can't be edited, or an editor in a frame. Summed fields are figures,
 * shown as a button that gives way to a box while the cell is edited; other fields keep their
 * editor in place. Both kinds save through the same onChange, as a patch that holds just this
 * field.
 */
import { readMoneyValue, readNumberValue } from '../../../../bridge/tasks/field-values'
import { moneyText } from '../../../../renderer/shared/tasks/money-text'
import { FieldCell } from '../../../field-cells/field-cell'
import { createFieldOption } from '../../../field-cells/labels/field-option-writes'
import type { IssueRow } from '../../saves/issue-row'
import type { TableField } from '../table-read'
import { isSummedField } from '../table-totals'
import { focusNewBox } from './cell-elements'
import { NO_VALUE, type TableColumnsInput } from './cell-input'
import { FigureButton } from './figure-button'
import { TableCellFrame, useTableCell } from './table-cell-frame'

/** A row's value of a custom field, which only the field's own list has. */
export function customFieldCell(field: TableField, input: TableColumnsInput, row: IssueRow) {
  // The blank has no frame, so stepping between cells passes over it.
  if (field.listId !== row.listId || input.isRelabelled(row.id)) return <span aria-hidden />
  const value = row.customFieldsJson[field.id] ?? null
  const onChange = (next: unknown) => input.commit(row.id, { customFieldsPatch: { [field.id]: next } }, field.id)
  const isFigure = isSummedField(field)
  if (!input.canEdit(row.id)) {
    if (isFigure) return <span className="text-secondary">{figureText(field, value) ?? NO_VALUE}</span>
    return <FieldCell field={field} value={value} onChange={onChange} compact display="row" disabled />
  }
  // The field's id is the column key here, in the commit and in useTableCell. With a different key
  // in the frame, pressing the figure would activate an address that the frame doesn't match.
  const frame = { rowId: row.id, columnKey: field.id, label: `${field.name}, ${row.title}` }
  return isFigure ? (
    <TableCellFrame {...frame} align="right">
      <FigureFieldCell rowId={row.id} taskTitle={row.title} field={field} value={value} onChange={onChange} />
    </TableCellFrame>
  ) : (
    <TableCellFrame {...frame}>
      <FieldCell
        field={field}
        value={value}
        onChange={onChange}
        compact
        display="row"
        onCreateOption={(label) => createFieldOption(field.id, label)}
      />
    </TableCellFrame>
  )
}

type FigureFieldCellProps = {
  readonly rowId: string
  readonly taskTitle: string
  readonly field: TableField
  /** As it is stored. */
  readonly value: unknown
  readonly onChange: (next: unknown) => unknown
}

/** A number or an amount of money. */
function FigureFieldCell({ rowId, taskTitle, field, value, onChange }: FigureFieldCellProps) {
  const { isActive, activate } = useTableCell(rowId, field.id)
  // The pressed button is gone once the box is drawn, so focusNewBox moves the focus into the box
  // and selects its text.
  if (isActive) {
    return (
      <span ref={focusNewBox} className="flex min-w-0 grow">
        <FieldCell field={field} value={value} onChange={onChange} compact />
      </span>
    )
  }
  const shown = figureText(field, value)
  return (
    <FigureButton label={`${field.name} for ${taskTitle}: ${shown ?? 'empty'}. Edit`} onClick={activate}>
      {shown ?? NO_VALUE}
    </FigureButton>
  )
}

/** An older amount may be in another currency than the field's. Null for no value. */
function figureText(field: TableField, raw: unknown): string | null {
  // A stored 0 is shown as "0", since ?. and ?? pass over only null and undefined. In the estimate
  // column a 0 is shown as no value.
  if (field.type !== 'money') return readNumberValue(field, raw).value?.toString() ?? null
  const { value } = readMoneyValue(field, raw)
  return value && moneyText(value.amount, value.currency)
}
