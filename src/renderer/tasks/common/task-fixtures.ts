// Small records for the tests and the gallery.
import type { SpaceTree, TreeFolder, TreeSpace } from '../../../bridge/tasks/space-tree'
import type { Task, TaskList, TaskStatus } from '../../../bridge/tasks/task'
import type { ListSection, ListViewData } from '../../../bridge/tasks/task-view'

export const OPEN: TaskStatus = { key: 'open', label: 'To do', tone: 'gray', closed: false, done: false, color: null }
export const DONE: TaskStatus = { key: 'done', label: 'Done', tone: 'green', closed: true, done: true, color: null }
export const HALL: TaskList = {
  id: 'Hall',
  name: 'Hall',
  folderId: 'Harbour',
  folderName: 'Harbour',
  statuses: [OPEN, DONE],
  canAdd: true,
}

export function taskFixture(id: string, fields: Partial<Task> = {}): Task {
  return {
    id,
    key: id,
    title: id,
    listId: 'Hall',
    parentId: null,
    status: OPEN,
    priority: 'none',
    canDelete: true,
    canEdit: true,
    assignee: null,
    dueDay: null,
    startDay: null,
    estimateMs: null,
    subtasks: null,
    pictureCount: 0,
    picture: null,
    position: 0,
    fields: {},
    milestone: false,
    timelineColor: null,
    ...fields,
  }
}

/**
 * Each place's id is its name.
 *
 *     Projects: Harbour (Hall, Seats), Ostrava (Rooms), Museum (), and its own lists Tenders and Misc
 *     Handbook, view only: Guides (), and its own list Week
 */
export const TREE_FIXTURE: SpaceTree = [
  space('Projects', 'lead', [
    folder('Harbour', 'lead', ['Hall', 'Seats']),
    folder('Ostrava', 'member', ['Rooms']),
    folder('Museum', 'lead', []),
    folder('projects-own', null, ['Tenders', 'Misc']),
  ]),
  space('Handbook', 'viewer', [folder('Guides', 'viewer', []), folder('handbook-own', null, ['Week'])]),
]

function space(id: string, role: string, folders: readonly TreeFolder[]): TreeSpace {
  return { id, name: id, letter: id.charAt(0), tone: null, swatch: null, role, folders }
}

function folder(id: string, role: string | null, listIds: readonly string[]): TreeFolder {
  const lists = listIds.map((listId) => ({ id: listId, name: listId, icon: null, tone: null }))
  return { id, name: id, row: role !== null, tone: null, swatch: null, role, lists }
}

/** What the calendar and the timeline of Hall share. Tasks without any day are the unscheduled ones. */
export function daysDataFixture(today: string, tasks: readonly Task[]) {
  const { scope, lists, members } = listDataFixture({})
  const undated = tasks.filter(({ startDay, dueDay }) => !startDay && !dueDay)
  return {
    ...{ scope, lists, members },
    window: { from: today, to: today, today },
    tasks: tasks.filter((task) => !undated.includes(task)),
    unscheduled: { total: undated.length, tasks: undated },
  }
}

/** The list view of Hall. */
export function listDataFixture(section: Partial<ListSection>): ListViewData {
  return {
    view: 'list',
    scope: { spaceId: 'Projects', folderId: null, listId: HALL.id },
    lists: [HALL],
    members: [],
    sections: [{ list: HALL, tasks: [], nextCursor: null, ...section }],
    fields: [],
    filter: { offered: false, conditions: [], fields: [] },
  }
}
