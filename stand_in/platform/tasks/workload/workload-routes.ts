/*
 * Serves the workload page and stores the weekly hours that leads choose for people. The GET route
 * reads its tasks through the view scope and builds the answer with the helpers for windows and
 * undated work. The PUT route writes into a store kept by space, and the next GET of that space
 * reads the same store through `hoursIn`.
 */
import { z } from 'zod'
import { WORKLOAD_CAPACITY_CHOICES, WORKLOAD_V3_WEEKS } from '../../../../src/bridge/tasks/workload'
import { PEOPLE } from '../../company/people'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { hasRole, peopleOf, TASKS, withPlace } from '../task-access'
import { listJson } from '../task-json'
import { spaceOf } from '../task-model'
import { withScope } from '../views/view-scope'
import { tasksInWindow, undatedWork, workloadTaskJson, workloadWindow } from './workload-data'

const { maren, noor, idris, lucia, tomasz, aiko, priya, samuel } = PEOPLE

/** Weekly hours as another tool keeps them. */
const SYNCED_HOURS = { [idris.id]: 30, [lucia.id]: 28, [tomasz.id]: 32, [aiko.id]: 6, [samuel.id]: 24 }
/** Those that somebody chose at the start. They count before the synced ones. */
const CHOSEN_HOURS = { [maren.id]: 12, [noor.id]: 16, [priya.id]: 24, [lucia.id]: 24 }

/**
 * Only the offered choices pass, so any other number is refused before the handler runs.
 */
const capacitySchema = z.object({ userId: z.string(), weeklyHours: z.literal(WORKLOAD_CAPACITY_CHOICES) })

/** Chosen weekly hours by user id, for each space. */
const chosenHours = defineStore(() => new Map<string, Record<string, number>>())

/** Who does how much in which week. Quiet Schools still has the earlier page, for one week. */
export function workloadRoutes(state: PlatformState): ProductRoute[] {
  const agents = [state.company.manager, ...state.company.agents]
  // The starting hours stand in for a space as a whole until its first write.
  const hoursIn = (spaceId: string) => chosenHours(state).get(spaceId) ?? CHOSEN_HOURS
  return [
    {
      method: 'GET',
      path: `${TASKS}/views/workload`,
      answer: withScope(state, ({ request, place, lists, tasksOf }) => {
        const { workspace, role, query } = request
        // One workspace gets a window of a single week and an answer without the planner's extra
        // values.
        const redesign = workspace.id !== state.company.workspaces.quietSchools.id
        const window = workloadWindow(state, query.get('weekStart'), redesign ? WORKLOAD_V3_WEEKS : 1)
        // All tasks of the place, whatever their dates. The window is applied only to `tasks`
        // below, so the undated work and `editableTaskIds` also cover tasks outside it.
        const tasks = lists.flatMap(tasksOf)
        const undated = undatedWork(tasks)
        const taskJson = (task: (typeof tasks)[number]) => workloadTaskJson(state, task)
        const planner = {
          undatedTasks: undated.listed.map(taskJson),
          undatedCount: undated.count,
          storedCapacityHoursByUserId: hoursIn(spaceOf(place).id),
          capacityOrigin: 'harvest',
        }
        // A place without visible lists has null as its workload, which differs from lists that
        // hold no tasks. Spreading `redesign && planner` adds nothing when `redesign` is false.
        return json({
          redesign,
          window,
          workload:
            lists.length === 0
              ? null
              : {
                  tasks: tasksInWindow(tasks, window).map(taskJson),
                  weeklyCapacityHoursByUserId: SYNCED_HOURS,
                  ...(redesign && planner),
                },
          lists: lists.map((list) => listJson(request, list)),
          members: peopleOf(state, workspace, place),
          agents: role === 'guest' ? [] : agents.map(({ id, name }) => ({ id, label: name })),
          canEditCapacity: hasRole(request, spaceOf(place), 'lead'),
          editableTaskIds: tasks.filter(({ list }) => hasRole(request, list, 'member')).map(({ id }) => id),
        })
      }),
    },
    {
      method: 'PUT',
      path: `${TASKS}/spaces/:id/workload/capacity`,
      answer: withBody(capacitySchema, ({ body, params, ...caller }) =>
        withPlace(state, caller, { kind: 'space', id: params.id, needs: 'lead' }, (space) => {
          // Being a lead isn't enough: the hours must be for somebody who belongs to this space.
          if (!peopleOf(state, caller.workspace, space).some(({ userId }) => userId === body.userId)) {
            return refuse(400, 'invalid_user')
          }
          // Copies the present hours into a new object, so the first write in a space keeps the
          // starting hours of everyone else and leaves the shared `CHOSEN_HOURS` untouched for
          // other spaces.
          chosenHours(state).set(space.id, { ...hoursIn(space.id), [body.userId]: body.weeklyHours })
          return json({ ok: true })
        }),
      ),
    },
  ]
}
