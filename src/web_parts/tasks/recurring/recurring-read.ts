import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'

const text = z.string()

const workspaceTask = z.object({
  id: text,
  /** The row leads there. */
  href: text.optional().catch(undefined),
  title: text,
  key: text,
  /** How often it repeats, in words. */
  cadenceLabel: text,
  /** Empty when none is set. */
  dueDate: text.nullable().catch(null),
  /** Its status key. */
  status: text,
})

const agentSchedule = z.object({
  id: text,
  agentId: text,
  agentName: text,
  agentAvatar: z
    .object({
      customAvatarUrl: text.nullish(),
      id: text.nullish(),
      slug: text.nullish(),
      name: text.nullish(),
    })
    .optional()
    .catch(undefined),
  description: text.catch(''),
  /** "active" while the agent runs. Any other word means that it is paused. */
  status: text,
  schedule: z.object({ cadence: text, timezone: text.optional().catch(undefined) }),
  nextRunAt: text.catch(''),
  /** The workspace's manager agent, which can't be paused. */
  isManager: z.boolean().catch(false),
})

const readSchema = z.object({
  recurring: z.object({ workspaceTasks: readableList(workspaceTask), agentSchedules: readableList(agentSchedule) }),
})

export type RecurringWorkspaceTask = Readonly<z.infer<typeof workspaceTask>>
export type AgentSchedule = Readonly<z.infer<typeof agentSchedule>>
export type RecurringRead = Readonly<z.infer<typeof readSchema>['recurring']>

/** Null for a body that can't be read. */
export function recurringOf(body: unknown): RecurringRead | null {
  return readSchema.safeParse(body).data?.recurring ?? null
}
