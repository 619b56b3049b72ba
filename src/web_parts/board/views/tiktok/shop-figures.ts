import { TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT, TIKTOK_SHOP_NOT_READY_TEXT } from '../../data/tiktok/tiktok-shop-copy'
import type { TikTokShopPerformancePayload } from '../../data/tiktok/tiktok-shop-performance'
import { percentText } from '../../series/funnels/funnel-series'

export type ShopPayload = TikTokShopPerformancePayload
export type ShopDay = ShopPayload['daily'][number]

type Amount = { readonly gmv: string | null }
type Trend = ShopPayload['channels'][number]['trend']

/** TikTok sends money as text. */
export function amountOf({ gmv }: Amount): number | null {
  const amount = gmv === null || gmv.trim() === '' ? Number.NaN : Number(gmv)
  return Number.isFinite(amount) ? amount : null
}

/** An amount's part of all rows. Nothing while one of them is missing, and over a total of zero. */
export function tiktokShopShareText(part: Amount, rows: readonly Amount[]): string | null {
  const amount = amountOf(part)
  const amounts = rows.map(amountOf)
  const total = amounts.reduce((sum: number, each) => sum + (each ?? 0), 0)
  return amount === null || amounts.includes(null) || total <= 0 ? null : percentText(amount / total)
}

/** The recent values of a row. One alone makes no line. */
export function sparkValues(trend: Trend): readonly number[] | null {
  const values = (trend ?? []).flatMap(({ value }) => value ?? [])
  return values.length >= 2 ? values : null
}

/** What stands in place of an amount that is missing. */
export function missingAmountText({ totals }: Pick<ShopPayload, 'totals'>): string {
  return totals === null ? TIKTOK_SHOP_NOT_READY_TEXT : TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT
}

export function unfinishedDays({ daily }: Pick<ShopPayload, 'daily'>): number {
  return daily.filter(({ orders }) => orders === null).length
}

export function tiktokShopHasUnfinishedDays(payload: Pick<ShopPayload, 'daily'>): boolean {
  return unfinishedDays(payload) > 0
}
