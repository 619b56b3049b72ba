/*
 * Checks the shape of the params for the Stripe sources, with one loose schema for each kind of
 * read. The named fields are optional, so an empty object passes. The dated kinds share one set of
 * fields, which accepts `period` and `date_range` together and doesn't choose between them.
 */
import { z } from 'zod'

/** What can be asked of each Stripe source. Params that aren't named here are kept. */

const STRIPE_PERIODS = ['today', 'month_to_date', 'last_30_days', 'last_90_days'] as const

/**
 * Checks the form, not the calendar: "2026-02-31" passes. The fixed width and zero padding let the
 * range below be compared as plain strings.
 */
const day = z.string().regex(/^\d{4}-\d{2}-\d{2}$/)
const dates = {
  period: z.enum(STRIPE_PERIODS).optional(),
  date_range: z
    .object({ start_date: day, end_date: day })
    .refine((range) => range.start_date <= range.end_date, 'start_date must be on or before end_date')
    .optional(),
}

export const stripeSubscriptionsParamsSchema = z.looseObject({
  status: z.enum(['active', 'trialing', 'past_due', 'canceled', 'all']).optional(),
})

export const stripeChargesParamsSchema = z.looseObject({
  status: z.enum(['succeeded', 'pending', 'failed', 'uncollected', 'all']).optional(),
  group_by: z.enum(['charge', 'day', 'status']).optional(),
  ...dates,
})

export const stripePayoutsParamsSchema = z.looseObject({
  status: z.enum(['pending', 'in_transit', 'paid', 'failed', 'canceled', 'upcoming', 'all']).optional(),
  ...dates,
})

export const stripeInvoicesParamsSchema = z.looseObject({
  status: z.enum(['open', 'past_due', 'paid', 'all']).optional(),
  ...dates,
})

/** The forecast is one cell of a sheet: "Budget!C4". */
export const stripePacingParamsSchema = z
  .looseObject({
    spreadsheet_id: z.string().trim().min(1).max(120).optional(),
    range: z.string().trim().min(1).max(200).optional(),
    ...dates,
  })
  .superRefine(sheetAndCellTogether)

/**
 * Has to stay a function declaration, which is hoisted: the schema above uses it while the module
 * loads.
 */
function sheetAndCellTogether(
  { spreadsheet_id: sheet, range }: { readonly spreadsheet_id?: unknown; readonly range?: unknown },
  context: Pick<z.core.$RefinementCtx, 'addIssue'>,
): void {
  // Equal when both are given or both are left out. Otherwise the issue lands on the field that is
  // missing.
  if ((sheet === undefined) === (range === undefined)) return
  context.addIssue({
    code: 'custom',
    path: [sheet === undefined ? 'spreadsheet_id' : 'range'],
    message: 'A forecast sheet needs both spreadsheet_id and range, or neither.',
  })
}
