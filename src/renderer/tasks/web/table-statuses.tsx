import { type ReactNode, useCallback, useMemo, useState } from 'react'
import type { TaskList, TaskStatus } from '../../../bridge/tasks/task'
import { STATUS_NAME_MAX } from '../../../bridge/tasks/task-bulk'
import { STATUS_COLOR_HEX, statusColorNameFor } from '../../../bridge/tasks/task-colors'
import {
  isCompleteStatus,
  isTerminalStatus,
  type StatusColumn,
  statusToneFor,
} from '../../../web_parts/field-cells/status-vocabulary'
import { STATUS_NAME_TOO_LONG, type StatusEditor } from '../../../web_parts/field-cells/statuses/status-editor'
import {
  type StatusPickerScope,
  StatusPickerScopeProvider,
} from '../../../web_parts/field-cells/statuses/status-picker-scope'
import { whileTaskPageChanges } from '../../../web_parts/runtime/relay/task-page-family'
import type { TableRead } from '../../../web_parts/tasks/table/table-read'
import { withSubject } from '../../shared/navigation/late-notes'
import { watchPerson } from '../../shared/navigation/watch-person'
import { closePanels } from '../../shared/overlays/overlay-stack'
import { useLatest } from '../../shared/use-latest'
import { EditStatusesDialog, type StatusesInUse } from '../statuses/edit-statuses-dialog'
import { STATUS_EDIT_COPY } from '../statuses/status-copy'
import { type StatusEditing, type StatusEditsOptions, useStatusEdits } from '../statuses/use-status-edits'

type Lists = TableRead['lists']
type Answered = Readonly<Partial<Record<string, Lists[number]['statusColumns']>>>

type TableStatusesProps = {
  readonly read: TableRead
  readonly edits: StatusEditsOptions
  /** `isOutdated`: rows may have another status than they show. */
  readonly children: (read: TableRead, isOutdated: boolean) => ReactNode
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
  const [hasMoved, setMoved] = useState(false)
  const [asked, setAsked] = useState<{ readonly listId: string; readonly inUse: StatusesInUse } | null>(null)
  const edited = shown.lists.find(({ id }) => id === asked?.listId)
  const latest = useLatest(lists)
  const latestEdits = useLatest(edits)
  const { change: send, unavailable } = useStatusEdits(edits)

  const change = useCallback(
    async (listId: string, ...request: ChangeRequest) => {
      const answer = await whileTaskPageChanges(send(listId, ...request))
      if (answer.status !== 'ok') return answer
      const before = columnsIn(latest.current, listId)
      setAnswered((all) => ({ ...all, [listId]: answer.columns.map((status) => columnOf(status, before)) }))
      if ('columns' in request[0]) setMoved(true) // Tasks of removed statuses have others now.
      return answer
    },
    [send, latest],
  )

  const scope = useMemo((): StatusPickerScope => {
    const labelIn = (listId: string, key: string) =>
      columnsIn(latest.current, listId).find((column) => column.key === key)?.label ?? key
    function ask(listId: string, key: string, inUse: StatusesInUse, hasGoneOn: boolean) {
      if (hasGoneOn) {
        return latestEdits.current.sayFailure(withSubject(STATUS_EDIT_COPY.notDeleted, labelIn(listId, key)))
      }
      closePanels() // The picker would stay behind the dialog, and take its Escape.
      setAsked({ listId, inUse })
    }
    function editorOf(listId: string): StatusEditor {
      const labelOf = (key: string) => labelIn(listId, key)
      return {
        async rename(key, typed) {
          const label = typed.trim()
          if (label === '' || label === labelOf(key)) return false
          if (label.length > STATUS_NAME_MAX) {
            latestEdits.current.sayFailure(STATUS_NAME_TOO_LONG)
            return false
          }
          const undo = { update: { key, label: labelOf(key) } }
          const answer = await change(listId, { update: { key, label } }, { say: STATUS_EDIT_COPY.renamed, undo })
          return answer.status === 'ok'
        },
        recolor: (key, color) => change(listId, { update: { key, color: statusColorNameFor(color) ?? 'default' } }),
        async remove(key) {
          const hasGoneOn = watchPerson()
          const answer = await change(listId, { remove: { key } })
          if (answer.status === 'in-use') ask(listId, key, answer.affected, hasGoneOn())
          return answer.status === 'ok'
        },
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
              const before = new Set(columnsIn(latest.current, listId).map(({ key }) => key))
              const answer = await change(listId, { add: { label, color: 'default' } })
              return answer.status === 'ok' ? answer.columns.find(({ key }) => !before.has(key))?.key : null
            },
    }
  }, [change, latest, latestEdits, unavailable])

  return (
    <StatusPickerScopeProvider scope={scope}>
      {children(shown, hasMoved)}
      {edited && asked && (
        <EditStatusesDialog
          key={edited.id}
          list={taskListOf(edited)}
          removed={asked.inUse}
          change={change}
          onClose={() => setAsked(null)}
        />
      )}
    </StatusPickerScopeProvider>
  )
}

const columnsIn = (lists: Lists, listId: string) => lists.find(({ id }) => id === listId)?.statusColumns ?? []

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
