// Everything under the column heads is one flat sequence of items of fixed heights, so nothing is ever measured.
import type { Task, TaskStatus } from '../../../../bridge/tasks/task'
import type { ListSection } from '../../../../bridge/tasks/task-view'
import type { TaskGroup } from './group-tasks'
import type { SubtaskTree } from './use-subtask-tree'

const SIZES = { section: 56, note: 32, group: 36, add: 36, failure: 36, subtasks: 32, more: 36 }
const ROW_SIZES = { comfortable: 40, compact: 32 }
/** A row this deep no longer offers its subtasks. */
const DEPTH_MAX = 6

export type ListSectionShape = {
  readonly section: ListSection
  /** Without the hidden statuses, and sorted. */
  readonly groups: readonly TaskGroup[]
  readonly open: boolean
  readonly folded: ReadonlySet<string>
  /** The key of the status group whose quick add is open. */
  readonly addingStatus: string | null
  /** Says that a filter has met only the loaded tasks. */
  readonly note: boolean
}

/** `groupIndex` is -1 outside the groups. */
type Position = { readonly sectionIndex: number; readonly groupIndex: number }

/** `key` is the same from one read to the next, and `size` is the height in pixels. */
export type ListItem = Position & { readonly key: string; readonly size: number } & (
    | { readonly kind: 'section' | 'note' | 'more' }
    | { readonly kind: 'group'; readonly group: TaskGroup; readonly open: boolean }
    | { readonly kind: 'add'; readonly status?: TaskStatus }
    | {
        readonly kind: 'row'
        readonly task: Task
        readonly depth: number
        /** The parent's title. */
        readonly subtaskOf: string | undefined
        /** Undefined for a row that has no subtasks to show. */
        readonly expanded: boolean | undefined
      }
    | { readonly kind: 'failure'; readonly task: Task }
    | { readonly kind: 'subtasks'; readonly parent: Task; readonly depth: number; readonly state: 'loading' | 'failed' }
  )

type ItemOptions = {
  readonly compact: boolean
  /** The ids of the tasks that have a failure to show. */
  readonly failed: Pick<ReadonlySet<string>, 'has'>
  readonly tree: Pick<SubtaskTree, 'isOpen' | 'levelOf'>
}

export function listItems(shapes: readonly ListSectionShape[], options: ItemOptions): ListItem[] {
  return shapes.flatMap((shape, sectionIndex) => sectionItems(shape, sectionIndex, options))
}

function sectionItems(
  shape: ListSectionShape,
  sectionIndex: number,
  { compact, failed, tree }: ItemOptions,
): ListItem[] {
  const { section } = shape
  const listId = section.list.id
  const rowSize = ROW_SIZES[compact ? 'compact' : 'comfortable']
  const items: ListItem[] = []

  function addLine(kind: 'section' | 'note' | 'add' | 'more') {
    items.push({ kind, key: `${kind}:${listId}`, size: SIZES[kind], sectionIndex, groupIndex: -1 })
  }

  function addGroup(group: TaskGroup, groupIndex: number) {
    const at = { sectionIndex, groupIndex }
    const open = !shape.folded.has(group.key)
    if (group.mark)
      items.push({ ...at, kind: 'group', key: `group:${listId}:${group.key}`, size: SIZES.group, group, open })
    if (!open) return
    if (group.mark?.kind === 'status' && group.key === shape.addingStatus) {
      items.push({ ...at, kind: 'add', key: `add:${listId}:${group.key}`, size: SIZES.add, status: group.mark.status })
    }
    for (const task of group.tasks) addRow(task, groupIndex, `row:${listId}`, [])
  }

  /** `ancestors` begins with the outermost. */
  function addRow(task: Task, groupIndex: number, parentKey: string, ancestors: readonly Task[]) {
    const key = `${parentKey}:${task.id}`
    const depth = ancestors.length
    const expanded = task.subtasks && depth < DEPTH_MAX ? tree.isOpen(task, depth) : undefined
    const subtaskOf = ancestors.at(-1)?.title
    items.push({ kind: 'row', key, size: rowSize, sectionIndex, groupIndex, task, depth, subtaskOf, expanded })
    if (failed.has(task.id))
      items.push({ kind: 'failure', key: `failure:${key}`, size: SIZES.failure, sectionIndex, groupIndex, task })
    if (!expanded) return

    const level = tree.levelOf(task, section)
    if (level.status !== 'ready') {
      const note = { parent: task, depth: depth + 1, state: level.status }
      items.push({ kind: 'subtasks', key: `subtasks:${key}`, size: SIZES.subtasks, sectionIndex, groupIndex, ...note })
      return
    }
    const path = [...ancestors, task]
    // A loop in the data must not nest without end.
    for (const child of level.tasks) if (!path.some(({ id }) => id === child.id)) addRow(child, groupIndex, key, path)
  }

  addLine('section')
  if (!shape.open) return items
  if (shape.note) addLine('note')
  shape.groups.forEach(addGroup)
  addLine('add')
  if (section.nextCursor !== null) addLine('more')
  return items
}

/** Cuts entries into runs of neighbours that lie in the same section, or in the same group. */
export function runsOf<Entry extends { readonly item: Position }>(entries: readonly Entry[], by: 'section' | 'group') {
  const runs: (Position & { readonly entries: Entry[] })[] = []
  for (const entry of entries) {
    const { sectionIndex, groupIndex } = entry.item
    const last = runs.at(-1)
    if (last?.sectionIndex === sectionIndex && (by === 'section' || last.groupIndex === groupIndex))
      last.entries.push(entry)
    else runs.push({ sectionIndex, groupIndex, entries: [entry] })
  }
  return runs
}
