import { z } from 'zod'
import { assumptionsSchema } from './assumptions'

/**
 * One month of an agency, as its planning sheet has it. Money is in dollars a month, hours are by month, percentages
 * in points. A missing figure is `null`, and is never taken for zero.
 */

export const SERVICE_MIXES = ['cro', 'retention', 'both'] as const
export type ServiceMix = (typeof SERVICE_MIXES)[number]

export const ROSTER_ROLES = [
  'account_manager',
  'cro_strategist',
  'retention_strategist',
  'build_am',
  'build_pm',
] as const
export type RosterRole = (typeof ROSTER_ROLES)[number]

export const PRODUCTION_PANELS = ['cro_ux', 'retention'] as const
export type ProductionPanel = (typeof PRODUCTION_PANELS)[number]

/** Where the rows come from, on a board that is drawn from a Zelnor Budget sheet. */
const ZELNOR_BUDGET_SOURCE = 'zelnor_budget'

const amount = z.number().nullable().default(null)
const name = z.string().nullable().default(null)

const zelnorClientSchema = z.object({
  revenueType: z.string().default(''),
  businessUnit: name,
  serviceLine: name,
  status: name,
  pricingFloor: amount,
  targetBaseMrr: amount,
  uxAddOn: amount,
  targetMrrUx: amount,
})
export type ZelnorClientDetails = z.infer<typeof zelnorClientSchema>

export const agencyClientSchema = z.object({
  clientId: z.string(),
  name: z.string(),
  mix: z.enum(SERVICE_MIXES),
  complexity: z.literal([1, 2, 3]).nullable().default(null),
  retainerPerMonth: amount,
  accountManager: name,
  croStrategist: name,
  coStrategist: name,
  retentionStrategist: name,
  includedHours: amount,
  actualHours: amount,
  /** What the client buys: "Email, SMS". */
  services: name,
  verdict2027: name,
  zelnor: zelnorClientSchema.optional(),
})
export type AgencyClient = z.infer<typeof agencyClientSchema>

export const rosterMemberSchema = z.object({
  person: z.string(),
  role: z.enum(ROSTER_ROLES).nullable().default(null),
  /** The sheet's own words for the role, until one is picked on the board. */
  roleText: z.string().optional(),
  accountsPlanned: amount,
  capacityAccounts: amount,
  actualHours: amount,
  salaryPerMonth: amount,
  listedTwice: z.literal(true).optional(),
  datesUnreadable: z.literal(true).optional(),
  /** These three are on a Zelnor Budget roster alone. Days are "2026-03-07"; without an end, the person stays. */
  growAllocationPct: z.number().nullable().optional(),
  startDate: z.string().nullable().optional(),
  endDate: z.string().nullable().optional(),
})
export type RosterMember = z.infer<typeof rosterMemberSchema>

export const productionRowSchema = z.object({
  panel: z.enum(PRODUCTION_PANELS),
  person: z.string(),
  demandHours: amount,
  capacityHours: amount,
  inHouseHoursUsed: amount,
})
export type ProductionRow = z.infer<typeof productionRowSchema>

export const leadershipRowSchema = z.object({
  person: z.string(),
  role: z.string(),
  pctOnDelivery: amount,
  pctOnRunningBusiness: amount,
  hourlyRate: amount,
})
export type LeadershipSheetRow = z.infer<typeof leadershipRowSchema>

const zelnorLeftOutTeamSchema = z.object({
  /** In full-time equivalents. `null` when it couldn't be worked out. */
  supply: z.number().nullable(),
  people: z.number(),
  unreadable: z.number(),
  unread: z.literal(true).optional(),
  problem: z.string().optional(),
})
export type ZelnorLeftOutTeam = z.infer<typeof zelnorLeftOutTeamSchema>

export const agencyModelInputSchema = z.object({
  month: z.string(),
  currency: z.string().default('USD'),
  clients: z.array(agencyClientSchema),
  roster: z.array(rosterMemberSchema),
  production: z.array(productionRowSchema),
  leadership: z.array(leadershipRowSchema),
  assumptions: assumptionsSchema,
  clientSource: z.string().optional(),
  rosterSource: z.string().optional(),
  zelnorSheetRosterTotal: z.number().nullish(),
  zelnorLeftOutTeam: zelnorLeftOutTeamSchema.optional(),
  zelnorRosterUnread: z.string().optional(),
  cockpit: z.object({ assumptions: z.record(z.string(), z.number().nullable()) }).optional(),
})
export type AgencyModelInput = z.infer<typeof agencyModelInputSchema>

export function isZelnorBudget({ clientSource }: Pick<AgencyModelInput, 'clientSource'>): boolean {
  return clientSource === ZELNOR_BUDGET_SOURCE
}

export function hasZelnorRoster({ rosterSource }: Pick<AgencyModelInput, 'rosterSource'>): boolean {
  return rosterSource === ZELNOR_BUDGET_SOURCE
}

/** People have no ids on a sheet: two rows are the same person's when their keys are equal. */
export function personKey(person: string | null | undefined): string {
  return person?.trim().toLowerCase() ?? ''
}
