import { useCallback, useState } from 'react'
import type { NewTask } from '../../../bridge/tasks/task-change'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { useLatest } from '../../shared/use-latest'
import { loadedTasks } from '../common/find-task'
import { useAddOnce } from '../common/use-add-once'
import { logged, type THROWN } from '../edits/save-failure'
import type { TaskViewRead } from './use-task-view'

type CreateAnswer = Awaited<ReturnType<typeof vemra.tasks.create>> | typeof THROWN

/** Sends a new task. One that may have arrived without an answer isn't made again if it is found in the view. */
export type CreateOnce = (task: NewTask, send: () => Promise<CreateAnswer>) => Promise<CreateAnswer>

/** `shown` is the view with its further pages. A task that lies behind those isn't found: the person is told to check. */
export function useCreateOnce(read: Pick<TaskViewRead, 'key' | 'request'>, shown: TaskViewData | null): CreateOnce {
  const { addOnce } = useAddOnce()
  /** Those made here, which the view may not show yet. */
  const [ownIds] = useState(() => new Set<string>())
  const latest = useLatest({ ...read, shown, addOnce })

  return useCallback(
    async (task, send) => {
      const { key, request, shown, addOnce } = latest.current
      // While another place is being read, nobody knows what is there already.
      if (!request || !shown || !isOf(shown, request)) return send()
      const answer = await addOnce({
        content: JSON.stringify([key, task]),
        knownIds: () => new Set([...ownIds, ...loadedTasks(shown).map(({ id }) => id)]),
        send,
        async findNew(knownIds) {
          const now = await vemra.tasks.view(request).catch(logged('tasks.added_unread'))
          if (now.status !== 'ok') return null
          const isIt = ({ id, listId, title }: { id: string; listId: string | null; title: string }) =>
            !knownIds.has(id) && listId === task.listId && title === task.title
          return loadedTasks(now.data).filter(isIt)
        },
      })
      const outcome = answer.status === 'arrived' ? ({ status: 'ok', task: answer.found } as const) : answer
      if (outcome.status === 'ok') ownIds.add(outcome.task.id)
      return outcome
    },
    [latest, ownIds],
  )
}

function isOf({ view, scope }: TaskViewData, request: NonNullable<TaskViewRead['request']>): boolean {
  const { spaceId, folderId, listId } = request
  return view === request.view && scope.spaceId === spaceId && scope.folderId === folderId && scope.listId === listId
}
