/*
 * Reads a TikTok shop payload and turns its figures and failures into display text. Data is tried
 * as a full page first, then as a failure, and is null if it fits neither. Failure states come
 * from the keys of the shared sentences, so a state needs a sentence there before it can be read
 * here. Money stays decimal text until it is formatted, and the text functions decide what stands
 * in for a missing figure.
 */
import { z } from 'zod'
import type { TikTokShopPerformanceMeasureId } from '../measures/tiktok-measures'
import {
  isTikTokShopFailureState,
  TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT,
  TIKTOK_SHOP_NOT_READY_TEXT,
  TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES,
  type TikTokShopFailureState,
} from './tiktok-shop-copy'

/** One read that fills the whole page of a TikTok shop. Money is decimal text, and null where there is none yet. */

const TIKTOK_SHOP_PERFORMANCE_SOURCE_ID = 'tiktok_shop.performance'

/**
 * A negative or fractional count refuses the payload instead of being shown.
 */
const count = z.int().min(0)
/**
 * The key must be there even when the amount is null. A number in place of text fails.
 */
const gmv = z.string().nullable()
const trend = z.array(z.object({ date: z.string(), value: z.number().nullable() })).optional()
const part = z.object({ id: z.enum(['video', 'live']), label: z.string(), gmv, trend })
/**
 * Insights can fail on their own while the rest of the page still reads. Malformed "ok" insights
 * match neither variant, since "ok" is no failure state, and so the whole payload is refused.
 */
const insightsSchema = z.union([
  z.object({
    state: z.literal('ok'),
    range: z.object({ start: z.string(), end: z.string() }),
    gmv: gmv,
    currency: z.string(),
    orders: count,
    itemsSold: count,
    customers: count.nullable(),
    provisional: z.boolean(),
    creatorVideoGmv: gmv.optional(),
    sellerVideoGmv: gmv.optional(),
  }),
  z.object({ state: z.custom<TikTokShopFailureState>(isTikTokShopFailureState) }),
])

/**
 * After validation, insights with an empty currency take that of the payload, so their amounts can
 * still be formatted. Where there are no insights, the key is left out altogether.
 */
const payloadSchema = z
  .object({
    source: z.literal(TIKTOK_SHOP_PERFORMANCE_SOURCE_ID),
    state: z.literal('ok'),
    sample: z.boolean().optional(),
    currency: z.string(),
    totals: z.object({ gmv, orders: count, itemsSold: count, customers: count.nullable() }).nullable(),
    daily: z.array(z.object({ date: z.string(), gmv, orders: count.nullable() })),
    channels: z.array(
      z.object({
        id: z.enum(['creator', 'seller', 'shop_tab']),
        label: z.string(),
        gmv,
        trend,
        parts: z.array(part).optional(),
      }),
    ),
    contentTypes: z.array(z.object({ id: z.enum(['video', 'product_card', 'live']), label: z.string(), gmv, trend })),
    insights: insightsSchema.optional(),
    provisional: z.boolean(),
    /** Says why there are no daily figures. */
    timeZoneNotice: z.string().optional(),
  })
  .transform(({ insights, ...payload }) => ({
    ...payload,
    ...(insights && {
      insights: insights.state === 'ok' ? { ...insights, currency: insights.currency || payload.currency } : insights,
    }),
  }))
export type TikTokShopPerformancePayload = Readonly<z.infer<typeof payloadSchema>>

const shopChoice = z.object({
  scope: z.enum(['workspace', 'client']),
  availableShopNames: z.array(z.string()),
  requestedShopName: z.string().optional(),
})
/**
 * `shopChoice` carries the names that two of the failure texts need. It is optional, and without
 * it those states fall back to their general sentence.
 */
const failureSchema = z.object({
  source: z.literal(TIKTOK_SHOP_PERFORMANCE_SOURCE_ID),
  state: z.custom<TikTokShopFailureState>(isTikTokShopFailureState),
  shopChoice: shopChoice.optional(),
  sample: z.boolean().optional(),
})
export type TikTokShopPerformanceFailure = Readonly<z.infer<typeof failureSchema>>

export function extractTikTokShopPerformanceBoardPayload(
  data: unknown,
): TikTokShopPerformancePayload | TikTokShopPerformanceFailure | null {
  const read = payloadSchema.safeParse(data)
  // A page that says "ok" but breaks the schema can't pass as a failure either, so it gives null.
  return read.success ? read.data : (failureSchema.safeParse(data).data ?? null)
}

export function tiktokShopPerformanceStateText({
  state,
  shopChoice: choice,
}: Pick<TikTokShopPerformanceFailure, 'state' | 'shopChoice'>): string {
  const names = choice?.availableShopNames.join(', ') ?? ''
  if (choice && state === 'shop_required') {
    return `TikTok Shop: this ${choice.scope} has more than one TikTok shop connected (${names}), so this block cannot tell which one it should show. Name the shop you want on this block.`
  }
  if (choice && state === 'unknown_shop') {
    const shop = choice.requestedShopName ? `“${choice.requestedShopName}”` : 'the chosen shop'
    const available = names || 'none'
    // A shop name can itself end in a full stop, and a second one isn't added.
    const end = available.endsWith('.') ? '' : '.'
    return `TikTok Shop: ${shop} is not a shop this block can show. Available here: ${available}${end}`
  }
  return TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES[state]
}

function tiktokShopMoneyText(amount: string, currency: string): string {
  // `Number('')` is 0, so blank text would read as an amount of zero. NaN sends it to the next
  // line, which shows the text as it came.
  const value = amount.trim() === '' ? Number.NaN : Number(amount)
  if (!Number.isFinite(value)) return `${amount} ${currency}`
  try {
    // "1234.5" in USD gives "$1,234.50".
    return new Intl.NumberFormat('en-US', { style: 'currency', currency }).format(value)
  } catch (error) {
    // `Intl.NumberFormat` throws a RangeError for a malformed currency code. With "US" as the
    // code, "12" then reads "12.00 US". Other errors are passed on.
    if (!(error instanceof RangeError)) throw error
    return `${value.toFixed(2)} ${currency}`
  }
}

/**
 * The caller picks the text for null, because the same gap can mean "not ready" in one place and
 * "not available" in another.
 */
export function tiktokShopMoneyOrNotReady(amount: string | null, currency: string, missingText: string): string {
  return amount === null ? missingText : tiktokShopMoneyText(amount, currency)
}

export function tiktokShopPerformanceFigureText(
  measure: TikTokShopPerformanceMeasureId,
  { totals, currency }: Pick<TikTokShopPerformancePayload, 'totals' | 'currency'>,
): string {
  if (!totals) return TIKTOK_SHOP_NOT_READY_TEXT
  if (measure === 'gmv') return tiktokShopMoneyOrNotReady(totals.gmv, currency, TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT)
  // GMV has returned above, so three counts remain. The check is for null alone: 0 orders reads
  // "0", and 1234 reads "1,234".
  const value = { orders: totals.orders, items_sold: totals.itemsSold, customers: totals.customers }[measure]
  return value === null ? TIKTOK_SHOP_NOT_READY_TEXT : value.toLocaleString('en-US')
}
