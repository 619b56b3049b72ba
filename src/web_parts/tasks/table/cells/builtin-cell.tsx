/*
 * Draws a row's cell for one of the fixed columns, as a field editor wired to the Table's saves.
 * builtinCell decides whether the cell can be edited, contentOf picks the editor for the column,
 * and the result goes into a frame or a read-only provider. An edit comes back through the
 * editor's onCommit as a patch, which input.commit gets with the row's id and the column's key.
 * Only editable cells have the frame, whose marks the search for a neighbouring cell looks for, so
 * stepping passes over the others.
 */
import type { ReactNode } from 'react'
import { RowReadOnlyProvider, TaskRowV9Provider } from '../../../field-cells/row-look'
import { isTerminalStatus, type StatusColumns } from '../../../field-cells/status-vocabulary'
import { UNASSIGNED_LABEL, XeluAssigneeEditor } from '../../../field-cells/task-assignee-cell'
import { DueDateEditor, XeluDueText } from '../../../field-cells/task-due-cell'
import { XeluPriorityPill, XeluStatusPill } from '../../../field-cells/task-pills'
import { TitleEditor } from '../../../field-cells/task-title-cell'
import type { IssueRow } from '../../saves/issue-row'
import { NO_VALUE, type TableColumnsInput } from './cell-input'
import { EstimateCell, estimateText } from './estimate-cell'
import { TableCellFrame } from './table-cell-frame'

const ID_LETTERS = 8

export type BuiltinKey = 'title' | 'status' | 'assignee' | 'due_date' | 'priority' | 'estimate'

/** A cell of the columns that every Table has. */
export function builtinCell(key: BuiltinKey, label: string, input: TableColumnsInput, row: IssueRow): ReactNode {
  // A relabelled row loses only its status editor here; its other fixed columns still follow
  // canEdit.
  const isEditable = input.canEdit(row.id) && !(key === 'status' && input.isRelabelled(row.id))
  const content = contentOf(key, input, row, isEditable)
  if (!isEditable) return <RowReadOnlyProvider readOnly>{content}</RowReadOnlyProvider>
  return (
    <TableCellFrame
      rowId={row.id}
      columnKey={key}
      label={`${label}, ${row.title}`}
      align={key === 'estimate' ? 'right' : 'left'}
    >
      {content}
    </TableCellFrame>
  )
}

/**
 * Title, due date and estimate choose what to draw by isEditable. Status, assignee and priority
 * ignore it, and learn that they are read-only from the provider that builtinCell puts around
 * them.
 */
function contentOf(key: BuiltinKey, input: TableColumnsInput, row: IssueRow, isEditable: boolean): ReactNode {
  // The promise is dropped, so these editors aren't told when a commit resolves false.
  const save = (patch: Parameters<TableColumnsInput['commit']>[1]) => void input.commit(row.id, patch, key)
  switch (key) {
    case 'title':
      return (
        <TitleEditor
          task={row}
          clickToRename={isEditable}
          onOpen={() => input.onOpenTask(row)}
          onCommit={(title) => save({ title })}
        />
      )
    case 'status':
      return (
        <XeluStatusPill
          task={row}
          statusColumns={input.statusColumnsFor(row)}
          onCommit={(status) => save({ status })}
        />
      )
    case 'assignee':
      // The assignee editor builds its own patch, so it gets save itself, where the other editors
      // hand over one value to be wrapped.
      return <Assignee input={input} row={row} onCommit={save} />
    case 'priority':
      return (
        <TaskRowV9Provider>
          <XeluPriorityPill task={row} onCommit={(priority) => save({ priority })} />
        </TaskRowV9Provider>
      )
    case 'due_date': {
      const statusColumns = input.statusColumnsFor(row)
      if (!isEditable) return <ReadOnlyDue task={row} statusColumns={statusColumns} />
      return <DueDateEditor task={row} statusColumns={statusColumns} onCommit={(dueDate) => save({ dueDate })} />
    }
    case 'estimate':
      return isEditable ? (
        <EstimateCell task={row} onCommit={(timeEstimateMs) => save({ timeEstimateMs })} />
      ) : (
        <span className="text-secondary">{estimateText(row.timeEstimateMs) ?? NO_VALUE}</span>
      )
  }
}

type AssigneeProps = {
  readonly input: TableColumnsInput
  readonly row: IssueRow
  readonly onCommit: Parameters<typeof XeluAssigneeEditor>[0]['onCommit']
}

function Assignee({ input, row, onCommit }: AssigneeProps) {
  const name = resolveAssigneeName(row, input.userNamesById, input.agentNamesById)
  // Without an assignee the editor still gets the unassigned label, but no text is drawn beside
  // it.
  const hasAssignee = row.assigneeUserId !== null || row.assigneeAgentId !== null
  return (
    <span className="flex min-w-0 items-center gap-2">
      <XeluAssigneeEditor
        task={row}
        displayName={name}
        userOptions={input.userOptions}
        agentOptions={input.agentOptions}
        onCommit={onCommit}
      />
      {hasAssignee && (
        <span aria-hidden dir="auto" data-tip-cut className="truncate text-secondary">
          {name}
        </span>
      )}
    </span>
  )
}

type AssigneeIds = Pick<IssueRow, 'assigneeUserId' | 'assigneeAgentId'>
type NamesById = Readonly<Record<string, string>>

/**
 * A user wins over an agent when both ids are set. An empty name counts as missing because of ||,
 * so user "3f9a1c2e77b0" without a name is shown as "User · 3f9a1c2e".
 */
function resolveAssigneeName({ assigneeUserId, assigneeAgentId }: AssigneeIds, users: NamesById, agents: NamesById) {
  if (assigneeUserId !== null) return users[assigneeUserId] || `User · ${assigneeUserId.slice(0, ID_LETTERS)}`
  if (assigneeAgentId !== null) return agents[assigneeAgentId] || `Agent · ${assigneeAgentId.slice(0, ID_LETTERS)}`
  return UNASSIGNED_LABEL
}

type ReadOnlyDueProps = { readonly task: Pick<IssueRow, 'dueDate' | 'status'>; readonly statusColumns: StatusColumns }

/**
 * Whether the date counts as finished depends on the status columns of the row's own list, so the
 * same status key can give another result in another list.
 */
function ReadOnlyDue({ task: { dueDate, status }, statusColumns }: ReadOnlyDueProps) {
  if (dueDate === null) return <span className="text-muted">{NO_VALUE}</span>
  return <XeluDueText iso={dueDate} finished={isTerminalStatus(status, statusColumns)} />
}
