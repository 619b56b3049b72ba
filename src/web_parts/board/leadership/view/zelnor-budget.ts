import { z } from 'zod'
import { boardLineSchema } from './board-figures'

/** Lines and notes of the budget sheet, for one panel of the board. */
const blockSchema = z.object({ lines: z.array(boardLineSchema), notes: z.array(z.string()) })
export type ZelnorBudgetBlock = z.infer<typeof blockSchema>

/** As it was read from the sheet. */
export const zelnorBudgetFiguresSchema = z.object({
  margins: blockSchema.extend({ basisNote: z.string().nullable() }),
  builds: blockSchema.extend({ months: z.array(z.object({ label: z.string(), text: z.string() })) }),
  costs: blockSchema,
  waterfall: blockSchema,
  clients: z.object({ note: z.string(), pricing: blockSchema }),
  roster: z.object({ notes: z.array(z.string()) }),
  /** Why a panel has nothing to show on such a board. */
  notApplicable: z.object({ production: z.string(), roles: z.string() }),
  /** `null` when the sheet has no number. Absent when the month has its actual commissions. */
  commissionsForecast: z.number().nullable().optional(),
})
export type ZelnorBudgetFigures = z.infer<typeof zelnorBudgetFiguresSchema>

/** As the board shows it. */
export const boardZelnorBudgetSchema = zelnorBudgetFiguresSchema.extend({ commissionsScalePct: z.number() })
export type BoardZelnorBudget = z.infer<typeof boardZelnorBudgetSchema>
