import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { servedNumber, servedText } from '../../cockpits/shared/served-values'

/** What the server made of a month's payments, beside the sheet that the finance team keeps by hand. */

const currency = z.string().nullable().default(null)
const amount = z.number().nullable().default(null)

const cellSchema = z.object({ text: z.string(), sub: z.string().nullish() }).nullable()

const lineSchema = z.object({
  name: z.string(),
  sub: z.string().nullish(),
  /** One for each value column. */
  cells: z.array(cellSchema).default([]),
  note: z.string().nullish(),
  amount,
  currency,
  variance: amount,
})
export type DailyRevenueLine = z.infer<typeof lineSchema>

const tableSchema = z.object({
  id: z.string(),
  title: z.string().nullish(),
  lineHeader: z.string(),
  columns: z.array(z.string()).default([]),
  lines: z.array(lineSchema),
  /** Stands in for the lines when there are none. */
  empty: z.string().nullable().default(null),
  total: lineSchema,
})
export type DailyRevenueTable = z.infer<typeof tableSchema>

export const CHIP_STATES = ['matches', 'off', 'not_in_sheet', 'no_sheet'] as const

const differenceSchema = z.object({ name: z.string(), difference: z.number(), currency })
const chipSchema = z.object({
  state: z.enum(CHIP_STATES),
  /** Positive when the sheet is lower. */
  offBy: servedNumber,
  currency: servedText,
  differences: readableList(differenceSchema).optional().catch(undefined),
})
export type DailyRevenueChip = z.infer<typeof chipSchema>

const sectionSchema = z.object({
  id: z.string(),
  title: z.string(),
  /** Missing where its state is one that this version doesn't know. */
  chip: chipSchema.nullable().catch(null),
  tables: z.array(tableSchema),
})
export type DailyRevenueSection = z.infer<typeof sectionSchema>

const viewSchema = z.object({
  /** "2026-03". */
  month: z.string(),
  /** An instant. */
  readAt: servedText,
  today: z.array(sectionSchema),
  startOfMonth: z.array(sectionSchema),
  note: servedText,
})
export type DailyRevenueView = z.infer<typeof viewSchema>

const payloadSchema = z.object({
  view: viewSchema,
  /** Becomes a part of an address. */
  sheetId: z
    .string()
    .regex(/^[\w-]+$/)
    .nullish()
    .catch(null),
})
export type DailyRevenuePayload = z.infer<typeof payloadSchema>

/** A line that can't be read costs the whole payload: without it, the totals over it would look wrong. */
export function parseDailyRevenueBoardPayload(payload: unknown): DailyRevenuePayload | null {
  return payloadSchema.safeParse(payload).data ?? null
}
