/*
 * Builds the schemas for a grid of weeks and for its rows, which are separate nodes. The grid
 * lists its rows by id, 1 to 20 of them from top to bottom, and sets the 2 to 26 weeks. Each row
 * binds its own source and measure, and a refinement ties "per" to the row's kind.
 */
import { z } from 'zod'
import { isA2uiWeeklyGridReportedRate } from '../../data/sources/weekly-grid-sources'
import {
  componentIdSchema,
  labelSchema,
  measureSchema,
  nodeSchema,
  reportIssue,
  sourceBindingSchema,
  titleSchema,
  widthSchema,
} from './shared-properties'

const A2UI_WEEKLY_GRID_MIN_WEEKS = 2
const A2UI_WEEKLY_GRID_MAX_WEEKS = 26
const A2UI_WEEKLY_GRID_MAX_ROWS = 20
const A2UI_WEEKLY_GRID_COMPARISONS = ['last_year'] as const
export const A2UI_WEEKLY_GRID_ROW_KINDS = ['money', 'count', 'rate', 'ratio'] as const
export type A2uiWeeklyGridRowKind = (typeof A2UI_WEEKLY_GRID_ROW_KINDS)[number]

export const weeklyGridNode = nodeSchema('WeeklyGrid', {
  title: titleSchema,
  weeks: z.int().min(A2UI_WEEKLY_GRID_MIN_WEEKS).max(A2UI_WEEKLY_GRID_MAX_WEEKS),
  /** Its rows, from the top. */
  children: z.array(componentIdSchema).min(1).max(A2UI_WEEKLY_GRID_MAX_ROWS),
  compare: z.enum(A2UI_WEEKLY_GRID_COMPARISONS).optional(),
  showChange: z.boolean().optional(),
  showYearChange: z.boolean().optional(),
  showWeekChange: z.boolean().optional(),
  width: widthSchema.optional(),
})

export const weeklyGridRowNode = nodeSchema('WeeklyGridRow', {
  label: labelSchema,
  data: sourceBindingSchema,
  kind: z.enum(A2UI_WEEKLY_GRID_ROW_KINDS),
  measure: measureSchema,
  /** What a rate's `measure` is divided by. */
  per: measureSchema.optional(),
}).superRefine(({ kind, measure, per }, context) => {
  // A rate without "per" passes only if its measure is a reported rate; with "per", any measure
  // passes here.
  if (kind === 'rate' && !per && !isA2uiWeeklyGridReportedRate(measure)) {
    reportIssue(context, ['per'], 'a rate row needs "per" — the measure its "measure" is divided by')
  }
  // "ratio" counts as not a rate, so it is refused "per" just like "money" and "count".
  if (kind !== 'rate' && per) {
    reportIssue(context, ['per'], `"per" is only for a rate row; a ${kind} row sums one measure`)
  }
})
