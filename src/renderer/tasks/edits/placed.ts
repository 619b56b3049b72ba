import type { Task, TaskStatus } from '../../../bridge/tasks/task'
import type { NeighbourPlace } from '../../../bridge/tasks/task-change'
import type { TaskViewData } from '../../../bridge/tasks/task-view'

/** Where moved tasks show until a read has them there. A null list or status stays as it is; a null `at` is last. */
export type TaskPlacement = {
  /** In the order in which they are to stand. */
  readonly ids: readonly string[]
  readonly listId: string | null
  readonly status: TaskStatus | null
  readonly at: NeighbourPlace | null
}

type Group = { readonly tasks: readonly Task[] }

export const anchorOf = (at: NeighbourPlace) => ('beforeId' in at ? at.beforeId : at.afterId)

/** The list or the board with a placement laid over it. A section or column that it doesn't touch stays the same record. */
export function placed(data: TaskViewData, placement: TaskPlacement): TaskViewData {
  if (data.view === 'list') {
    const { listId } = placement
    // A task may stand in further lists beside its own.
    const sections = placedIn(data.sections, placement, ({ list, tasks }, { id }) =>
      listId === null ? tasks.some((task) => task.id === id) : list.id === listId,
    )
    return { ...data, sections }
  }
  if (data.view !== 'board') return data
  const columns = placedIn(data.columns, placement, (column, task) => task.status.key === column.status.key)
  return {
    ...data,
    columns: columns.map((column, index) => {
      const gained = column.tasks.length - (data.columns[index]?.tasks.length ?? 0)
      return gained === 0 ? column : { ...column, total: Math.max(0, column.total + gained) }
    }),
  }
}

function placedIn<Some extends Group>(
  groups: readonly Some[],
  { ids, listId, status, at }: TaskPlacement,
  belongs: (group: Some, task: Task) => boolean,
): Some[] {
  const byId = new Map(groups.flatMap(({ tasks }) => tasks.map((task) => [task.id, task])))
  const moving = ids
    .flatMap((id) => byId.get(id) ?? [])
    .map((task) => ({ ...task, listId: listId ?? task.listId, status: status ?? task.status }))
  const movingIds = new Set(ids)
  return groups.map((group) => {
    const staying = group.tasks.filter(({ id }) => !movingIds.has(id))
    const arriving = moving.filter((task) => belongs(group, task))
    const isUntouched = staying.length === group.tasks.length && arriving.length === 0
    return isUntouched ? group : { ...group, tasks: inserted(staying, arriving, at) }
  })
}

/** Without a place, or with one whose task isn't among `staying`, the moving tasks go last. */
export function inserted<Item extends { readonly id: string }>(
  staying: readonly Item[],
  moving: readonly Item[],
  at: NeighbourPlace | null,
): Item[] {
  const anchorAt = at ? staying.findIndex(({ id }) => id === anchorOf(at)) : -1
  if (!at || anchorAt < 0) return [...staying, ...moving]
  return staying.toSpliced('beforeId' in at ? anchorAt : anchorAt + 1, 0, ...moving)
}
