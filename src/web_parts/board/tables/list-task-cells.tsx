import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { type CellField, isProgressDisplay } from '../../../bridge/tasks/field-config'
import { cx } from '../../../renderer/shared/cx'
import { keyboardStillIn } from '../../../renderer/shared/focus/restore-focus'
import { lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import { CheckboxCell } from '../../field-cells/custom/checkbox-cell'
import { ownEntry } from '../contract/surface-spec'
import { type A2uiTaskCellEdits, type TaskCellTarget, useA2uiTaskCellEdits } from '../contract/task-cell-edits'
import type { DatasetRow, ListTasks } from '../data/datasets/tabular-dataset'
import { startTypedAhead, type TypedAhead } from './typed-ahead'

/** A cell of a task List that can be changed in its place. */
export type EditableListCell = {
  readonly taskId: string
  readonly taskName: string
  readonly target: TaskCellTarget
  readonly field: CellField
  readonly value: unknown
  /** Answers whether the value was saved. */
  readonly save: (next: unknown) => Promise<boolean>
}
export type ListCellLookup = (row: DatasetRow, column: string) => EditableListCell | null

/** The types whose editor opens on a text box. */
const TYPED_FIELD_TYPES = ['text', 'location', 'long_text', 'number', 'money', 'url']

const ListTaskCellEditor = lazyComponent(async () => (await import('../../field-cells/list-task-cell-editor')).default)

/** Finds the cells that can be changed. `rows` are those of the List's dataset, in its order. */
export function useListTaskCells(
  rows: readonly DatasetRow[],
  listTasks: ListTasks | undefined,
  columnLabels: Readonly<Record<string, string>>,
): ListCellLookup | null {
  const edits = useA2uiTaskCellEdits()
  return useMemo(
    () => (edits && listTasks?.canEdit ? listCellLookup(rows, listTasks, columnLabels, edits) : null),
    [edits, rows, listTasks, columnLabels],
  )
}

function listCellLookup(
  rows: readonly DatasetRow[],
  { columns, rows: tasks }: ListTasks,
  columnLabels: Readonly<Record<string, string>>,
  { edit }: A2uiTaskCellEdits,
): ListCellLookup {
  const places = new Map(rows.map((row, index) => [row, index]))
  const titleKey = Object.keys(columns).find((key) => columns[key]?.kind === 'title')
  return (row, key) => {
    const task = tasks[places.get(row) ?? -1]
    const column = ownEntry(columns, key)
    if (!task || !column || column.kind === 'derived' || !Object.hasOwn(task.values, key)) return null
    const field = column.kind === 'title' ? titleField(ownEntry(columnLabels, key)) : fieldOf(column)
    if (!field) return null
    const title = titleKey === undefined ? null : task.values[titleKey]
    const target: TaskCellTarget =
      column.kind === 'title' ? { kind: 'title' } : { kind: 'field', fieldId: column.fieldId }
    const value = task.values[key]
    return {
      ...{ taskId: task.id, target, field, value },
      taskName: isFilledText(title) ? title : 'this task',
      async save(next) {
        if (target.kind === 'title' && !isFilledText(next)) return false
        return edit({ taskId: task.id, target, value: next }, value)
      },
    }
  }
}

function titleField(label = 'Task'): CellField {
  return { id: 'title', name: label, type: 'text', config: {} }
}

/** Nothing for a field that this person can't change. */
function fieldOf({ fieldId, name, fieldType, config }: Extract<ListTasks['columns'][string], { kind: 'field' }>) {
  return config ? { id: fieldId, name, type: fieldType, config } : null
}

function isFilledText(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== ''
}

type ListTaskCellProps = {
  readonly cell: EditableListCell
  readonly numeric?: boolean
  /** What the cell shows at rest. */
  readonly children: ReactNode
}

/** Give it the task's id as `key`: a row that gets another task doesn't take over its editor. */
export function ListTaskCell({ cell, numeric = false, children }: ListTaskCellProps) {
  const { field, value, save } = cell
  if (field.type === 'checkbox') {
    return <CheckboxCell field={field} value={typeof value === 'boolean' ? value : null} onChange={save} />
  }
  return (
    <EditedCell cell={cell} numeric={numeric}>
      {children}
    </EditedCell>
  )
}

function EditedCell({ cell, numeric, children }: ListTaskCellProps) {
  const { taskId, taskName, field, value, save } = cell
  const name = `${taskId}:${field.id}`
  const holder = useRef<HTMLDivElement>(null)
  const [editing, setEditing] = useState<{ readonly typed: TypedAhead | null } | null>(null)
  const takesFocus = useRef(false)
  useEffect(() => {
    if (editing) return () => editing.typed?.stop()
    if (!takesFocus.current) return undefined
    takesFocus.current = false
    // On the next turn, or the key that ended the edit would press the button. A quick Tab may have gone on by then.
    setTimeout(() => keyboardStillIn(holder.current) && holder.current?.querySelector('button')?.focus(), 0)
    return undefined
  }, [editing])

  function close(refocus: boolean) {
    takesFocus.current = refocus
    setEditing(null)
  }
  function open() {
    const isTyped = TYPED_FIELD_TYPES.includes(field.type) && !isProgressDisplay(field.config)
    setEditing({ typed: isTyped && holder.current ? startTypedAhead(() => close(true), holder.current) : null })
  }
  return (
    <div ref={holder} data-editing={editing ? '' : undefined}>
      {editing ? (
        <ListTaskCellEditor
          field={field}
          value={value}
          onCommit={save}
          onClose={close}
          {...(editing.typed && { takeTypedAhead: editing.typed.take })}
          fallback={children}
        />
      ) : (
        <button
          type="button"
          data-testid="list-task-cell"
          data-list-task-cell={name}
          aria-label={listTaskCellLabel(field.name, taskName)}
          data-tip="Click to edit"
          className={cx(
            'block min-h-5 w-full truncate rounded-tick -outline-offset-2 hover:text-primary any-pointer-coarse:min-h-11',
            numeric ? 'text-end' : 'text-start',
          )}
          onClick={open}
        >
          {children}
        </button>
      )}
    </div>
  )
}

function listTaskCellLabel(fieldName: string, taskName: string): string {
  return `Edit ${fieldName} of ${taskName}`
}
