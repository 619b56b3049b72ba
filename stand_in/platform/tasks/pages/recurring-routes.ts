import { z } from 'zod'
import { ruleText } from '../../../../src/bridge/tasks/rule-text'
import { DAY_MS } from '../../../../src/bridge/time/time-units'
import type { Workspace } from '../../company/create-company'
import { stableId } from '../../company/stable-id'
import { json, type ProductRoute, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { extrasStore } from '../conversation/task-extras'
import { localDay } from '../local-day'
import { canSee, NOT_ALLOWED, NOT_FOUND, TASKS } from '../task-access'
import { type StoredTask, spaceOf } from '../task-model'
import { taskStore } from '../task-store'
import { repeatDays } from '../views/repeat-days'
import { CADENCES, type Cadence, nextRun } from './next-run'

type Schedule = {
  readonly id: string
  readonly agentId: string
  readonly agentName: string
  readonly description: string
  readonly timezone: string
  readonly hour: number
  readonly isManager: boolean
  cadence: Cadence
  isActive: boolean
}

const SEEDS: Readonly<Record<string, Pick<Schedule, 'description' | 'timezone' | 'hour' | 'cadence' | 'isActive'>>> = {
  Vemra: {
    description: 'Looks through every space for late tasks and tells their owners in the morning.',
    ...{ timezone: 'Europe/Copenhagen', hour: 8, cadence: 'daily', isActive: true },
  },
  Minutes: {
    description: 'Writes up the calls of the last hour and files them with their clients.',
    ...{ timezone: 'Europe/Copenhagen', hour: 9, cadence: 'hourly', isActive: true },
  },
  Survey: {
    description: 'Compares the new site measurements from the Tokyo office with the models.',
    ...{ timezone: 'Asia/Tokyo', hour: 9, cadence: 'weekly', isActive: true },
  },
  Tender: {
    description: 'Reads the calls for tender that were published overnight.',
    ...{ timezone: 'America/New_York', hour: 6, cadence: 'daily', isActive: false },
  },
  'Follow-up': {
    description: 'Asks quiet clients how their rooms sound by now.',
    ...{ timezone: 'Asia/Kolkata', hour: 10, cadence: 'monthly', isActive: true },
  },
}

const scheduleStore = defineStore(() => new Map<string, readonly Schedule[]>())

/** The tasks that repeat, and when the agents run. Guests see no agents. */
export function recurringRoutes(state: PlatformState): ProductRoute[] {
  function schedulesOf({ id }: Workspace): readonly Schedule[] {
    const { manager, agents } = state.company
    const schedules =
      scheduleStore(state).get(id) ??
      [manager, ...agents].flatMap((agent): Schedule[] => {
        const seed = SEEDS[agent.name]
        const own = { agentId: agent.id, agentName: agent.name, isManager: agent === manager }
        return seed ? [{ ...seed, ...own, id: stableId('schedule', `${id}/${agent.name}`) }] : []
      })
    scheduleStore(state).set(id, schedules)
    return schedules
  }

  const nextRunOf = ({ cadence, hour, timezone }: Schedule) => nextRun(cadence, hour, timezone, state.now())

  function scheduleJson(schedule: Schedule) {
    const { id, agentId, agentName, description, timezone, cadence, isActive, isManager } = schedule
    return {
      ...{ id, agentId, agentName, description, isManager },
      ...(!isManager && { agentAvatar: { id: agentId, name: agentName } }),
      status: isActive ? 'active' : 'paused',
      schedule: { cadence, timezone },
      nextRunAt: nextRunOf(schedule),
    }
  }

  function taskJson(task: StoredTask) {
    const { repeat } = extrasStore(state).of(task)
    if (!repeat) return []
    const today = localDay(state.now())
    const { id, title, key, status, list, dueDay } = task
    const aYearOn = new Date(state.now() + 366 * DAY_MS).toISOString().slice(0, 10)
    const nextDay = dueDay && (dueDay >= today ? dueDay : repeatDays(repeat, dueDay, today, aYearOn)[0])
    return {
      ...{ id, title, key, status },
      href: `/spaces/${spaceOf(list).id}/lists/${list.id}?task=${id}`,
      cadenceLabel: ruleText(repeat),
      dueDate: nextDay ? `${nextDay}T00:00:00.000Z` : null,
    }
  }

  return [
    {
      method: 'GET',
      path: `${TASKS}/recurring-tasks`,
      answer(caller) {
        const store = taskStore(state, caller.workspace)
        const tasks = [...store.tasks.values()].filter(({ list }) => canSee(caller, list, store))
        const schedules = caller.role === 'guest' ? [] : schedulesOf(caller.workspace)
        const recurring = { workspaceTasks: tasks.flatMap(taskJson), agentSchedules: schedules.map(scheduleJson) }
        return json({ recurring })
      },
    },
    {
      method: 'PATCH',
      path: `${TASKS}/inbox/recurring-tasks/:id`,
      answer: withBody(z.object({ cadence: z.enum(CADENCES) }), ({ body, params, workspace, role }) => {
        const schedule = schedulesOf(workspace).find(({ id }) => id === params.id)
        if (!schedule || role === 'guest') return NOT_FOUND
        schedule.cadence = body.cadence
        return json({ nextRunAt: nextRunOf(schedule), timezone: schedule.timezone })
      }),
    },
    {
      method: 'POST',
      path: `${TASKS}/agents/:id/status`,
      answer: withBody(z.object({ action: z.enum(['pause', 'resume']) }), ({ body, params, workspace, role }) => {
        const schedule = schedulesOf(workspace).find(({ agentId }) => agentId === params.id)
        if (!schedule || role === 'guest') return NOT_FOUND
        if (schedule.isManager) return NOT_ALLOWED
        schedule.isActive = body.action === 'resume'
        return json({ status: schedule.isActive ? 'active' : 'paused' })
      }),
    },
  ]
}
