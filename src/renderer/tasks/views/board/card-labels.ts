import { useMemo } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import type { ListField } from '../../../../bridge/tasks/task-fields'
import type { TaskViewData } from '../../../../bridge/tasks/task-view'
import { useInboxScope } from '../../../shared/workspace/use-inbox-scope'
import { loadedTasks } from '../../common/find-task'
import { type TasksAnswer, useTasksRead } from '../../common/use-tasks-read'

const NO_FIELDS: readonly ListField[] = []

/** The texts of a task's labels, in the order of the fields and then of its values. */
export function labelsOf(task: Task, fields: readonly ListField[]): string[] {
  return fields
    .filter(({ type, listId }) => type === 'labels' && listId === task.listId)
    .flatMap(({ id, options }) => {
      const values = task.fields[id]
      if (typeof values !== 'object') return []
      return values.flatMap((value) => options.find((option) => option.value === value)?.label ?? [])
    })
}

/** The custom fields behind the labels of a board's cards. Only lists in which a card may have labels are read. */
export function useLabelFields(userId: string, data: TaskViewData | null): readonly ListField[] {
  const readScope = useInboxScope(userId).key
  const listIds = useMemo(() => {
    const labelled = data?.view === 'board' ? loadedTasks(data).filter(mayHaveLabels) : []
    return [...new Set(labelled.flatMap(({ listId }) => listId ?? []))].sort()
  }, [data])

  const key = readScope === null || listIds.length === 0 ? null : JSON.stringify([readScope, listIds])
  const { state } = useTasksRead(key, readScope, async (): Promise<TasksAnswer<readonly ListField[]>> => {
    const answers = await Promise.all(listIds.map((listId) => vemra.tasks.listFields(listId)))
    // A list whose fields can't be read only goes without labels.
    return { status: 'ok', data: answers.flatMap((answer) => (answer.status === 'ok' ? answer.fields : [])) }
  })
  return state.status === 'ready' ? state.data : NO_FIELDS
}

const mayHaveLabels = ({ fields }: Task) => Object.values(fields).some(Array.isArray)
