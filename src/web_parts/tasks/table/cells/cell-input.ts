import type { PersonOption } from '../../../field-cells/person-picker'
import type { StatusColumn } from '../../../field-cells/status-vocabulary'
import type { IssueRow } from '../../saves/issue-row'
import type { TaskPatch } from '../../saves/task-patch'
import type { TableField } from '../table-read'

export const NO_VALUE = '—'

/** What the cells are made from. A change of any member renders all of them again. */
export type TableColumnsInput = {
  /** Resolves false when nothing was saved. */
  readonly commit: (taskId: string, patch: TaskPatch, columnKey: string) => Promise<boolean>
  readonly canEdit: (taskId: string) => boolean
  readonly isRelabelled: (taskId: string) => boolean
  /** Of the row's list. */
  readonly statusColumnsFor: (row: IssueRow) => readonly StatusColumn[]
  readonly userNamesById: Readonly<Record<string, string>>
  readonly agentNamesById: Readonly<Record<string, string>>
  readonly userOptions: readonly PersonOption[]
  readonly agentOptions: readonly PersonOption[]
  readonly customFields: readonly TableField[]
  readonly onOpenTask: (row: IssueRow) => void
}
