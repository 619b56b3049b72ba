import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { agencyModelInputSchema } from '../model/agency-input'
import { leadershipOverrideSchema } from '../overrides/leadership-override'
import { harvestHoursSchema } from '../view/leadership-board-view'
import { zelnorBudgetFiguresSchema } from '../view/zelnor-budget'

/** What a board is worked out from. A saved board gets it too, and redraws itself while something is changed. */

const monthSourceSchema = z.object({
  month: z.string(),
  /** As the sheet has it, without the changes. */
  input: agencyModelInputSchema,
  overrides: readableList(leadershipOverrideSchema),
  /** Assumptions that the sheet doesn't hold. */
  defaulted: z.array(z.string()).optional(),
})
export type LeadershipMonthSource = z.infer<typeof monthSourceSchema>

const sourceSchema = z.object({
  current: monthSourceSchema,
  previous: monthSourceSchema.nullable().default(null),
  notices: z.array(z.string()).default([]),
  months: z.array(z.string()).optional(),
  harvest: harvestHoursSchema.optional(),
  carriedFrom: z.string().optional(),
  carriedMonths: z.array(z.string()).optional(),
  sheetRead: z.object({ at: z.string(), kept: z.boolean() }).optional(),
  /** The rows of the month before couldn't be read. */
  previousRefused: z.boolean().optional(),
  zelnorBudget: zelnorBudgetFiguresSchema.optional(),
})
export type LeadershipBoardSource = z.infer<typeof sourceSchema>

export const leadershipBoardEditingSchema = sourceSchema.extend({
  dashboardId: z.string(),
  /** The changes are stored under the sheet. */
  spreadsheetId: z.string(),
  /** Cells that were reset, with the version that did it. */
  clearedOverrides: readableList(
    leadershipOverrideSchema.pick({ entity: true, key: true, field: true, version: true }),
  ).optional(),
  overridesReadAt: z.string().optional(),
})
export type LeadershipBoardEditing = z.infer<typeof leadershipBoardEditingSchema>
