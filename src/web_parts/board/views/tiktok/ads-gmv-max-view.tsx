/*
 * Shows TikTok ads figures for a period, each with the previous period's value under it, or a
 * sentence and a possible link when the figures can't be had. The extracted payload carries a
 * `state`, and only 'ok' leads to the figure tiles. Tiles for both periods get their text from the
 * same formatter, so the two can't differ in style. Money arrives in cents and passes through
 * currency formatters cached for the life of the module.
 */
import { useMemo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { Link } from '../../../runtime/navigation/link'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { KpiFigure } from '../../charts/kpi-figure'
import { useChatCardWide } from '../../contract/card-surroundings'
import { FIGURE_LOCALE, formatMetricValue } from '../../contract/figure-format'
import {
  isTikTokAdsGmvMaxMeasureId,
  TIKTOK_ADS_GMV_MAX_MEASURES,
  type TikTokAdsGmvMaxMeasureId,
} from '../../data/measures/tiktok-measures'
import {
  extractTikTokAdsGmvMaxBoardPayload,
  TIKTOK_ADS_CONNECT_LABEL,
  TIKTOK_ADS_GMV_MAX_STATE_SENTENCES,
  TIKTOK_ADS_INTEGRATIONS_PATH,
  TIKTOK_ADS_NO_VALUE,
  TIKTOK_ADS_PREVIOUS_UNREADABLE_LABEL,
  TIKTOK_ADS_RECONNECT_LABEL,
  type TikTokAdsGmvMaxFailure,
  type TikTokAdsGmvMaxPayload,
  tiktokAdsGmvMaxStateAction,
} from '../../data/tiktok/tiktok-ads-gmv-max'
import { daySpanLabel } from '../../series/weeks/calendar-days'
import { UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

/** "tiktok_ads.gmv_max" */
export function TikTokAdsSource(props: SourceViewProps) {
  const { title, data, measure } = props
  const payload = useMemo(() => extractTikTokAdsGmvMaxBoardPayload(data), [data])
  if (!payload) return <UnreadPayloadView {...props} />
  return <TikTokAdsGmvMaxView title={title} data={payload} measure={measure} />
}

type TikTokAdsGmvMaxViewProps = {
  readonly title: string
  /**
   * `state` tells the two apart: 'ok' narrows to the payload with figures, and the rest carry just
   * a reason.
   */
  readonly data: TikTokAdsGmvMaxPayload | TikTokAdsGmvMaxFailure
  readonly measure?: string | undefined
}

/** What the advertisements cost and brought, each figure beside the one of the period before. */
function TikTokAdsGmvMaxView({ title, data, measure }: TikTokAdsGmvMaxViewProps) {
  return (
    <ChatCard>
      <div className="@container p-4">
        <CardTitle>{title}</CardTitle>
        {data.state === 'ok' ? <Figures payload={data} measure={measure} /> : <NoFigures state={data.state} />}
      </div>
    </ChatCard>
  )
}

type FiguresProps = { readonly payload: TikTokAdsGmvMaxPayload; readonly measure: string | undefined }

function Figures({ payload, measure }: FiguresProps) {
  const isWide = useChatCardWide()
  // A known measure id narrows the card to that one tile. A missing or unknown id shows the full
  // set of measures instead of an empty card.
  const shown = isTikTokAdsGmvMaxMeasureId(measure)
    ? TIKTOK_ADS_GMV_MAX_MEASURES.filter(({ id }) => id === measure)
    : TIKTOK_ADS_GMV_MAX_MEASURES
  // A lone tile drops the multi-column grid and gets the large figure style.
  const isSingle = shown.length === 1
  return (
    <>
      <dl className={cx('grid gap-x-4 gap-y-3', !isSingle && 'grid-cols-2', !isSingle && isWide && '@xl:grid-cols-4')}>
        {shown.map(({ id, label }) => (
          <FigureTile key={id} payload={payload} measure={id} label={label} isSingle={isSingle} />
        ))}
      </dl>
      <ChartCaption>{tiktokAdsGmvMaxCaption(payload)}</ChartCaption>
    </>
  )
}

type FigureTileProps = {
  readonly payload: TikTokAdsGmvMaxPayload
  readonly measure: TikTokAdsGmvMaxMeasureId
  readonly label: string
  readonly isSingle: boolean
}

function FigureTile({ payload, measure, label, isSingle }: FigureTileProps) {
  const text = tiktokAdsGmvMaxFigureText(measure, payload.current, payload.currency)
  return (
    <div className="min-w-0">
      <dt className="text-secondary type-caption">{label}</dt>
      <dd className="min-w-0">
        {isSingle ? (
          <KpiFigure text={text}>{text}</KpiFigure>
        ) : (
          <span data-tip={text} className="wrap-anywhere tabular-nums type-page">
            {text}
          </span>
        )}
      </dd>
      <dd className="text-secondary tabular-nums type-caption">{tiktokAdsGmvMaxPreviousText(measure, payload)}</dd>
    </div>
  )
}

function NoFigures({ state }: Pick<TikTokAdsGmvMaxFailure, 'state'>) {
  // A state may have no action, and then only its sentence is shown. An action other than
  // 'connect' gets the reconnect label; both lead to the same integrations path.
  const action = tiktokAdsGmvMaxStateAction(state)
  return (
    <>
      <p className="text-secondary">{TIKTOK_ADS_GMV_MAX_STATE_SENTENCES[state]}</p>
      {action && (
        <Link href={TIKTOK_ADS_INTEGRATIONS_PATH} className={cx(foundationButtonClassName(), 'mt-3 w-fit')}>
          {action === 'connect' ? TIKTOK_ADS_CONNECT_LABEL : TIKTOK_ADS_RECONNECT_LABEL}
        </Link>
      )}
    </>
  )
}

type FigureSet = TikTokAdsGmvMaxPayload['current']

/**
 * Takes the figure set apart from the payload so that it serves the current and the previous
 * period alike. The switch has no default: under strict type checks, a measure id added without a
 * case here fails to compile, as the function must return a string.
 */
function tiktokAdsGmvMaxFigureText(
  measure: TikTokAdsGmvMaxMeasureId,
  { costCents, salesCents, orders, roi }: FigureSet,
  currency: string,
): string {
  switch (measure) {
    case 'cost':
      return formatTikTokAdsMoney(costCents, currency)
    case 'sales':
      return formatTikTokAdsMoney(salesCents, currency)
    case 'orders':
      return formatMetricValue(orders)
    case 'roi':
      return roi === null ? TIKTOK_ADS_NO_VALUE : formatMetricValue(roi, 'number', null, 2)
  }
}

function tiktokAdsGmvMaxPreviousText(measure: TikTokAdsGmvMaxMeasureId, payload: TikTokAdsGmvMaxPayload): string {
  const { previous, currency } = payload
  // The earlier period has a state of its own and can fail while the current one is fine. Once it
  // is 'ok', the object itself serves as the figure set, in the payload's currency.
  if (previous.state !== 'ok') return TIKTOK_ADS_PREVIOUS_UNREADABLE_LABEL
  return `Previous period: ${tiktokAdsGmvMaxFigureText(measure, previous, currency)}`
}

/** "Tidewell · Tidewell shop · Mar 2–29". The days are the advertiser's. */
function tiktokAdsGmvMaxCaption({ advertiserName, shopName, range, timezone }: TikTokAdsGmvMaxPayload): string {
  // The set drops the shop name when it equals the advertiser name exactly, so "Tidewell" isn't
  // printed twice. Blank parts are filtered out below, which avoids stray separators.
  const names = [...new Set([advertiserName, shopName])]
  return [...names, daySpanLabel(range.start, range.end), timezone].filter((part) => part.trim()).join(' · ')
}

type MoneyFormatters = {
  readonly usual: Intl.NumberFormat
  readonly withCents: Intl.NumberFormat
  readonly usualDigits: number
}

/**
 * `Intl.NumberFormat` throws a RangeError for a currency code that isn't three letters, so codes
 * are tested before a formatter is made.
 */
const WELL_FORMED_CURRENCY = /^[a-z]{3}$/i
/**
 * Keyed by upper-case code, so "usd" and "USD" share one entry.
 */
const moneyFormatters = new Map<string, MoneyFormatters>()

/** Cents are never hidden, not even in a currency that has none. */
export function formatTikTokAdsMoney(cents: number, currency: string): string {
  const amount = cents / 100
  const code = currency.trim()
  // A malformed code yields a plain number with the trimmed code behind it: 1250 cents with ""
  // give "12.50", with no trailing space.
  if (!WELL_FORMED_CURRENCY.test(currency)) return `${amount.toFixed(2)}${code && ` ${code}`}`
  const { usual, withCents, usualDigits } = moneyFormattersFor(currency.toUpperCase())
  // A currency that usually shows no decimals gets two only when there are cents to show. In JPY,
  // 1200 cents use the usual formatter for 12, while 1250 cents switch to the other one and show
  // 12.50.
  return (usualDigits < 2 && cents % 100 !== 0 ? withCents : usual).format(amount)
}

function moneyFormattersFor(currency: string): MoneyFormatters {
  const known = moneyFormatters.get(currency)
  if (known) return known
  const style = { style: 'currency', currency } as const
  const usual = new Intl.NumberFormat(FIGURE_LOCALE, style)
  // The usual number of decimals is asked of the formatter itself, so no table of currencies has
  // to be kept here.
  const made = {
    usual,
    withCents: new Intl.NumberFormat(FIGURE_LOCALE, { ...style, minimumFractionDigits: 2, maximumFractionDigits: 2 }),
    usualDigits: usual.resolvedOptions().maximumFractionDigits ?? 2,
  }
  moneyFormatters.set(currency, made)
  return made
}
