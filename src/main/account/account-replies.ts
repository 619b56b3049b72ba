import { z } from 'zod'
import { readableList } from '../../bridge/readable-list'

/** The product API's replies about a person and their workspace. */
export const ProfileReply = z.object({
  name: z.string().nullable(),
  email: z.string(),
  avatarUrl: z.string().nullable(),
  role: z.string(),
  timezone: z.string(),
})

const MemberReply = z.looseObject({
  userId: z.string(),
  name: z.string().nullable(),
  email: z.string().nullable(),
  role: z.string().nullable(),
  avatarUrl: z.string().nullable(),
})
export const TeamReply = z.object({ members: readableList(MemberReply) })

export const WorkspaceReply = z.object({
  name: z.string(),
  url: z.string().nullable(),
  timezone: z.string(),
  weekStart: z.string().nullable(),
})

const MeterReply = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('metered'), used: z.number(), total: z.number(), estimated: z.boolean() }),
  z.object({ kind: z.literal('exempt'), used: z.number(), estimated: z.boolean() }),
  z.object({ kind: z.enum(['unlimited', 'unavailable']) }),
])
export const BillingReply = z.object({
  plan: z.object({ name: z.string() }),
  usage: MeterReply,
  seats: z.int().nullable(),
  renewsOn: z.string().nullable(),
})

const UsageTab = z.object({
  rows: z.object({ label: z.string(), detail: z.string().nullable(), credits: z.number() }).array(),
  /** The rows that the API left out. */
  rest: z.object({ count: z.int(), credits: z.number() }).optional(),
  /** Credits that belong to no row. */
  unassigned: z.object({ label: z.string(), credits: z.number() }).optional(),
})
export type UsageTab = z.infer<typeof UsageTab>
export const UsageReply = z.object({
  from: z.string(),
  to: z.string(),
  includesEstimated: z.boolean(),
  workspaceCredits: z.number(),
  scope: z.enum(['own', 'workspace']),
  ownCredits: z.number().nullable(),
  byPerson: UsageTab,
  byAgent: UsageTab,
})

export const ModelsReply = z.object({
  defaultModel: z.string(),
  isPlatformDefault: z.boolean(),
  onOwnGateway: z.boolean(),
})
