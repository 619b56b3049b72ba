import type { BriefPlace, BriefRecord } from '../../../bridge/tasks/brief'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { briefSavesSettled, keptBriefsReady } from '../../shared/kept-text/kept-saves'
import { useReloadOnWebRequest } from '../../shared/web/web-signals'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { type TasksAnswer, useTasksRead } from '../common/use-tasks-read'

export function briefPlaceOf({ spaceId, folderId, listId }: TaskScope): BriefPlace {
  if (listId) return { kind: 'list', placeId: listId }
  return folderId ? { kind: 'folder', placeId: folderId } : { kind: 'space', placeId: spaceId }
}

/** Never from a cache: an editor that opened on an old text would meet a conflict at its first save. */
export function useTaskBrief(userId: string, place: BriefPlace) {
  const scopeKey = useInboxScope(userId).key
  const key = scopeKey && JSON.stringify([scopeKey, place.kind, place.placeId])
  const read = useTasksRead(key, key, () => readBrief(place))
  useReloadOnWebRequest(read.retry)
  return read
}

export async function canReadBrief(place: BriefPlace): Promise<boolean> {
  try {
    return (await vemra.tasks.brief(place)).status === 'ok'
  } catch (error) {
    console.error('tasks.brief_newer_failed', error)
    return false
  }
}

async function readBrief(place: BriefPlace): Promise<TasksAnswer<BriefRecord>> {
  // The save of an editor that has just left must land first.
  await Promise.all([keptBriefsReady(), briefSavesSettled(place)])
  const answer = await vemra.tasks.brief(place)
  return answer.status === 'ok' ? { status: 'ok', data: answer.brief } : answer
}
