// The records of the task store. They refer to each other directly, and routes change them in place.
import type { TaskRole } from '../../../src/bridge/tasks/space-tree'
import type { TaskPriority } from '../../../src/bridge/tasks/task'
import type { ChangeOrigin } from '../../../src/bridge/tasks/task-detail'
import type { FieldType } from '../../../src/bridge/tasks/task-fields'
import { stableId } from '../company/stable-id'

type PlaceFields = {
  readonly id: string
  name: string
  color: string | null
  /** Who was added here, by user id. `task-access.ts` says who else gets in. */
  readonly members: Map<string, TaskRole>
}

export type Space = PlaceFields & {
  readonly kind: 'space'
  icon: string | null
  isPrivate: boolean
  /** The role of those in the workspace who weren't added. */
  defaultRole: TaskRole
  archivedAt: string | null
}

export type Folder = PlaceFields & {
  readonly kind: 'folder'
  space: Space
  /** Each space has one such folder, which holds the lists that lie directly in it. */
  readonly folderless: boolean
  /** Open only to its own members. */
  isClosed: boolean
  isDeleted: boolean
}

export type List = PlaceFields & {
  readonly kind: 'list'
  folder: Folder
  icon: string | null
  isArchived: boolean
  statuses: Status[]
  guests: Guest[]
  fields: Field[]
}

export type Place = Space | Folder | List

export type Status = {
  readonly key: string
  readonly label: string
  readonly color: string
  readonly category: 'open' | 'active' | 'done' | 'cancelled'
}

/** An invitation to a list. It has a `userId` once it was taken up. */
export type Guest = {
  readonly id: string
  readonly email: string
  readonly userId: string | null
  readonly name: string | null
}

/** A custom field of a list. */
export type Field = {
  readonly id: string
  readonly name: string
  readonly type: FieldType
  readonly config: {
    readonly options?: readonly { readonly value: string; readonly label: string; readonly color?: string }[]
    readonly maxLength?: number
    readonly min?: number
    readonly max?: number
    readonly precision?: number
    readonly display?: 'progress'
    readonly currency?: string
    readonly linear?: boolean
  }
}

export type TimeEntry = {
  readonly id: string
  durationMs: number
  readonly startedAt: string
  description: string | null
  readonly userName: string
  readonly synced: boolean
}

/** What a write can change of a task, and an undo put back. `fields` holds only the fields that it names. */
export type TaskValues = Partial<
  Pick<
    StoredTask,
    | 'title'
    | 'description'
    | 'status'
    | 'priority'
    | 'assignee'
    | 'dueDay'
    | 'startDay'
    | 'estimateMs'
    | 'fields'
    | 'timelineColor'
  >
>

/** One write of a task. */
export type Change = {
  readonly id: string
  readonly at: number
  readonly actorName: string
  readonly origin: ChangeOrigin
  /** What the history shows. */
  readonly text: { readonly field: string; readonly before: string | null; readonly after: string | null }
  /** Null for what can't be undone: an add, a move, tracked time. */
  readonly values: { readonly before: TaskValues; readonly after: TaskValues } | null
  /** The id of the change that this one undid. */
  readonly undoes: string | null
}

export type StoredTask = {
  readonly id: string
  readonly key: string
  title: string
  description: string
  list: List
  parentId: string | null
  /** The key of one of its list's statuses. */
  status: string
  priority: TaskPriority
  assignee: { readonly type: 'user' | 'agent'; readonly id: string } | null
  dueDay: string | null
  startDay: string | null
  estimateMs: number | null
  /** One order for the list and the board, lowest first. */
  position: number
  /** By field id. */
  fields: Record<string, unknown>
  milestone: boolean
  timelineColor: string | null
  pictureIds: string[]
  /** The lists that it was added to, beside its home. */
  otherLists: List[]
  /** Newest first. */
  timeEntries: TimeEntry[]
  /** Oldest first. */
  readonly changes: Change[]
}

/** One workspace's places and tasks. Siblings stand in the order of these arrays. */
export type WorkspaceTasks = {
  readonly spaces: Space[]
  readonly folders: Folder[]
  readonly lists: List[]
  readonly tasks: Map<string, StoredTask>
  readonly keyPrefix: string
  lastTaskNumber: number
  /** No task has a higher position. */
  lastPosition: number
}

const DEFAULT_STATUSES: readonly Status[] = [
  { key: 'open', label: 'To do', color: '#71717a', category: 'open' },
  { key: 'in_progress', label: 'In progress', color: '#f59e0b', category: 'active' },
  { key: 'needs_revision', label: 'Needs revision', color: '#dc2626', category: 'active' },
  { key: 'done', label: 'Done', color: '#10b981', category: 'done' },
  { key: 'cancelled', label: 'Cancelled', color: '#ef4444', category: 'cancelled' },
]

type Given<Record, Required extends keyof Record> = Pick<Record, Required> & Partial<Record>

export function addSpace(store: WorkspaceTasks, given: Given<Space, 'id' | 'name'>): Space {
  const space: Space = {
    kind: 'space',
    color: null,
    members: new Map(),
    icon: null,
    isPrivate: false,
    defaultRole: 'member',
    archivedAt: null,
    ...given,
  }
  store.spaces.push(space)
  return space
}

export function addFolder(store: WorkspaceTasks, given: Given<Folder, 'id' | 'name' | 'space'>): Folder {
  const folder: Folder = {
    kind: 'folder',
    color: null,
    members: new Map(),
    folderless: false,
    isClosed: false,
    isDeleted: false,
    ...given,
  }
  store.folders.push(folder)
  return folder
}

export function addList(store: WorkspaceTasks, given: Given<List, 'id' | 'name' | 'folder'>): List {
  const list: List = {
    kind: 'list',
    color: null,
    members: new Map(),
    icon: null,
    isArchived: false,
    statuses: [...DEFAULT_STATUSES],
    guests: [],
    fields: [],
    ...given,
  }
  store.lists.push(list)
  return list
}

/** Puts the task last, in its list's first status. */
export function addTask(store: WorkspaceTasks, given: Given<StoredTask, 'id' | 'title' | 'list'>): StoredTask {
  store.lastTaskNumber += 1
  store.lastPosition += 1
  const task: StoredTask = {
    key: `${store.keyPrefix}-${store.lastTaskNumber}`,
    description: '',
    parentId: null,
    status: given.list.statuses[0]?.key ?? 'open',
    priority: 'none',
    assignee: null,
    dueDay: null,
    startDay: null,
    estimateMs: null,
    position: store.lastPosition,
    fields: {},
    milestone: false,
    timelineColor: null,
    pictureIds: [],
    otherLists: [],
    timeEntries: [],
    changes: [],
    ...given,
  }
  store.tasks.set(task.id, task)
  return task
}

/** The holder of a space's own lists, made with the first of them. */
export function folderlessOf(store: WorkspaceTasks, space: Space): Folder {
  const existing = store.folders.find((folder) => folder.space === space && folder.folderless)
  return existing ?? addFolder(store, { id: stableId('folderless', space.id), name: '', space, folderless: true })
}

export function statusOf({ list, status }: StoredTask): Status {
  return list.statuses.find(({ key }) => key === status) ?? { key: status, label: status, color: '', category: 'open' }
}

/** A list's own statuses count as the usual one of their category. */
export function usualStatusOf(task: StoredTask): 'open' | 'in_progress' | 'needs_revision' | 'done' | 'cancelled' {
  const { key, category } = statusOf(task)
  if (category !== 'active') return category
  return key === 'needs_revision' ? key : 'in_progress'
}

export function spaceOf(place: Place): Space {
  if (place.kind === 'list') return place.folder.space
  return place.kind === 'folder' ? place.space : place
}
