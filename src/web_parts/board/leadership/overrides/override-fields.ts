/*
 * Decides which cells of the board can be changed and what each takes. One table holds a schema
 * for every entity and field, and the same field schemas make up the schemas of added rows, so an
 * edit and an addition meet the same limits. A change passes two steps: its address is checked
 * first, then its value is read with the schema found there. Assumptions share one schema, so
 * limits that depend on their key come last. Refusals are returned as text for the reader, not
 * thrown.
 */
import { type ZodType, z } from 'zod'
import { PRODUCTION_PANELS, ROSTER_ROLES, SERVICE_MIXES } from '../model/agency-input'
import { isAssumptionKey, isCockpitAssumptionKey } from '../model/assumptions'
import { VERDICTS } from '../model/cockpit-services'
import type { OverrideEntity, OverrideTarget } from './leadership-override'
import {
  isAddedOverrideKey,
  isPersonKey,
  isProductionOverrideKey,
  isRosterOverrideKey,
  isZelnorRosterOverrideKey,
  KEY_MAX,
} from './override-keys'

export const TEXT_MAX = 200
/** How much of its forecast commissions a Zelnor Budget board counts, in percent. */
export const ZELNOR_COMMISSIONS_SCALE_KEY = 'zelnorCommissionsScalePct'
export const ZELNOR_COMMISSIONS_SCALE_DEFAULT = 100
const ZELNOR_COMMISSIONS_SCALE_MAX = 200

/**
 * Zero and fractions pass, so 2.5 hours is a valid count.
 */
const count = z.number('It has to be a number.').min(0, "It can't be negative.")
const percent = count.max(100, 'It can be at most 100%.')
/**
 * Trims before it measures, so blanks at the ends don't count towards the limit.
 */
const text = z.string('It has to be text.').trim().max(TEXT_MAX, `It can have at most ${TEXT_MAX} characters.`)
/**
 * A name of blanks alone is refused too, as nothing is left of it after the trim.
 */
const name = text.min(1, "It can't be empty.")
const nobodyOrName = name.nullable()

const clientFields = {
  name,
  mix: z.enum(SERVICE_MIXES, 'Pick one of the service mixes.'),
  complexity: z.literal([1, 2, 3], 'It has to be 1, 2 or 3.'),
  retainerPerMonth: count,
  accountManager: nobodyOrName,
  croStrategist: nobodyOrName,
  coStrategist: nobodyOrName,
  retentionStrategist: nobodyOrName,
  includedHours: count,
  actualHours: count,
  services: text,
  verdict2027: z.enum(VERDICTS, 'Pick one of the verdicts.'),
}
const rosterFields = {
  person: name,
  role: z.enum(ROSTER_ROLES, 'Pick one of the roles.'),
  accountsPlanned: count,
  salaryPerMonth: count,
}
const productionFields = { person: name, demandHours: count, capacityHours: count }
const leadershipFields = {
  person: name,
  role: text,
  pctOnDelivery: percent,
  pctOnRunningBusiness: percent,
  hourlyRate: count,
}

/** What a row that is added on the board brings with it. */
export const addedClientSchema = z
  .object(clientFields)
  .partial({ coStrategist: true, actualHours: true, services: true, verdict2027: true })
export const addedRosterRowSchema = z.object(rosterFields)
/**
 * `panel` comes with the addition alone. It isn't among the fields of the table below, so a
 * production row can't change its panel afterwards.
 */
export const addedProductionRowSchema = z.object({ panel: z.enum(PRODUCTION_PANELS), ...productionFields })
export const addedLeadershipRowSchema = z.object(leadershipFields)

/**
 * `false` is refused, so a stored removal can't say that the row is still there.
 */
const removed = z.literal(true)

/** Everything that the board can change, with what it takes. */
export const LEADERSHIP_OVERRIDE_FIELDS: Readonly<Record<OverrideEntity, Readonly<Record<string, ZodType>>>> = {
  client: { ...clientFields, added: addedClientSchema, removed },
  roster: { ...rosterFields, added: addedRosterRowSchema, removed },
  production: { ...productionFields, added: addedProductionRowSchema, removed },
  leadership: { ...leadershipFields, added: addedLeadershipRowSchema, removed },
  assumption: { value: z.number('It has to be a number.') },
}

/** Why a cell can't carry a change, or `null`. */
export function targetProblem({ entity, key, field }: OverrideTarget): string | null {
  // Asks for own properties, because a plain object also answers to inherited names such as
  // `toString`. The entity has to pass before the next line looks it up.
  if (!Object.hasOwn(LEADERSHIP_OVERRIDE_FIELDS, entity)) return `${entity} is not something the board can change.`
  if (!Object.hasOwn(LEADERSHIP_OVERRIDE_FIELDS[entity], field)) return `${entity} has no field ${field}.`
  if (entity === 'assumption') {
    const isKnown = isAssumptionKey(key) || isCockpitAssumptionKey(key) || key === ZELNOR_COMMISSIONS_SCALE_KEY
    return isKnown ? null : `${key} is not an assumption the board can change.`
  }
  // Has to come before the checks below: the key of an added row names no role, panel or person,
  // and it may carry `added` as well as ordinary fields.
  if (isAddedOverrideKey(key)) return null
  if (field === 'added') return 'Only a row added on the board can carry an addition.'
  if (entity === 'client') {
    // Unlike a person key, a client id keeps its capitals. What counts is its length and that no
    // blanks surround it.
    const isClientId = key.length >= 1 && key.length <= KEY_MAX && key === key.trim()
    return isClientId ? null : `${key} is not a client id.`
  }
  if (entity === 'production') {
    return isProductionOverrideKey(key) ? null : `${key} is not <panel>:<person key> for production.`
  }
  if (entity === 'roster') {
    // Takes `account_manager:noor haddad` as well as `zelnor:noor haddad`, the form for a row
    // without a role.
    const isRosterKey = isRosterOverrideKey(key) || isZelnorRosterOverrideKey(key)
    return isRosterKey ? null : `${key} is not <role>:<person key> for the roster.`
  }
  return isPersonKey(key) ? null : `${key} is not a person key (trimmed, lower case).`
}

export type ParsedOverrideValue =
  { readonly ok: true; readonly value: unknown } | { readonly ok: false; readonly error: string }

/**
 * The value to store is the one returned, not the one passed in: a client name ' Hall ' comes back
 * as 'Hall'.
 */
export function parseOverrideValue(target: OverrideTarget, value: unknown): ParsedOverrideValue {
  const problem = targetProblem(target)
  if (problem) return { ok: false, error: problem }
  const { entity, key, field } = target
  const schema = LEADERSHIP_OVERRIDE_FIELDS[entity][field]
  if (!schema) return { ok: false, error: `${entity} has no field ${field}.` }
  const read = schema.safeParse(value)
  // Reports the first issue alone, even when an added row has several.
  if (!read.success) return { ok: false, error: `${entity} ${field}: ${read.error.issues[0]?.message ?? ''}` }
  const error = entity === 'assumption' && typeof read.data === 'number' ? assumptionProblem(key, read.data) : null
  return error ? { ok: false, error } : { ok: true, value: read.data }
}

/**
 * The limits differ at their ends: a target margin of 99.9 passes and 100 doesn't, while a
 * commissions scale of exactly 200 still passes. Zero is fine for both.
 */
function assumptionProblem(key: string, value: number): string | null {
  if (value < 0) return `${key} can't be negative.`
  if (key === 'targetOperatingMarginPct' && value >= 100) return 'The target operating margin must be below 100%.'
  if (key === ZELNOR_COMMISSIONS_SCALE_KEY && value > ZELNOR_COMMISSIONS_SCALE_MAX) {
    return `The commissions scale can be at most ${ZELNOR_COMMISSIONS_SCALE_MAX}%.`
  }
  return null
}
