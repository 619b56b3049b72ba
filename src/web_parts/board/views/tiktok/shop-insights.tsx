/*
 * Shows the insights of a shop, whose figures cover a window of their own. The payload is narrowed
 * once to its 'ok' state, and both the chips beside the heading and the figures hang on that
 * result. Any other state is replaced by its sentence, and absent insights by a general one.
 */
import { formatMetricValue } from '../../contract/figure-format'
import {
  TIKTOK_SHOP_INSIGHTS_COPY,
  TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT,
  TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES,
  TIKTOK_SHOP_SLIM_COPY,
} from '../../data/tiktok/tiktok-shop-copy'
import { tiktokShopMoneyOrNotReady } from '../../data/tiktok/tiktok-shop-performance'
import { daySpanLabel } from '../../series/weeks/calendar-days'
import type { ShopPayload } from './shop-figures'
import { ReasonChip, ShopSection } from './shop-section'
import { Badge } from './tiktok-marks'

type Insights = NonNullable<ShopPayload['insights']>
/**
 * Only the state that carries figures, so the figures' component can't be handed a failed read.
 */
type ReadInsights = Extract<Insights, { readonly state: 'ok' }>
type TikTokShopInsightsViewProps = { readonly insights: Insights | undefined; readonly currency: string }

const { heading, subtitle, separateWindow, notAvailableYet } = TIKTOK_SHOP_INSIGHTS_COPY
/**
 * Used twice: as the reason behind the date chip and as the line above the figures.
 */
const WINDOW_LINE = `${subtitle}. ${separateWindow}`

/** The shop's last seven days, which TikTok works out by itself. */
export function TikTokShopInsightsView({ insights, currency }: TikTokShopInsightsViewProps) {
  // Absent insights and failed ones both become null here. They are told apart again further down,
  // where only a failed one has a state to look up.
  const read = insights?.state === 'ok' ? insights : null
  return (
    <ShopSection
      title={heading}
      sources={TIKTOK_SHOP_SLIM_COPY.insightsSources}
      beside={
        read && (
          <>
            {read.provisional && (
              <ReasonChip reason={TIKTOK_SHOP_INSIGHTS_COPY.provisionalTooltip}>
                {TIKTOK_SHOP_INSIGHTS_COPY.provisional}
              </ReasonChip>
            )}
            <ReasonChip reason={WINDOW_LINE}>{daySpanLabel(read.range.start, read.range.end)}</ReasonChip>
          </>
        )
      }
    >
      {read ? (
        <InsightFigures insights={read} currency={currency} />
      ) : (
        <p className="text-secondary">
          {insights && insights.state !== 'ok'
            ? TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES[insights.state]
            : notAvailableYet}
        </p>
      )}
    </ShopSection>
  )
}

function InsightFigures({ insights, currency }: { readonly insights: ReadInsights; readonly currency: string }) {
  // Of the three counts, only `customers` is checked for null and shown as a dash; a count of 0
  // still reads as a number. The money takes the insights' own currency and falls back to the
  // page's when that is missing or empty, hence `||`.
  const { gmv, orders, itemsSold, customers } = insights
  return (
    <>
      <p className="text-secondary type-caption">{WINDOW_LINE}</p>
      <p className="mt-3 text-secondary type-caption">
        {TIKTOK_SHOP_INSIGHTS_COPY.shopGmv}
        <Badge figure="insights_gmv" />
      </p>
      <p className="wrap-anywhere tabular-nums type-page">
        {tiktokShopMoneyOrNotReady(gmv, insights.currency || currency, TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT)}
      </p>
      <p className="text-secondary tabular-nums type-caption">
        {formatMetricValue(orders)} orders
        <Badge figure="insights_orders" /> · {formatMetricValue(itemsSold)} items sold
        <Badge figure="insights_items_sold" /> · {customers === null ? '—' : formatMetricValue(customers)} customers
        <Badge figure="insights_customers" />
      </p>
      <div className="mt-3 grid gap-3 @min-[700px]:grid-cols-2">
        <VideoGmvTile label={TIKTOK_SHOP_INSIGHTS_COPY.creatorVideo} />
        <VideoGmvTile label={TIKTOK_SHOP_INSIGHTS_COPY.sellerVideo} />
      </div>
    </>
  )
}

/** TikTok reports no such figure so far. */
function VideoGmvTile({ label }: { readonly label: string }) {
  // Takes a label and no amount, so a figure would need a new prop.
  return (
    <div className="rounded-control border border-border px-3 py-2">
      <p className="text-secondary type-caption">{label}</p>
      <p className="text-secondary">{notAvailableYet}</p>
    </div>
  )
}
