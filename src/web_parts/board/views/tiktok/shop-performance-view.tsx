/*
 * Reads the raw data of a shop card and decides how much of the shop to draw. Data that can't be
 * read goes to the general view, a failed state becomes a sentence, a known measure becomes a
 * single tile, and everything else becomes the whole page. The same tile serves the single card
 * and the page's grid. The chips and notes take the whole payload and draw nothing when it gives
 * them no cause, so their callers place them without a check.
 */
import { useMemo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { SAMPLE_DATA_MARK_TEXT } from '../../charts/card/sample-data-mark'
import { KpiFigure } from '../../charts/kpi-figure'
import { TileRowCellProvider, useChatCardWide } from '../../contract/card-surroundings'
import {
  isTikTokShopPerformanceMeasureId,
  TIKTOK_SHOP_PERFORMANCE_MEASURES,
  type TikTokShopPerformanceMeasureId,
} from '../../data/measures/tiktok-measures'
import {
  TIKTOK_SHOP_BOARD_TILE_ORDER,
  TIKTOK_SHOP_INSIGHTS_COPY,
  TIKTOK_SHOP_PERFORMANCE_TILE_HINTS,
  TIKTOK_SHOP_SLIM_COPY,
} from '../../data/tiktok/tiktok-shop-copy'
import {
  extractTikTokShopPerformanceBoardPayload,
  type TikTokShopPerformanceFailure,
  tiktokShopPerformanceFigureText,
  tiktokShopPerformanceStateText,
} from '../../data/tiktok/tiktok-shop-performance'
import { UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'
import { TikTokShopBreakdown } from './shop-breakdown'
import { TikTokShopDailyChart } from './shop-daily-chart'
import { type ShopPayload, tiktokShopHasUnfinishedDays, unfinishedDays } from './shop-figures'
import { TikTokShopInsightsView } from './shop-insights'
import { ReasonChip, ShopSection } from './shop-section'
import { Badge } from './tiktok-marks'

const TIKTOK_SHOP_PROVISIONAL_CHIP = TIKTOK_SHOP_INSIGHTS_COPY.provisional

/** "tiktok_shop.performance" */
export function TikTokShopSource(props: SourceViewProps) {
  const { title, data, measure } = props
  // A failed read is still a payload and passes the next check; only data that isn't recognised
  // ends in the general view.
  const payload = useMemo(() => extractTikTokShopPerformanceBoardPayload(data), [data])
  if (!payload) return <UnreadPayloadView {...props} />
  return <TikTokShopPerformanceView title={title} payload={payload} measure={measure} />
}

type TikTokShopPerformanceViewProps = {
  readonly title: string
  /**
   * `state` tells the two apart. It is checked before the measure, so every branch after it can
   * rely on a payload with figures.
   */
  readonly payload: ShopPayload | TikTokShopPerformanceFailure
  readonly measure?: string | undefined
}

/** One figure of the shop, if the card names it, or else the shop's whole page. */
function TikTokShopPerformanceView({ title, payload, measure }: TikTokShopPerformanceViewProps) {
  // The sample mark comes before the check of the state, so a failed sample is marked too. A
  // measure that isn't known isn't an error: the card then shows the whole page.
  return (
    <ChatCard>
      <div className="@container p-4">
        <CardTitle>{title}</CardTitle>
        {payload.sample && (
          <p role="note" className="tone-amber mb-2 w-fit rounded-tick px-1.5 py-0.5 type-caption">
            {SAMPLE_DATA_MARK_TEXT}
          </p>
        )}
        {payload.state !== 'ok' ? (
          <p className="text-secondary">{tiktokShopPerformanceStateText(payload)}</p>
        ) : isTikTokShopPerformanceMeasureId(measure) ? (
          <>
            <TileStatus payload={payload} />
            <TimeZoneNotice payload={payload} />
            <Tiles payload={payload} measure={measure} />
          </>
        ) : (
          <div className="grid grid-cols-[minmax(0,1fr)] gap-5">
            <KeyMetrics payload={payload} />
            <TikTokShopBreakdown payload={payload} />
            <TikTokShopInsightsView insights={payload.insights} currency={payload.currency} />
          </div>
        )}
      </div>
    </ChatCard>
  )
}

type PayloadProps = { readonly payload: ShopPayload }

/**
 * A time zone notice takes the chart's place, as the days then don't match the figures; the tiles
 * stay.
 */
function KeyMetrics({ payload }: PayloadProps) {
  const { keyMetrics, keyMetricsSources } = TIKTOK_SHOP_SLIM_COPY
  return (
    <ShopSection title={keyMetrics} sources={keyMetricsSources} beside={<ProvisionalChip payload={payload} />}>
      <NotReadyNote payload={payload} />
      <Tiles payload={payload} />
      {payload.timeZoneNotice ? (
        <TimeZoneNotice payload={payload} />
      ) : (
        <TikTokShopDailyChart days={payload.daily} currency={payload.currency} />
      )}
    </ShopSection>
  )
}

type TilesProps = PayloadProps & { readonly measure?: TikTokShopPerformanceMeasureId }

function Tiles({ payload, measure }: TilesProps) {
  // Has to run before the early return, because React needs the same hooks in the same order on
  // every render.
  const isWide = useChatCardWide()
  if (measure) return <Tile payload={payload} measure={measure} />
  return (
    <div className={cx('grid grid-cols-2 gap-3', isWide && '@min-[700px]:grid-cols-4')}>
      {TIKTOK_SHOP_BOARD_TILE_ORDER.map((id) => (
        <div key={id} className="min-w-0 rounded-control border border-border px-3 py-2">
          <TileRowCellProvider value>
            <Tile payload={payload} measure={id} />
          </TileRowCellProvider>
        </div>
      ))}
    </div>
  )
}

function Tile({ payload, measure }: PayloadProps & { readonly measure: TikTokShopPerformanceMeasureId }) {
  const text = tiktokShopPerformanceFigureText(measure, payload)
  // Not every measure needs a hint, so both uses allow for none. The short hint is for the eye
  // only; a screen reader gets the full tooltip text in its place.
  const hint = TIKTOK_SHOP_PERFORMANCE_TILE_HINTS[measure]
  return (
    <>
      <p className="text-secondary type-caption">
        {TIKTOK_SHOP_PERFORMANCE_MEASURES.find(({ id }) => id === measure)?.label}
        <Badge figure={measure} />
      </p>
      <KpiFigure text={text} tooltip={hint?.tooltip}>
        {text}
      </KpiFigure>
      {hint && (
        <p data-tip={hint.tooltip} className="text-secondary type-caption">
          <span aria-hidden>{hint.hint}</span>
          <span className="sr-only">{hint.tooltip}</span>
        </p>
      )}
    </>
  )
}

/** Stands above a single tile. */
function TileStatus({ payload }: PayloadProps) {
  // Both children would draw nothing in this case, but the wrapper's margin would still push the
  // tile down.
  if (!payload.provisional && !tiktokShopHasUnfinishedDays(payload)) return null
  return (
    <div className="mb-2 flex flex-wrap items-center gap-x-2">
      <ProvisionalChip payload={payload} />
      <NotReadyNote payload={payload} />
    </div>
  )
}

function ProvisionalChip({ payload }: PayloadProps) {
  if (!payload.provisional) return null
  return <ReasonChip reason={TIKTOK_SHOP_INSIGHTS_COPY.provisionalTooltip}>{TIKTOK_SHOP_PROVISIONAL_CHIP}</ReasonChip>
}

function NotReadyNote({ payload }: PayloadProps) {
  // A day counts by its null orders, not by its money. Of five days where one lacks only its
  // amount and two lack their orders too, the note says 2.
  const count = unfinishedDays(payload)
  if (count === 0) return null
  // The verb changes along with the noun, so the two sentences are written out.
  const text = count === 1 ? '1 day isn’t ready yet.' : `${count} days aren’t ready yet.`
  return <p className="mb-2 text-secondary type-caption">{text}</p>
}

/** For a shop whose days aren't those of the figures. */
function TimeZoneNotice({ payload: { timeZoneNotice } }: PayloadProps) {
  // The same test as in `KeyMetrics`, so an empty notice leaves the chart in place there and draws
  // no caption here.
  return timeZoneNotice ? <ChartCaption>{timeZoneNotice}</ChartCaption> : null
}
