/*
 * Turns a fixed list of built-in columns and the place's custom fields into the column definitions
 * that the Table draws. The definitions hold no values: each cell is drawn from its row and the
 * shared input when the Table asks for it. The column key ties a definition to its saved width and
 * place, to its total and to the commit of an edit.
 */
import { resolveMoneyCurrency } from '../../../bridge/tasks/field-config'
import type { TableColumn } from '../../data-table/table-model'
import type { IssueRow } from '../saves/issue-row'
import { type BuiltinKey, builtinCell } from './cells/builtin-cell'
import type { TableColumnsInput } from './cells/cell-input'
import { customFieldCell } from './cells/custom-field-cell'
import type { TableField } from './table-read'
import { isSummedField } from './table-totals'

const FIELD_WIDTH_PX = 160

type BuiltinColumn = {
  readonly key: BuiltinKey
  readonly label: string
  /** What kind of value it holds. */
  readonly badge: string
  readonly width: number
}

/**
 * This is the order before anybody has moved a column. The title has to lead, as the layout keeps
 * the first column first and the title can't be reordered.
 */
const BUILTIN_COLUMNS: readonly BuiltinColumn[] = [
  { key: 'title', label: 'Task', badge: 'Text', width: 340 },
  { key: 'status', label: 'Status', badge: 'Choice', width: 150 },
  { key: 'assignee', label: 'Assignee', badge: 'Person', width: 180 },
  { key: 'priority', label: 'Priority', badge: 'Choice', width: 140 },
  { key: 'due_date', label: 'Due date', badge: 'Date', width: 140 },
  { key: 'estimate', label: 'Estimate', badge: 'Hours', width: 140 },
]

const FIELD_BADGES: Readonly<Partial<Record<string, string>>> = {
  text: 'Text',
  long_text: 'Text',
  number: 'Number',
  dropdown: 'Choice',
  labels: 'Labels',
  date: 'Date',
  checkbox: 'Yes or no',
  person: 'Person',
  url: 'Link',
  location: 'Place',
  files: 'Files',
}

/** The built-in columns, then one for each custom field. */
export function buildTableViewColumns(input: TableColumnsInput): TableColumn<IssueRow>[] {
  // A changed built-in key would lose the width and the place that were saved under the old one.
  // Right alignment goes with having a total, so a progress stays on the left although its type is
  // number.
  return [
    ...BUILTIN_COLUMNS.map(
      ({ key, label, badge, width }): TableColumn<IssueRow> => ({
        key,
        label,
        header: <TableHeaderLabel name={label} badge={badge} />,
        align: key === 'estimate' ? 'right' : 'left',
        width: `${width}px`,
        ...(key === 'title' && { reorderable: false }),
        cell: (row) => builtinCell(key, label, input, row),
      }),
    ),
    ...input.customFields.map(
      (field): TableColumn<IssueRow> => ({
        key: field.id,
        label: field.name,
        header: <TableHeaderLabel name={field.name} badge={badgeOf(field)} />,
        align: isSummedField(field) ? 'right' : 'left',
        width: `${FIELD_WIDTH_PX}px`,
        cell: (row) => customFieldCell(field, input, row),
      }),
    ),
  ]
}

/**
 * Money shows its currency instead of a kind. A type without an entry in the list of badges shows
 * its own raw name.
 */
function badgeOf({ type, config }: TableField): string {
  return type === 'money' ? resolveMoneyCurrency(config) : (FIELD_BADGES[type] ?? type)
}

/**
 * In a narrow column the name is cut, and the badge keeps its full width.
 */
function TableHeaderLabel({ name, badge }: { readonly name: string; readonly badge: string }) {
  return (
    <span className="flex min-w-0 items-center gap-1.5">
      <span dir="auto" data-tip-cut className="truncate">
        {name}
      </span>
      <span className="shrink-0 rounded-tick bg-subtle px-1 font-normal text-muted normal-case tracking-normal">
        {badge}
      </span>
    </span>
  )
}
