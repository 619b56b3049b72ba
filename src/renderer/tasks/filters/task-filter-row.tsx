/*
 * Draws one filter condition as a row of buttons and, below them, the editor for whichever part is
 * open. The row holds no state: the builder passes in the open part and gets each press, pick and
 * removal back through callbacks. The choices come from the field's type, which sets the operators
 * on offer, the prompt for a missing value and whether the condition counts as complete.
 */
import type { ReactNode } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import { type FilterField, TASK_FILTER_TYPE_OPS, takesNoValue } from '../../../bridge/tasks/task-filter'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { TaskIcon } from '../common/task-icon'
import { CutText } from '../pickers/picker-list'
import { conditionReady, filterValueLabel } from './condition-rules'
import { FILTER_COPY, partLabel, removeRowLabel, TASK_FILTER_OP_LABEL } from './filter-copy'
import { FilterFieldIcon, FilterFieldList } from './filter-field-list'
import { FilterMenuItem, FilterMenuList } from './filter-menu'
import { TaskFilterValueEditor } from './task-filter-value-editor'
import type { FilterDraft, FilterRow } from './use-task-filters'

/**
 * These names also serve as keys for the button labels and widths, and as the `data-part` values
 * by which the builder finds a button to focus.
 */
export type RowPart = 'field' | 'operator' | 'value'

const PART_WIDTHS: Readonly<Record<RowPart, string>> = {
  field: 'max-w-36 shrink-0',
  operator: 'shrink-0 text-secondary',
  value: 'flex-1',
}

type TaskFilterRowProps = {
  readonly row: FilterRow
  readonly fields: readonly FilterField[]
  readonly people: readonly TaskPerson[]
  /**
   * Null closes the editor area. The builder gives a part to one row at a time.
   */
  readonly openPart: RowPart | null
  /**
   * Called for the open part as well; the builder takes that as a request to close it.
   */
  readonly onPart: (part: RowPart) => void
  readonly onField: (field: FilterField) => void
  readonly onOp: (op: string) => void
  /**
   * Receives the whole new value, which replaces the old one.
   */
  readonly onValue: (value: FilterDraft['value']) => void
  readonly onRemove: () => void
}

/** One condition: a button for each of its parts, and under them the editor of the open one. */
export function TaskFilterRow(props: TaskFilterRowProps) {
  const { row, fields, people, openPart, onPart, onField, onOp, onValue, onRemove } = props
  const { condition, field } = row
  // Until then the value button shows a muted prompt in place of the value, so a half-typed day
  // never appears as if it applied.
  const isReady = conditionReady(condition, field.type)
  // Enum and date values are picked, so they say "Select…"; the others just say "Value".
  const prompt = field.type === 'enum' || field.type === 'date' ? FILTER_COPY.select : FILTER_COPY.value

  // Called as a function, not rendered as a component. A component defined in here would be a new
  // type on each render, so React would remount the button and lose its focus. The label joins
  // part and text, as in "Operator: is on".
  const partButton = (part: RowPart, text: string, icon?: ReactNode) => (
    <button
      type="button"
      data-part={part}
      aria-label={partLabel(FILTER_COPY[part], text)}
      aria-expanded={openPart === part}
      onClick={() => onPart(part)}
      className={cx(
        'flex min-h-8 min-w-0 items-center gap-1.5 rounded-control border border-border px-2.5 transition-colors duration-80 hover:bg-hover chosen:bg-selected any-pointer-coarse:min-h-11',
        PART_WIDTHS[part],
        part === 'value' && !isReady && 'text-secondary',
      )}
    >
      {icon}
      <CutText>{text}</CutText>
    </button>
  )

  // `data-draft` lets the builder find this row again after a change. An operator that takes no
  // value leaves out the value button, so nothing may count on that button being there.
  return (
    <fieldset aria-label={field.label} data-draft={condition.id} className="min-w-0">
      <div className="flex items-center gap-1">
        {partButton('field', field.label, <FilterFieldIcon field={field} />)}
        {partButton('operator', TASK_FILTER_OP_LABEL[condition.op] ?? condition.op)}
        {!takesNoValue(condition.op) && partButton('value', isReady ? filterValueLabel(condition, field) : prompt)}
        <IconButton label={removeRowLabel(field.label)} className="ml-auto" onClick={onRemove}>
          <TaskIcon name="close" />
        </IconButton>
      </div>
      {openPart && (
        <div className="mt-1.5 overflow-clip rounded-card border border-border">
          {openPart === 'field' && <FilterFieldList fields={fields} current={field.key} onPick={onField} />}
          {openPart === 'operator' && (
            <FilterMenuList label={FILTER_COPY.operator} autoFocusFirst>
              {TASK_FILTER_TYPE_OPS[field.type].map((op) => (
                <FilterMenuItem key={op} role="menuitemradio" checked={op === condition.op} onSelect={() => onOp(op)}>
                  {TASK_FILTER_OP_LABEL[op]}
                </FilterMenuItem>
              ))}
            </FilterMenuList>
          )}
          {openPart === 'value' && <TaskFilterValueEditor row={row} people={people} onValue={onValue} />}
        </div>
      )}
    </fieldset>
  )
}
