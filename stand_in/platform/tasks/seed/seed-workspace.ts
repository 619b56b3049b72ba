/*
 * Fills the in-memory store of one workspace from constant seeds. It walks down from spaces to
 * folders, lists, tasks and subtasks, and adds a parent before its children, because a child's id
 * is derived from the parent's id. The helpers inside `seedWorkspace` share the one `store`
 * through their closure. Once the tree is complete, `seedDetails` and `seedLaunchDelays` run over
 * it; the latter finds its tasks by title, so it has to come after them.
 */
import { spaceLetter, type TaskRole } from '../../../../src/bridge/tasks/space-tree'
import { SWATCH_HEX } from '../../../../src/bridge/tasks/task-colors'
import { HOUR_MS } from '../../../../src/bridge/time/time-units'
import type { Workspace } from '../../company/create-company'
import { PEOPLE } from '../../company/people'
import { stableId } from '../../company/stable-id'
import type { PlatformState } from '../../state'
import { localDay } from '../local-day'
import {
  addFolder,
  addList,
  addSpace,
  addTask,
  type Folder,
  folderlessOf,
  type Guest,
  type List,
  type StoredTask,
  type WorkspaceTasks,
} from '../task-model'
import { type ListSeed, type MemberSeeds, QUIET_SCHOOLS_SPACES, type SpaceSeed, TIDEWELL_SPACES } from './place-seeds'
import { seedDetails } from './seed-details'
import { seedLaunchDelays } from './seed-launch-plan'
import { seatTask, TASK_SEEDS, type TaskSeed } from './task-seeds'

/**
 * Used when `options.tasks` is left out; a 0 there is kept and gives an empty long list.
 */
const LONG_LIST_TASKS = 300
/**
 * Seeds name people by their key in `PEOPLE`, such as 'idris', and not by id.
 */
const PEOPLE_BY_KEY = new Map(Object.entries(PEOPLE))

/** Ids follow from names, so they are the same at every start. */
export function seedWorkspace(state: PlatformState, workspace: Workspace): WorkspaceTasks {
  const { company, startedAt, options } = state
  // Keeps just the capitals A to Z, so a workspace called "Quiet Schools" gets "QS".
  const keyPrefix = workspace.name.replace(/[^A-Z]/g, '')
  const store: WorkspaceTasks = {
    spaces: [],
    folders: [],
    lists: [],
    tasks: new Map(),
    keyPrefix,
    lastTaskNumber: 0,
    lastPosition: 0,
  }
  // Tests for undefined and not for falsiness, because 0 is a real value here and means today.
  const day = (fromToday?: number) => (fromToday === undefined ? null : localDay(startedAt, fromToday))

  function seedSpace({ folders = [], lists = [], archivedDaysAgo, ...seed }: SpaceSeed) {
    // A space archived 3 days ago gets 23:30 UTC of that day. Zero counts as not archived.
    const space = addSpace(store, {
      ...placeFields(workspace.id, seed),
      icon: spaceLetter(seed.name),
      isPrivate: seed.isPrivate ?? false,
      defaultRole: seed.defaultRole ?? 'member',
      archivedAt: archivedDaysAgo ? `${day(-archivedDaysAgo)}T23:30:00.000Z` : null,
    })
    for (const folderSeed of folders) {
      const fields = placeFields(space.id, folderSeed)
      // A folder named like one of the company's clients takes that client's id, and the ids of
      // its lists then follow from it.
      const id = company.clients.find(({ name }) => name === folderSeed.name)?.id ?? fields.id
      const folder = addFolder(store, { ...fields, id, space, isClosed: folderSeed.isClosed ?? false })
      for (const list of folderSeed.lists) seedList(folder, list)
    }
    // Lists outside a folder still need one as their parent, which `folderlessOf` supplies for the
    // space.
    for (const list of lists) seedList(folderlessOf(store, space), list)
  }

  function seedList(folder: Folder, seed: ListSeed) {
    const list = addList(store, { ...placeFields(folder.id, seed), folder, guests: seed.hasGuests ? seedGuests() : [] })
    // Copied, so that a later change to the list's statuses can't reach the shared seed.
    if (seed.statuses) list.statuses = [...seed.statuses]
    const generated = Array.from({ length: seed.isLong ? (options.tasks ?? LONG_LIST_TASKS) : 0 }, (_, at) =>
      seatTask(at),
    )
    for (const task of seed.tasks ? TASK_SEEDS[seed.tasks] : generated) seedTask(list, null, task)
  }

  function seedTask(list: List, parentId: string | null, seed: TaskSeed) {
    // Two siblings with the same title would get the same id, so titles must differ under one
    // parent.
    const id = stableId('task', `${parentId ?? list.id}/${seed.title}`)
    addTask(store, {
      id,
      title: seed.title,
      list,
      parentId,
      ...(seed.status && { status: seed.status }),
      priority: seed.priority ?? 'none',
      assignee: assigneeOf(seed.who),
      startDay: day(seed.start),
      dueDay: day(seed.due),
      estimateMs: seed.hours ? seed.hours * HOUR_MS : null,
      milestone: seed.milestone ?? false,
      pictureIds: Array.from({ length: seed.pictures ?? 0 }, (_, at) => stableId('task-picture', `${id}/${at}`)),
    })
    // Subtasks stay in the same list and take this task's id as their parent.
    for (const subtask of seed.subtasks ?? []) seedTask(list, id, subtask)
  }

  /** Nobody for somebody who isn't in this workspace. */
  function assigneeOf(who = ''): StoredTask['assignee'] {
    // Agents are matched by name before people are matched by key, so an agent wins if both fit.
    const agent = company.agents.find(({ name }) => name === who)
    if (agent) return { type: 'agent', id: agent.id }
    const person = PEOPLE_BY_KEY.get(who)
    const isMember = person && company.membershipsOf(person).some((member) => member.workspace.id === workspace.id)
    return isMember ? { type: 'user', id: person.id } : null
  }

  for (const space of spaceSeeds(state, workspace)) seedSpace(space)
  seedDetails(store, startedAt)
  seedLaunchDelays(store, startedAt)
  return store
}

function spaceSeeds({ company, options }: PlatformState, { id }: Workspace): readonly SpaceSeed[] {
  if (id === company.workspaces.quietSchools.id) return QUIET_SCHOOLS_SPACES
  if (id !== company.workspaces.tidewell.id) return []
  if (!options.lists) return TIDEWELL_SPACES
  // With `options.lists` at 3 this adds a space with "Room 1" to "Room 3", all without tasks.
  const lists = Array.from({ length: options.lists }, (_, at) => ({ name: `Room ${at + 1}` }))
  return [...TIDEWELL_SPACES, { name: 'Rooms', lists }]
}

function placeFields(parentId: string, { name, swatch, members }: Pick<ListSeed, 'name' | 'swatch' | 'members'>) {
  return {
    id: stableId('place', `${parentId}/${name}`),
    name,
    color: swatch ? SWATCH_HEX[swatch] : null,
    members: membersOf(members),
  }
}

function membersOf(seeds: MemberSeeds = {}): Map<string, TaskRole> {
  // A key that isn't in `PEOPLE` is kept and used as the user id itself.
  return new Map(Object.entries(seeds).map(([key, role]) => [PEOPLE_BY_KEY.get(key)?.id ?? key, role]))
}

function seedGuests(): Guest[] {
  // Without a name the user id is null too, which makes the guest a pending one.
  const guest = (email: string, name: string | null) => ({
    id: stableId('invitation', email),
    email,
    name,
    userId: name && stableId('guest', email),
  })
  return [guest('sunniva@harbour-hall.example.com', 'Sunniva Lie'), guest('stage@harbour-hall.example.com', null)]
}
