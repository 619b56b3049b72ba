/*
 * Turns an unknown value into typed tracker data, or into `null`. Small schemas are put together
 * into the board, which the last one wraps with theme, brand and state. A field with a `catch`
 * falls back on its own when its value is wrong. The exported types are inferred from the schemas,
 * so a change to a schema changes what the tables receive.
 */
import { z } from 'zod'
import { readableList } from '../../../../bridge/readable-list'
import { dashboardBrandSchema } from '../../charts/board-theme-props'
import { normaliseDashboardTheme } from '../../charts/dashboard-theme'

/** A board that follows a store's promotions. The server has worked it out, and sends texts to show. */

const PROMO_TINTS = ['green', 'amber', 'red', 'blue', 'gray', 'purple'] as const

/**
 * An unknown colour such as `'teal'` becomes null, so the row loses its tint but not its place.
 */
const tint = z.enum(PROMO_TINTS).nullish().catch(null)
const tooltip = z.string().nullish().catch(null)
const tile = z.object({ id: z.string(), label: z.string(), value: z.string() })

/**
 * `columns` is a plain array: one column without a key or label fails the table, and the board
 * with it. Only a wrong `type` is forgiven, and then reads as text.
 */
const mainTable = z.object({
  columns: z.array(z.object({ key: z.string(), label: z.string(), type: z.string().catch('text') })),
  rows: readableList(
    z.object({
      rowId: z.string(),
      tint,
      cells: readableList(z.object({ key: z.string(), text: z.string() })),
      status: z.string(),
      statusTooltip: tooltip,
    }),
  ),
  tintColumn: z.string().catch(''),
  legend: readableList(z.object({ value: z.string(), tint })).catch([]),
})

/**
 * A bad tooltip becomes null in its place, so the ones after it keep their row index.
 */
const view = z.object({
  id: z.string(),
  title: z.string(),
  headers: z.array(z.string()),
  rows: z.array(z.array(z.string())),
  emptyText: z.string(),
  rowTooltips: z.array(tooltip).catch([]),
})

const board = z.object({
  header: z.string(),
  provisionalCount: z.number().catch(0),
  /** "sample" for test data. */
  kind: z.string().catch(''),
  kpis: readableList(tile),
  gmvByType: readableList(tile).catch([]),
  table: mainTable,
  views: readableList(view).catch([]),
})

/**
 * The second form refuses `ready`. Otherwise a ready board that can't be read would pass as a
 * message if it also had one.
 */
const drawSchema = z.object({
  theme: z.unknown().optional().transform(normaliseDashboardTheme),
  brand: dashboardBrandSchema.nullish().transform((brand) => brand ?? null),
  tracker: z.union([
    z.object({ state: z.literal('ready'), board }),
    z.object({ state: z.string().refine((state) => state !== 'ready'), message: z.string() }),
  ]),
})

type PromoTrackerDraw = z.infer<typeof drawSchema>
export type PromoBoard = z.infer<typeof board>
export type PromoTile = z.infer<typeof tile>
export type PromoMainTable = z.infer<typeof mainTable>
export type PromoView = z.infer<typeof view>

export function readPromoTrackerDraw(draw: unknown): PromoTrackerDraw | null {
  return drawSchema.safeParse(draw).data ?? null
}
