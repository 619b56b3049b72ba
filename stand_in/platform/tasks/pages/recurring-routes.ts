/*
 * Lists the repeating tasks a caller can see, next to the schedules of the agents, and lets
 * members change a schedule's cadence or pause an agent. Tasks come from the task store and their
 * repeat rule from the extras store; schedules come from agentSchedules and are changed in place.
 * The next day of a task and the next run of an agent are worked out at each request from the
 * platform's clock.
 */
import { z } from 'zod'
import { ruleText } from '../../../../src/bridge/tasks/rule-text'
import { DAY_MS } from '../../../../src/bridge/time/time-units'
import type { Workspace } from '../../company/create-company'
import { json, type ProductRoute, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { extrasStore } from '../conversation/task-extras'
import { localDay } from '../local-day'
import { canSee, NOT_ALLOWED, NOT_FOUND, TASKS } from '../task-access'
import { type StoredTask, spaceOf } from '../task-model'
import { taskStore } from '../task-store'
import { repeatDays } from '../views/repeat-days'
import { type AgentSchedule, agentSchedules } from './agent-schedules'
import { CADENCES, nextRun } from './next-run'

/** The tasks that repeat, and when the agents run. Guests see no agents. */
export function recurringRoutes(state: PlatformState): ProductRoute[] {
  const schedulesOf = (workspace: Workspace) => agentSchedules(state, workspace)
  const nextRunOf = ({ cadence, hour, timezone }: AgentSchedule) => nextRun(cadence, hour, timezone, state.now())

  function scheduleJson(schedule: AgentSchedule) {
    const { id, agentId, agentName, description, timezone, cadence, isActive, isManager } = schedule
    return {
      ...{ id, agentId, agentName, description, isManager },
      ...(!isManager && { agentAvatar: { id: agentId, name: agentName } }),
      status: isActive ? 'active' : 'paused',
      schedule: { cadence, timezone },
      nextRunAt: nextRunOf(schedule),
    }
  }

  // Gives an array so that flatMap can drop the tasks without a repeat rule.
  function taskJson(task: StoredTask) {
    const { repeat } = extrasStore(state).of(task)
    if (!repeat) return []
    const today = localDay(state.now())
    const { id, title, key, status, list, dueDay } = task
    // 366 days cover a full year even across a leap day: from 2023-06-01 they reach 2024-06-01.
    const aYearOn = new Date(state.now() + 366 * DAY_MS).toISOString().slice(0, 10)
    // Days are compared as text, which works for year-month-day. A due day of today or later
    // stands; a past one gives way to the first repeat from today on. Without a due day, or
    // without a repeat within the year, the date is null.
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
        // A guest still gets the tasks, with an empty list of schedules.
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
        // A guest gets the same answer as for an unknown id, so the answer doesn't tell that the
        // schedule exists.
        if (!schedule || role === 'guest') return NOT_FOUND
        schedule.cadence = body.cadence
        return json({ nextRunAt: nextRunOf(schedule), timezone: schedule.timezone })
      }),
    },
    {
      method: 'POST',
      path: `${TASKS}/agents/:id/status`,
      answer: withBody(z.object({ action: z.enum(['pause', 'resume']) }), ({ body, params, workspace, role }) => {
        // The path holds the id of the agent here, while the cadence route above takes the id of
        // the schedule.
        const schedule = schedulesOf(workspace).find(({ agentId }) => agentId === params.id)
        if (!schedule || role === 'guest') return NOT_FOUND
        // The manager can't be paused or resumed, though its cadence can be changed.
        if (schedule.isManager) return NOT_ALLOWED
        schedule.isActive = body.action === 'resume'
        return json({ status: schedule.isActive ? 'active' : 'paused' })
      }),
    },
  ]
}
