/*
 * Declares with zod the numbers that a month's figures are worked out from, where null stands for
 * a value nobody has set. The scalar schema is the base: the key type, the key guard and the label
 * table derive from it, and the exported schema extends it with two capacity tables by complexity.
 * The cockpit's own assumptions stay outside the schemas. They are a fixed list of keys, read out
 * of an open record on the month's input.
 */
import { z } from 'zod'

/**
 * A missing key parses to null and a 0 stays 0, so `parse({})` succeeds with nothing but nulls.
 * There is no coercion: the string "12" fails.
 */
const amount = z.number().nullable().default(null)

const scalarAssumptionsSchema = z.object({
  overageRatePerHour: amount,
  offshoreRatePerHour: amount,
  buildsPerMonth: amount,
  avgBuildPrice: amount,
  designHoursPerBuild: amount,
  designRatePerHour: amount,
  costPerOffshoreDev: amount,
  devsPerBuild: amount,
  projectedDesignHoursFactor: amount,
  goalBuilds: amount,
  goalDesignHours: amount,
  goalDevCostFactor: amount,
  accountsPerAccountManager: amount,
  accountsPerCroStrategist: amount,
  accountsPerRetentionStrategist: amount,
  targetOperatingMarginPct: amount,
  fixedDemandBuildAm: amount,
  fixedDemandBuildPm: amount,
  otherFixedCogs: amount,
  fixedOpex: amount,
  defaultAccountManagerCapacity: amount,
  defaultStrategistCapacity: amount,
  /** Of a client that is added on the board. */
  defaultIncludedHours: amount,
})

/** Accounts that one person can carry, by the clients' complexity. */
const capacitySchema = z.object({ 1: amount, 2: amount, 3: amount })
export type CapacityByComplexity = z.infer<typeof capacitySchema>

/**
 * `prefault` sends `{}` through the capacity schema, so a missing table becomes `{ 1: null, 2:
 * null, 3: null }`. With `default`, zod would hand out the bare `{}` without its three tiers.
 */
export const assumptionsSchema = scalarAssumptionsSchema.extend({
  accountManagerCapacity: capacitySchema.prefault({}),
  strategistCapacity: capacitySchema.prefault({}),
})
export type AgencyAssumptions = z.infer<typeof assumptionsSchema>
export type AssumptionKey = keyof z.infer<typeof scalarAssumptionsSchema>

/**
 * `hasOwn` keeps inherited names such as "toString" out. The two capacity tables are refused as
 * well, since they aren't in the scalar schema.
 */
export function isAssumptionKey(key: string): key is AssumptionKey {
  return Object.hasOwn(scalarAssumptionsSchema.shape, key)
}

type AssumptionName = { readonly group: string; readonly label: string }

/**
 * A key that is added to the scalar schema doesn't compile until it has a label here.
 * `defaultIncludedHours` is the exception: `isAssumptionKey` accepts it, but it has no entry to
 * look up.
 */
export const ASSUMPTION_LABELS: Readonly<Record<Exclude<AssumptionKey, 'defaultIncludedHours'>, AssumptionName>> = {
  overageRatePerHour: { group: 'Rates', label: 'Overage billing rate per hour' },
  offshoreRatePerHour: { group: 'Rates', label: 'Offshore overflow cost per hour' },
  buildsPerMonth: { group: 'Builds', label: 'Builds shipped per month' },
  avgBuildPrice: { group: 'Builds', label: 'Average build price' },
  designHoursPerBuild: { group: 'Builds', label: 'Design hours per build' },
  designRatePerHour: { group: 'Builds', label: 'Design cost per hour' },
  costPerOffshoreDev: { group: 'Builds', label: 'Cost per offshore developer per build' },
  devsPerBuild: { group: 'Builds', label: 'Offshore developers per build' },
  projectedDesignHoursFactor: { group: 'Build stages', label: 'Projected stage - design hours multiplier' },
  goalBuilds: { group: 'Build stages', label: 'Goal stage - builds per month' },
  goalDesignHours: { group: 'Build stages', label: 'Goal stage - design hours per build' },
  goalDevCostFactor: { group: 'Build stages', label: 'Goal stage - developer cost multiplier' },
  accountsPerAccountManager: { group: 'Targets', label: 'Accounts per account manager' },
  accountsPerCroStrategist: { group: 'Targets', label: 'Accounts per CRO strategist' },
  accountsPerRetentionStrategist: { group: 'Targets', label: 'Accounts per retention strategist' },
  targetOperatingMarginPct: { group: 'Targets', label: 'Target operating margin %' },
  fixedDemandBuildAm: { group: 'Demand', label: 'Build AM demand (FTE)' },
  fixedDemandBuildPm: { group: 'Demand', label: 'Build PM demand (FTE)' },
  otherFixedCogs: { group: 'Fixed costs', label: 'Other fixed cost of delivery per month' },
  fixedOpex: { group: 'Fixed costs', label: 'Fixed operating costs per month' },
  defaultAccountManagerCapacity: { group: 'Capacity', label: 'Account manager capacity with no clients yet' },
  defaultStrategistCapacity: { group: 'Capacity', label: 'Strategist capacity with no clients yet' },
}

/** What the cockpit layout adds. They start out without a value. */
export const COCKPIT_ASSUMPTION_KEYS = [
  'targetPerHour',
  'adminHoursPerMonth',
  'adminBillRatePerHour',
  'adminFeePerClient',
] as const
export type CockpitAssumptionKey = (typeof COCKPIT_ASSUMPTION_KEYS)[number]
export type CockpitAssumptionValues = Readonly<Record<CockpitAssumptionKey, number | null>>

export function isCockpitAssumptionKey(key: string): key is CockpitAssumptionKey {
  // `includes` on this tuple would take only the literal keys, not a plain string, hence `some`.
  return COCKPIT_ASSUMPTION_KEYS.some((known) => known === key)
}

type CockpitInput = { readonly cockpit?: { readonly assumptions: Readonly<Record<string, number | null>> } }

export function cockpitAssumptionsOf({ cockpit }: CockpitInput): CockpitAssumptionValues {
  // A month without a cockpit and a cockpit without the key both give null. `??` keeps a 0 that
  // somebody typed.
  const valueOf = (key: CockpitAssumptionKey) => cockpit?.assumptions[key] ?? null
  return {
    targetPerHour: valueOf('targetPerHour'),
    adminHoursPerMonth: valueOf('adminHoursPerMonth'),
    adminBillRatePerHour: valueOf('adminBillRatePerHour'),
    adminFeePerClient: valueOf('adminFeePerClient'),
  }
}
