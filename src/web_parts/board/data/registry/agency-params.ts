/*
 * Describes with zod which params each agency source takes, building the schemas from shared
 * pieces for sheet ids, months, notes and lists of names. Most schemas check each param by itself.
 * The leadership board also checks params against each other, since its figures can be asked for
 * by capacity_app, by a budget sheet or by a plain spreadsheet.
 */
import { z } from 'zod'
import { MAX_DATASET_CELL_CHARS } from '../datasets/dataset-limits'

/** What can be asked of an agency's sheets. */

const MAX_SPREADSHEET_ID_CHARS = 120
const ZELNOR_MAX_EXCLUDED_PEOPLE = 50
const ZELNOR_MAX_EXCLUDED_NAME_CHARS = 80
const MAX_EXCLUDED_PEOPLE = 50
const MAX_EXCLUDED_NAME_CHARS = 80

const LEADERSHIP_MODEL_TABLES = [
  'headline',
  'clients',
  'team_roster',
  'cost_margin_lines',
  'assumptions',
  'leadership_time',
  'role_demand_supply',
] as const
const ZELNOR_BUDGET_TABLES = ['monthly', 'month_summary', 'clients', 'commissions'] as const
const ZELNOR_BUDGET_ROSTER_TABLES = ['roster', 'roster_excluded', 'roster_totals'] as const
const ZELNOR_BUDGET_LINE_NAMES = ['commissions_paid', 'active_build_projects'] as const

/**
 * Trimming comes before the length checks, so "  " is refused as empty, and " sheet-1 " is parsed
 * to "sheet-1".
 */
const spreadsheetId = z.string().trim().min(1).max(MAX_SPREADSHEET_ID_CHARS)
const month = z.string().regex(/^\d{4}-(0[1-9]|1[0-2])$/, 'month is YYYY-MM, like 2026-09')
const basisNote = z.string().trim().min(1).max(MAX_DATASET_CELL_CHARS)

/** A name of punctuation alone would match nobody, and leave nobody out. */
const excludedPeople = (maxPeople: number, maxChars: number) =>
  z
    .array(
      z
        .string()
        .trim()
        .min(1)
        .max(maxChars)
        .regex(/[\p{L}\p{N}]/u, 'a name holds at least one letter or digit'),
    )
    .max(maxPeople)

/** Params that aren't named here are kept. */
export const leadershipModelParamsSchema = z.looseObject({
  spreadsheet_id: spreadsheetId,
  table: z.enum(LEADERSHIP_MODEL_TABLES),
  month: month.optional(),
})

const NOT_WITH_CAPACITY_APP = [
  'spreadsheet_id',
  'zelnor_spreadsheet_id',
  'zelnor_excluded_people',
  'zelnor_basis_note',
  'month',
] as const
const ONLY_WITH_BUDGET_SHEET = ['zelnor_excluded_people', 'zelnor_basis_note'] as const

/**
 * Every param is optional here, since which ones are needed depends on the others. capacity_app
 * takes only true: to turn it off, leave it out, as false is refused.
 */
export const agencyLeadershipBoardParamsSchema = z
  .strictObject({
    spreadsheet_id: spreadsheetId.optional(),
    month: month.optional(),
    zelnor_spreadsheet_id: spreadsheetId.optional(),
    zelnor_excluded_people: excludedPeople(ZELNOR_MAX_EXCLUDED_PEOPLE, ZELNOR_MAX_EXCLUDED_NAME_CHARS).optional(),
    zelnor_basis_note: basisNote.optional(),
    capacity_app: z.literal(true).optional(),
  })
  .superRefine((params, context) => {
    const refuse = (param: keyof typeof params, message: string) =>
      context.addIssue({ code: 'custom', path: [param], message })
    if (params.capacity_app) {
      for (const param of NOT_WITH_CAPACITY_APP) {
        // Presence is what counts, so even an empty list of excluded people is refused beside
        // capacity_app.
        if (params[param] !== undefined) refuse(param, `${param} cannot be set with capacity_app`)
      }
      // Without this return, capacity_app on its own would go on to be refused for its missing
      // spreadsheet_id.
      return
    }
    // A budget sheet stands in for spreadsheet_id and permits the params that depend on it, so
    // nothing is left to check.
    if (params.zelnor_spreadsheet_id !== undefined) return
    if (params.spreadsheet_id === undefined) {
      refuse('spreadsheet_id', 'spreadsheet_id is required without zelnor_spreadsheet_id')
    }
    // Runs also after a missing spreadsheet_id was reported: a basis note on its own gets both
    // messages.
    for (const param of ONLY_WITH_BUDGET_SHEET) {
      if (params[param] !== undefined) refuse(param, `${param} needs zelnor_spreadsheet_id`)
    }
  })

export const zelnorBudgetParamsSchema = z.strictObject({
  spreadsheet_id: spreadsheetId,
  table: z.enum(ZELNOR_BUDGET_TABLES),
})

export const zelnorBudgetMarginParamsSchema = z.strictObject({
  spreadsheet_id: spreadsheetId,
  basis_note: basisNote.optional(),
})

/**
 * The list of excluded people may be left out or empty, as only its upper length is limited.
 */
export const zelnorBudgetRosterParamsSchema = z.strictObject({
  spreadsheet_id: spreadsheetId,
  table: z.enum(ZELNOR_BUDGET_ROSTER_TABLES),
  excluded_people: excludedPeople(MAX_EXCLUDED_PEOPLE, MAX_EXCLUDED_NAME_CHARS).optional(),
})

export const zelnorBudgetLineParamsSchema = z.strictObject({
  spreadsheet_id: spreadsheetId,
  line: z.enum(ZELNOR_BUDGET_LINE_NAMES),
})
