/*
 * Holds the zod schemas against which the account routes' replies are validated before the
 * settings use them. Fields in `orNull` may be absent: the settings' tests parse replies without
 * them. The field names are the API's own, and the settings rename some, such as `timezone`, when
 * they build their answers.
 */
import { z } from 'zod'
import { orNull } from '../../bridge/or-null'
import { readableList } from '../../bridge/readable-list'

/** The product API's replies about a person and their workspace. */
export const ProfileReply = z.object({
  name: orNull(z.string()),
  email: z.string(),
  avatarUrl: orNull(z.string()),
  role: z.string(),
  timezone: z.string(),
})

/**
 * A loose object keeps keys that it doesn't list, whereas the plain objects here strip them.
 */
const MemberReply = z.looseObject({
  userId: z.string(),
  name: orNull(z.string()),
  email: orNull(z.string()),
  role: orNull(z.string()),
  avatarUrl: orNull(z.string()),
})
export const TeamReply = z.object({ members: readableList(MemberReply) })

export const WorkspaceReply = z.object({
  name: z.string(),
  url: orNull(z.string()),
  timezone: z.string(),
  weekStart: orNull(z.string()),
})

/**
 * `kind` decides which numbers exist: only a metered plan has a `total`, and an unlimited or
 * unavailable one has no numbers, so readers must check `kind` first.
 */
const MeterReply = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('metered'), used: z.number(), total: z.number(), estimated: z.boolean() }),
  z.object({ kind: z.literal('exempt'), used: z.number(), estimated: z.boolean() }),
  z.object({ kind: z.enum(['unlimited', 'unavailable']) }),
])
export const BillingReply = z.object({
  plan: z.object({ name: z.string() }),
  usage: MeterReply,
  seats: orNull(z.int()),
  renewsOn: orNull(z.string()),
})

/**
 * `nullish` accepts a missing key as well as null, so a tab with nothing but `rows` is valid.
 */
const UsageTab = z.object({
  rows: z.object({ label: z.string(), detail: orNull(z.string()), credits: z.number() }).array(),
  /** The rows that the API left out. */
  rest: z.object({ count: z.int(), credits: z.number() }).nullish(),
  /** Credits that belong to no row. */
  unassigned: z.object({ label: z.string(), credits: z.number() }).nullish(),
})
/**
 * The type may share the schema's name because TypeScript keeps types and values apart. Only the
 * type is exported.
 */
export type UsageTab = z.infer<typeof UsageTab>
export const UsageReply = z.object({
  from: z.string(),
  to: z.string(),
  includesEstimated: z.boolean(),
  workspaceCredits: z.number(),
  scope: z.enum(['own', 'workspace']),
  ownCredits: orNull(z.number()),
  byPerson: UsageTab,
  byAgent: UsageTab,
})

export const ModelsReply = z.object({
  defaultModel: z.string(),
  isPlatformDefault: z.boolean(),
  onOwnGateway: z.boolean(),
})
