import type { ReactNode } from 'react'
import { type FieldOption, isProgressDisplay } from '../../bridge/tasks/field-config'
import { cx } from '../../renderer/shared/cx'
import type { CellProps } from './custom/cell-edit'
import { CheckboxCell } from './custom/checkbox-cell'
import { DateCell, DropdownCell, PersonCell } from './custom/choice-cells'
import { FilesCell } from './custom/files-cell'
import { LinkCardCell } from './custom/link-card-cell'
import { LongTextRowCell } from './custom/long-text-row-cell'
import { NumberProgressCell } from './custom/progress-cell'
import { GrowingLongTextBox, MoneyCell, NumberCell, TextCell } from './custom/typed-cells'
import { UrlCell } from './custom/url-cell'
import { LabelsCell } from './labels/labels-cell'
import { LabelsListCell } from './labels/labels-list-cell'

export type FieldCellProps = CellProps & {
  /** In a table, or in an editor of one cell. Elsewhere the cell looks like a field of a form. */
  readonly compact?: boolean
  /** "row" in the rows of the task table. */
  readonly display?: 'row'
  /** For people who may add options to the field. */
  readonly onCreateOption?: (label: string) => Promise<FieldOption>
  /** Opens the cell's picker at once. */
  readonly openPicker?: boolean
}

/** The value of a custom field, which can be changed where it stands. */
export function FieldCell({ compact = false, ...props }: FieldCellProps) {
  return (
    <div
      className={cx(
        'flex w-full min-w-0 items-center text-left',
        !compact && 'min-h-9 rounded-control border border-border bg-surface px-1',
      )}
    >
      {cellOf(props)}
    </div>
  )
}

/** Nothing for a type that this app doesn't have. */
function cellOf({ display, onCreateOption, openPicker, ...cell }: Omit<FieldCellProps, 'compact'>): ReactNode {
  const isRow = display === 'row'
  switch (cell.field.type) {
    case 'dropdown':
      return <DropdownCell {...cell} openPicker={openPicker} />
    case 'labels':
      return isRow ? (
        <LabelsListCell {...cell} onCreateOption={onCreateOption} />
      ) : (
        <LabelsCell {...cell} onCreateOption={onCreateOption} />
      )
    case 'text':
    case 'location':
      return <TextCell {...cell} />
    case 'long_text':
      return isRow ? <LongTextRowCell {...cell} /> : <GrowingLongTextBox {...cell} />
    case 'date':
      return <DateCell {...cell} openPicker={openPicker} />
    case 'number':
      return isProgressDisplay(cell.field.config) ? <NumberProgressCell {...cell} /> : <NumberCell {...cell} />
    case 'checkbox':
      return <CheckboxCell {...cell} />
    case 'money':
      return <MoneyCell {...cell} />
    case 'url':
      return isRow ? <LinkCardCell {...cell} /> : <UrlCell {...cell} />
    case 'person':
      return <PersonCell {...cell} openPicker={openPicker} />
    case 'files':
      return <FilesCell {...cell} />
    default:
      return null
  }
}
