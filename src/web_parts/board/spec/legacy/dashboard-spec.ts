/*
 * Reads the older form of a board, a flat list of blocks, into typed data or one line of error
 * text. Links to sheets are first replaced by their ids, then the schema checks the result. The
 * types are inferred from the schemas, so a change to a block's fields changes its type as well.
 */
import { z } from 'zod'
import { isRecord } from '../../contract/bound-answer'
import { DATASET_AGGREGATIONS } from '../../data/datasets/dataset-aggregations'
import { datasetRowsFilterSchema } from '../catalogue/shared-properties'
import { readWithSheetIds } from './sheet-ids'

/** Boards were once a plain list of blocks. Pages of that form still arrive. */

const ISSUES_REPORTED = 5
/**
 * A longer list fails as a whole; it isn't cut.
 */
const MAX_BLOCKS = 1000

const params = z.record(z.string(), z.unknown()).optional()
const width = z.string().optional()
const source = z.string().min(1)
const title = z.string()
const dataBlock = { source, params, title: title.optional(), rows: datasetRowsFilterSchema.optional(), width }
const categoryBlock = { ...dataBlock, metric: z.string().optional(), groupBy: z.string().optional() }

/**
 * `kind` selects the one shape that a block is checked against, so the issues concern that shape
 * alone. Keys that the shape doesn't name are dropped from the parsed block.
 */
const blockSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('text'), text: z.string(), writtenAt: z.string().optional(), width }),
  z.object({ kind: z.literal('action'), actionId: z.string(), title, width }),
  /** It names no source: its findings are bound to it directly. */
  z.object({ kind: z.literal('findings'), title: title.optional(), width }),
  z.object({
    kind: z.literal('metric'),
    ...dataBlock,
    format: z.string().optional(),
    column: z.string().optional(),
    aggregate: z.enum(DATASET_AGGREGATIONS).optional(),
    compareColumn: z.string().optional(),
    measure: z.string().optional(),
  }),
  z.object({ kind: z.literal('trend'), ...dataBlock, metric: z.string().optional(), groupBy: z.string().optional() }),
  z.object({ kind: z.literal('bar'), ...categoryBlock }),
  z.object({ kind: z.literal('pie'), ...categoryBlock }),
  z.object({ kind: z.literal('table'), ...dataBlock, columns: z.array(z.string()).optional() }),
])
export type DashboardBlock = z.infer<typeof blockSchema>

export const dashboardSpecSchema = z.object({ blocks: z.array(blockSchema).max(MAX_BLOCKS) })
export type DashboardSpec = z.infer<typeof dashboardSpecSchema>

export type ParsedDashboardSpec =
  { readonly ok: true; readonly spec: DashboardSpec } | { readonly ok: false; readonly error: string }

export function parseDashboardSpec(value: unknown): ParsedDashboardSpec {
  const read = dashboardSpecSchema.safeParse(blockSpecWithSheetIds(value))
  if (read.success) return { ok: true, spec: read.data }
  // An issue deep in the list reads like "blocks.2.text: …", by its position from zero.
  const issues = read.error.issues
    .slice(0, ISSUES_REPORTED)
    .map(({ path, message }) => `${path.join('.') || '(root)'}: ${message}`)
  return { ok: false, error: `invalid dashboard spec — ${issues.join('; ')}` }
}

/**
 * A value without a list of blocks passes through unchanged, so that the schema is what reports
 * it. Otherwise the value is copied, and the caller's object keeps its links.
 */
function blockSpecWithSheetIds(value: unknown): unknown {
  if (!isRecord(value) || !Array.isArray(value.blocks)) return value
  return { ...value, blocks: value.blocks.map(readWithSheetIds) }
}
