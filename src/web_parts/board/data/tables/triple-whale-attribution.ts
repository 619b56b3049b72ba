/*
 * Checks an attribution payload against a schema and renames its fields for the board. A payload
 * that fails the schema gives null, while a missing figure or prior week becomes null inside an
 * otherwise readable result.
 */
import { z } from 'zod'
import { orNull } from '../../../../bridge/or-null'
import { TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS } from '../../contract/control-values'

/** Revenue and spend by marketing channel, for one week beside the week before. */

const week = z.object({ start: z.string(), end: z.string().optional() })
/**
 * Null stands for a figure that wasn't sent, so it stays distinct from a real 0.
 */
const figure = orNull(z.number())
const payloadSchema = z.object({
  model: z.enum(TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS),
  model_label: z.string(),
  week,
  prior_week: orNull(week),
  rows: z.array(
    z.object({
      channel: z.string(),
      channel_id: z.string(),
      spend: figure,
      this_week: figure,
      roas: figure,
      orders: figure,
      last_week: figure,
      revenue_wow_pct: figure,
    }),
  ),
  totals: z.object({ spend: figure, this_week: figure, roas: figure, orders: figure }),
  currency: z.string(),
})

/**
 * Derived from the reader below, so a field added to its result reaches this type without a second
 * edit.
 */
export type TripleWhaleAttribution = NonNullable<ReturnType<typeof extractTripleWhaleAttribution>>

/**
 * One bad row refuses the whole payload. The week's revenue arrives as `this_week` and leaves as
 * `revenue`, in rows and totals alike.
 */
export function extractTripleWhaleAttribution(data: unknown) {
  const read = payloadSchema.safeParse(data)
  if (!read.success) return null
  const { model, model_label: modelLabel, week, prior_week: priorWeek, rows, totals, currency } = read.data
  return {
    model,
    modelLabel,
    week,
    priorWeek,
    rows: rows.map((row) => ({
      channel: row.channel,
      channelId: row.channel_id,
      spend: row.spend,
      revenue: row.this_week,
      roas: row.roas,
      orders: row.orders,
      revenueLastWeek: row.last_week,
      revenueWowPct: row.revenue_wow_pct,
    })),
    totals: { spend: totals.spend, revenue: totals.this_week, roas: totals.roas, orders: totals.orders },
    currency,
  }
}
