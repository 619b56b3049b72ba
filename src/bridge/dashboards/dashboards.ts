import { z } from 'zod'
import { orNull } from '../or-null'

const text = z.string().nullable().default(null)
const point = z.object({ label: z.string(), value: z.number(), display: z.string() })
/** What a board draws is read by the board itself. Here it only has to be a record. */
const draw = z.record(z.string(), z.unknown()).nullable().catch(null)

const comparisonSchema = z.object({
  label: z.string(),
  currentLabel: text,
  points: z.array(z.object({ value: orNull(z.number()), display: text })),
})

const widgetSchema = z.discriminatedUnion('kind', [
  z.object({ id: z.string(), kind: z.literal('metric'), title: z.string(), figure: z.string(), note: text }),
  z.object({
    id: z.string(),
    kind: z.literal('trend'),
    title: z.string(),
    points: z.array(point),
    comparison: comparisonSchema.nullable().default(null),
    /** "bars", "area", or a line. */
    style: z.string(),
    scale: z.string().nullish(),
    currency: z.string().nullish(),
    empty: text,
    notes: z.array(z.string()).default([]),
  }),
  z.object({
    id: z.string(),
    kind: z.literal('categories'),
    title: z.string(),
    items: z.array(point),
    /** "bar", "donut", or a pie. */
    style: z.string(),
    omitted: z.number().default(0),
    empty: text,
  }),
  z.object({
    id: z.string(),
    kind: z.literal('table'),
    title: z.string(),
    columns: z.array(z.object({ label: z.string(), numeric: z.boolean() })),
    rows: z.array(z.array(z.string())),
    totalRows: z.number(),
  }),
  z.object({ id: z.string(), kind: z.literal('text'), text: z.string() }),
  z.object({ id: z.string(), kind: z.literal('heading'), title: z.string(), caption: text }),
  z.object({ id: z.string(), kind: z.literal('unavailable'), title: text, reason: z.string() }),
])
const kindSchema = z.object({ kind: z.unknown() }).catch({ kind: null })
export type DashboardWidget = Readonly<z.infer<typeof widgetSchema>>

const WIDGET_KINDS: ReadonlySet<unknown> = new Set(widgetSchema.options.map((option) => option.shape.kind.value))

/** One that can't be read costs itself alone. A kind that this version doesn't know is left out. */
const widgetsSchema = z.array(z.unknown()).transform((widgets) =>
  widgets.flatMap((sent): DashboardWidget[] => {
    const widget = widgetSchema.safeParse(sent)
    if (widget.success) return [widget.data]
    const { kind } = kindSchema.parse(sent)
    return WIDGET_KINDS.has(kind) ? [{ id: '', kind: 'unavailable', title: null, reason: 'failed' }] : []
  }),
)

const pageSchema = z.object({ id: z.string(), name: z.string() })
const rowSchema = z.object({ widgets: widgetsSchema })
export type DashboardRow = { readonly widgets: readonly DashboardWidget[] }

/** One dashboard with one of its pages. */
export const dashboardSchema = z.object({
  /** "web_only", "fixed_cards", "promo_tracker", or another word for a page of rows or of a board layout. */
  kind: z.string(),
  dashboard: z.object({ id: z.string(), name: z.string() }),
  pages: z.array(pageSchema),
  pageId: z.string(),
  rows: z.array(rowSchema).default([]),
  draw,
  fixedCards: draw,
  promoTracker: draw,
})
export type DashboardDetail = Readonly<z.infer<typeof dashboardSchema>>

export const dashboardSummarySchema = z.object({
  id: z.string(),
  name: z.string(),
  /** Null for the person's own dashboard. */
  sharedByName: text,
  updatedAt: z.string(),
  copyForClient: z.boolean().default(false),
})
export type DashboardSummary = Readonly<z.infer<typeof dashboardSummarySchema>>
