/*
 * Describes in zod the record that the cockpit layout draws, and derives the view types from it,
 * so the checks at run time and the types can't drift apart. Most cells are finished text. Where
 * the number is needed beside its text, the pair in valueSchema is used, with null for a figure
 * that isn't known. The small schemas are put together in cockpitViewSchema at the end.
 */
import { z } from 'zod'
import { COCKPIT_ASSUMPTION_KEYS } from '../model/assumptions'
import { COCKPIT_SERVICES } from '../model/cockpit-services'

/** What the cockpit layout draws. */

const valueSchema = z.object({ text: z.string(), value: z.number().nullable() })
export type CockpitValue = z.infer<typeof valueSchema>

const clientRowSchema = z.object({
  clientId: z.string(),
  name: z.string(),
  services: z.array(z.enum(COCKPIT_SERVICES)),
  retainer: z.string(),
  includedHours: z.string(),
  hours: z.string(),
  complexity: z.string(),
  /** `low` is below the target. */
  perHour: valueSchema.extend({ low: z.boolean() }),
  margin: valueSchema,
  verdict: z.string(),
  accountLead: z.string(),
})
export type CockpitClientView = z.infer<typeof clientRowSchema>

/**
 * The amount is the text to show and value the number behind it. Both have to be there, though
 * value may be null.
 */
const serviceChipSchema = z.object({
  service: z.enum(COCKPIT_SERVICES),
  amount: z.string(),
  value: z.number().nullable(),
  accounts: z.string(),
})

const adminSchema = z.object({
  name: z.string(),
  retainer: z.string(),
  hours: z.string(),
  cost: z.string(),
  value: valueSchema,
  fees: valueSchema,
})
export type CockpitAdminView = z.infer<typeof adminSchema>

const totalsSchema = z.object({
  label: z.string(),
  retainer: z.string(),
  includedHours: z.string(),
  hours: z.string(),
  perHour: valueSchema,
  margin: valueSchema,
})
export type CockpitTotalsView = z.infer<typeof totalsSchema>

/**
 * The key has to be one of the cockpit's own assumptions; any other fails the parse. The format
 * tells how the number in value is written.
 */
const assumptionSchema = z.object({
  key: z.enum(COCKPIT_ASSUMPTION_KEYS),
  group: z.string(),
  label: z.string(),
  value: z.number().nullable(),
  format: z.enum(['usd', 'hours']),
  text: z.string(),
  /** It has no value, and counts as 0 in what is worked out from it. */
  notSet: z.boolean().optional(),
})
export type CockpitAssumptionView = z.infer<typeof assumptionSchema>

/**
 * In vs, change goes with a text such as +$1,200 (+4%), new with a line that has no earlier
 * figure, and none with a line that has no figure now.
 */
const waterfallRowSchema = z.object({
  key: z.string(),
  label: z.string(),
  total: z.boolean(),
  accounts: z.string(),
  monthly: valueSchema,
  share: z.string(),
  vs: z.object({ kind: z.enum(['change', 'new', 'none']), text: z.string() }),
})
export type CockpitWaterfallRow = z.infer<typeof waterfallRowSchema>

const waterfallSchema = z.object({
  rows: z.array(waterfallRowSchema),
  /** What the revenue lines leave out. */
  note: z.string().optional(),
})
export type CockpitWaterfall = z.infer<typeof waterfallSchema>

/**
 * The waterfall may be left out; buildCockpitView returns its record without one, and
 * buildCockpitWaterfall makes it separately from two months.
 */
export const cockpitViewSchema = z.object({
  rows: z.array(clientRowSchema),
  serviceChips: z.array(serviceChipSchema),
  admin: adminSchema,
  totals: totalsSchema,
  assumptions: z.array(assumptionSchema),
  accountsText: z.string(),
  waterfall: waterfallSchema.optional(),
})
export type CockpitView = z.infer<typeof cockpitViewSchema>
