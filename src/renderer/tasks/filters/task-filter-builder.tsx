/*
 * Edits the filter conditions in a card, one row each, with the field list below for adding
 * another. Every change goes through the handlers here, which write the whole list of drafts back
 * and then decide which editor is open and where the focus lands. Drafts may be incomplete, so a
 * new row exists before it has a value. The open state is local and starts from `focusId`, which
 * is read only on the first render.
 */
import { useState } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import { type FilterField, TASK_FILTER_LIMITS, takesNoValue } from '../../../bridge/tasks/task-filter'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { TaskIcon } from '../common/task-icon'
import { type Anchored, PickerCard } from '../pickers/picker-card'
import { useFocusLater } from '../pickers/use-focus-later'
import { conditionReady, newCondition, withOp } from './condition-rules'
import { FILTER_COPY, maxFiltersLabel } from './filter-copy'
import { FilterFieldList } from './filter-field-list'
import { type RowPart, TaskFilterRow } from './task-filter-row'
import { type FilterDraft, type FilterRow, rowsOf, type TaskFilters, toDraft } from './use-task-filters'

/** One thing is open at a time: a row's editor, or the fields for a new row. */
type Open = { readonly id: string; readonly part: RowPart } | 'adding' | null

type TaskFilterBuilderProps = Anchored & {
  readonly filters: TaskFilters
  readonly people: readonly TaskPerson[]
  /** The draft whose value editor is open at first. */
  readonly focusId: string | null
}

/** The card in which conditions are added, changed and removed. Mount it afresh for each opening. */
export function TaskFilterBuilder({ filters, people, focusId, ...card }: TaskFilterBuilderProps) {
  const { drafts, fields, setDrafts } = filters
  const rows = rowsOf(drafts, fields)
  // An unknown `focusId`, or a condition whose operator takes no value, opens nothing.
  const [open, setOpen] = useState<Open>(() => {
    const draft = rows.find(({ condition }) => condition.id === focusId)?.condition
    return draft && !takesNoValue(draft.op) ? { id: draft.id, part: 'value' } : null
  })
  const { ref, focusLater } = useFocusLater()
  // Without rows the field list shows whatever `open` says, so an empty card is never a dead end.
  const isAdding = open === 'adding' || rows.length === 0
  const isFull = drafts.length >= TASK_FILTER_LIMITS.conditions

  // Matched by id, so a draft keeps its place in the list when its field or operator changes.
  const replace = (next: FilterDraft) => setDrafts(drafts.map((draft) => (draft.id === next.id ? next : draft)))

  function closeEditor(id: string, focusOn: RowPart) {
    setOpen(null)
    // The selector relies on `data-draft` and `data-part`, which the row sets. The focus would
    // otherwise be lost with the editor that held it.
    focusLater(`[data-draft="${id}"] [data-part="${focusOn}"]`)
  }

  function openRow({ id, op }: FilterDraft) {
    // Such a condition has no value button, so the operator button gets the focus.
    if (takesNoValue(op)) closeEditor(id, 'operator')
    else setOpen({ id, part: 'value' })
  }

  function add(field: FilterField) {
    // Guards the limit at the point of adding, apart from the button that is held back when full.
    if (isFull) return
    const draft = toDraft(newCondition(field))
    setDrafts([...drafts, draft])
    openRow(draft)
  }

  function changeField({ condition }: FilterRow, field: FilterField) {
    // Picking the same field keeps operator and value. Another field starts afresh but keeps the
    // id, so the row stays mounted and can still be found for focus.
    const next = field.key === condition.field ? condition : { ...newCondition(field), id: condition.id }
    replace(next)
    openRow(next)
  }

  function changeOp({ condition, field }: FilterRow, op: string) {
    const next = withOp(condition, op, field.type)
    replace(next)
    // A value that is still complete needs no editing: `on` 2026-03-07 changed to `before` closes
    // at once. From a preset to `before` the value is emptied, so its editor opens.
    if (!takesNoValue(op) && conditionReady(next, field.type)) closeEditor(next.id, 'value')
    else openRow(next)
  }

  function changeValue({ condition, field }: FilterRow, value: FilterDraft['value']) {
    const next = { ...condition, value }
    replace(next)
    // A date is a single choice and closes the editor when complete; a day with a half-typed year
    // is not complete yet. Other types stay open, as more values or characters may follow.
    if (field.type === 'date' && conditionReady(next, field.type)) closeEditor(next.id, 'value')
  }

  function remove(id: string, index: number) {
    const next = rows[index + 1]?.condition
    filters.remove(id)
    // An editor open in another row, or the list of fields, stays as it was.
    if (open !== 'adding' && open?.id === id) setOpen(null)
    // After the last row in the list, the focus goes to the add button or to an input. If no rows
    // remain, the button is gone and the search box of the field list is there instead.
    focusLater(next ? `[data-draft="${next.id}"] [data-part="field"]` : '[data-add-filter], input')
  }

  function clear() {
    filters.clear()
    setOpen(null)
    // With no rows left, the field list is on show and its search box is the input.
    focusLater('input')
  }

  return (
    <PickerCard {...card} label={FILTER_COPY.builder} width={rows.length > 0 ? 'w-110' : 'w-80'} tall staysOnScroll>
      <div ref={ref}>
        {rows.length > 0 && (
          <div className="grid grid-cols-1 gap-1.5 p-2">
            {rows.map((row, index) => {
              const { id } = row.condition
              // At most one row gets a part. Pressing the button of the part that is already open
              // closes it.
              const openPart = open !== 'adding' && open?.id === id ? open.part : null
              return (
                <TaskFilterRow
                  key={id}
                  {...{ row, fields, people, openPart }}
                  onPart={(part) => setOpen(part === openPart ? null : { id, part })}
                  onField={(field) => changeField(row, field)}
                  onOp={(op) => changeOp(row, op)}
                  onValue={(value) => changeValue(row, value)}
                  onRemove={() => remove(id, index)}
                />
              )
            })}
          </div>
        )}
        {isAdding && (
          <div className={cx(rows.length > 0 && 'border-border border-t')}>
            <FilterFieldList fields={fields} onPick={add} />
          </div>
        )}
        {rows.length > 0 && (
          <div className="flex border-border border-t p-1.5">
            {!isAdding && (
              <Button
                data-add-filter
                variant="quiet"
                size="small"
                disabledReason={isFull ? maxFiltersLabel(TASK_FILTER_LIMITS.conditions) : null}
                onClick={() => setOpen('adding')}
              >
                <TaskIcon name="plus" />
                {FILTER_COPY.addFilter}
              </Button>
            )}
            <Button variant="quiet" size="small" className="ml-auto" onClick={clear}>
              {FILTER_COPY.clearFilters}
            </Button>
          </div>
        )}
      </div>
    </PickerCard>
  )
}
