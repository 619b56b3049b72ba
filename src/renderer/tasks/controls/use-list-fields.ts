import type { ListField } from '../../../bridge/tasks/task-fields'
import type { ListViewData } from '../../../bridge/tasks/task-view'
import { createKeptReads } from '../../shared/reads/create-kept-reads'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { type TasksAnswer, type TasksReadState, useRetryWith, useTasksRead } from '../common/use-tasks-read'
import { FIELD_COPY } from './view-copy'

const NO_DETAILS: readonly ListField[] = []
const listFields = () => createKeptReads<readonly ListField[]>()

export type NewFieldOffer =
  { readonly offered: true; readonly listId: string } | { readonly offered: false; readonly reason: string }

/**
 * The types and options of a list's custom fields. `listId` is null for a folder or a space. A failed read is
 * retried with each new `viewFields`, the fields as a read of the view names them.
 */
export function useListFields(userId: string, listId: string | null, viewFields?: ListViewData['fields']) {
  const readScope = useInboxScope(userId).key
  const key = readScope === null || listId === null ? null : JSON.stringify([readScope, listId, 'fields'])
  async function readFields(): Promise<TasksAnswer<readonly ListField[]>> {
    const answer = await vemra.tasks.listFields(listId ?? '')
    return answer.status === 'ok' ? { status: 'ok', data: answer.fields } : answer
  }
  const read = useTasksRead(key, key, readFields, useKeptStore(listFields))
  const { state, refresh } = read
  useRetryWith(viewFields, read)

  function newField(): NewFieldOffer {
    if (listId === null) return { offered: false, reason: FIELD_COPY.offSeveralLists }
    return state.status === 'ready'
      ? { offered: true, listId }
      : { offered: false, reason: FIELD_COPY[offReason(state)] }
  }
  return { details: state.status === 'ready' ? state.data : NO_DETAILS, refresh, newField: newField() }
}

/** Why something that needs this read is off, as a key of its copy table. */
export function offReason({ status }: TasksReadState<unknown>) {
  if (status === 'not-available') return 'offNotAvailable'
  return status === 'failed' || status === 'needs-workspace' ? 'offFailed' : 'offReading'
}
