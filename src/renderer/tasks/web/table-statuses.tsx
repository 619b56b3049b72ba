import { type ReactNode, useMemo, useState } from 'react'
import type { TaskList, TaskStatus } from '../../../bridge/tasks/task'
import { STATUS_COLOR_HEX, statusColorNameFor } from '../../../bridge/tasks/task-colors'
import {
  isCompleteStatus,
  isTerminalStatus,
  type StatusColumn,
  statusToneFor,
} from '../../../web_parts/field-cells/status-vocabulary'
import type { StatusEditor } from '../../../web_parts/field-cells/statuses/status-editor'
import {
  type StatusPickerScope,
  StatusPickerScopeProvider,
} from '../../../web_parts/field-cells/statuses/status-picker-scope'
import type { TableRead } from '../../../web_parts/tasks/table/table-read'
import { useLatest } from '../../shared/use-latest'
import { STATUS_EDIT_COPY } from '../statuses/status-copy'
import { useStatusEditing } from '../statuses/use-status-editing'
import type { StatusEditing, StatusEditsOptions } from '../statuses/use-status-edits'

type Lists = TableRead['lists']
type Answered = Readonly<Partial<Record<string, Lists[number]['statusColumns']>>>

type TableStatusesProps = {
  readonly read: TableRead
  readonly edits: StatusEditsOptions
  readonly children: (read: TableRead) => ReactNode
}

/**
 * Lets people change the statuses of a list in the pickers of its tasks. The new ones show at once in the open picker:
 * the next read of the Table waits until that closes.
 */
export function TableStatuses({ read, edits, children }: TableStatusesProps) {
  const [answered, setAnswered] = useState<Answered>({})
  const lists = useMemo(
    () => read.lists.map((list) => ({ ...list, statusColumns: answered[list.id] ?? list.statusColumns })),
    [read.lists, answered],
  )
  const shown = useMemo(() => ({ ...read, lists }), [read, lists])
  const taskLists = useMemo(() => lists.map(taskListOf), [lists])
  const { editing, dialog } = useStatusEditing(taskLists, {
    ...edits,
    refresh() {
      // Tasks may have moved to other statuses, so the next read doesn't wait until the focus has left the table.
      document.querySelector('[data-keeps-page]')?.removeAttribute('data-keeps-page')
      edits.refresh()
    },
  })
  const latest = useLatest({ lists, editing })

  const { unavailable } = editing
  const scope = useMemo((): StatusPickerScope => {
    const columnsOf = (listId: string) => latest.current.lists.find(({ id }) => id === listId)?.statusColumns ?? []

    /** Answers the new statuses, or null when nothing was changed. */
    async function change(listId: string, ...request: ChangeRequest) {
      const before = columnsOf(listId)
      const answer = await latest.current.editing.change(listId, ...request)
      if (answer.status === 'in-use') latest.current.editing.edit(listId)
      if (answer.status !== 'ok') return null
      const columns = answer.columns.map((status) => columnOf(status, before))
      setAnswered((all) => ({ ...all, [listId]: columns }))
      return columns
    }

    function editorOf(listId: string): StatusEditor {
      const labelOf = (key: string) => columnsOf(listId).find((column) => column.key === key)?.label ?? key
      return {
        rename: async (key, label) => {
          const undo = { update: { key, label: labelOf(key) } }
          return (await change(listId, { update: { key, label } }, { say: STATUS_EDIT_COPY.renamed, undo })) !== null
        },
        recolor: (key, color) => change(listId, { update: { key, color: statusColorNameFor(color) ?? 'default' } }),
        remove: async (key) => (await change(listId, { remove: { key } })) !== null,
        reorder: (order) => change(listId, { order }),
      }
    }
    return {
      quick: true,
      editIn: (listId) => (unavailable ? null : editorOf(listId)),
      createIn: (listId) =>
        unavailable
          ? null
          : async (label) => {
              const before = new Set(columnsOf(listId).map(({ key }) => key))
              const columns = await change(listId, { add: { label, color: 'default' } })
              return columns?.find(({ key }) => !before.has(key))?.key
            },
    }
  }, [latest, unavailable])

  return (
    <StatusPickerScopeProvider scope={scope}>
      {children(shown)}
      {dialog}
    </StatusPickerScopeProvider>
  )
}

type ChangeRequest = Parameters<StatusEditing['change']> extends [string, ...infer Rest] ? Rest : never

/** A colour that isn't one of ours has no name, and stays as it was. */
function columnOf({ key, label, color, closed, done }: TaskStatus, before: readonly StatusColumn[]) {
  const old = before.find((column) => column.key === key)
  const ended = done ? 'done' : 'cancelled'
  return {
    key,
    label,
    color: color ? STATUS_COLOR_HEX[color] : (old?.color ?? ''),
    category: closed ? ended : (old?.category ?? null),
  }
}

/** As the dialog for all statuses of a list takes it. */
function taskListOf({ id, name, statusColumns }: Lists[number]): TaskList {
  const statuses = statusColumns.map(({ key, label, color }) => ({
    key,
    label,
    tone: statusToneFor(key, statusColumns) ?? 'default',
    closed: isTerminalStatus(key, statusColumns),
    done: isCompleteStatus(key, statusColumns),
    color: statusColorNameFor(color),
  }))
  return { id, name, folderId: '', folderName: '', statuses, canAdd: true }
}
