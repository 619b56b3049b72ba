/*
 * Turns the data of a section into compact figures for one row. For Shopify orders and analytics,
 * a builder reduces the untyped data to a few strings, which one shared frame draws. Klaviyo
 * retention has its own component, because it may show a setup line or an access note as well as
 * text. Both ways draw into the same flat card.
 */
import type { CSSProperties, ReactNode } from 'react'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { ChatCard } from '../../charts/card/chat-card'
import { estimateChartTextWidth } from '../../charts/plot/chart-text'
import { ChatCardFlatProvider } from '../../contract/card-surroundings'
import { type Figure, formatFigure, isFigureQuantity } from '../../contract/figure-format'
import { extractKlaviyoRevenueSetup, klaviyoRevenueHeadline } from '../../data/klaviyo/klaviyo-revenue'
import { OWNED_PCT_UNAVAILABLE_COPY } from '../../data/klaviyo/klaviyo-revenue-copy'
import { KlaviyoRevenueSetupLine } from '../../data/klaviyo/klaviyo-revenue-setup-line'
import { shopifyOrdersMeasureSubLabel } from '../../data/measures/shopify-orders-measures'
import { extractShopifyAnalytics } from '../../data/shopify/shopify-analytics'
import {
  shopifyAnalyticsLastYearLine,
  shopifyAnalyticsMetricReading,
  shopifyAnalyticsReadingCaption,
  shopifyAnalyticsRequestedMeasure,
} from '../../data/shopify/shopify-analytics-reading'
import {
  extractShopifyOrders,
  readShopifyOrdersMeasure,
  shopifyOrdersHeadlineFigure,
  shopifyOrdersMissingCaption,
} from '../../data/shopify/shopify-orders'
import { shopifyStoreCardOrdersText } from '../../data/shopify/store-cards'
import { SourceAccessNoteLine } from '../../data/sources/source-access-note-line'

/**
 * `data` stays untyped until the extractor of its source has read it. Only the orders figure uses
 * `format`, and only the analytics figure uses `params`.
 */
export type SectionFigureInput = {
  readonly title: string
  readonly data: unknown
  readonly source: string
  readonly format?: string | undefined
  readonly measure?: string | undefined
  readonly params: Readonly<Record<string, unknown>> | undefined
}

/**
 * What both builders reduce their source to. Each result fills either `detail` or `share`, though
 * the frame would draw both.
 */
type SectionFigure = {
  readonly title: string
  readonly text: string
  /** More than there is room for: a tooltip, which is also read aloud. */
  readonly detail?: string | null
  /** A second line. */
  readonly share?: string | null
}

/** Stands in place of the sentence for clients without a store. */
const OWNED_PCT_PER_CLIENT_SHORT = 'By client'

/** The compact figure of a section's first row. Nothing for a source that has none. */
export function a2uiSectionFigureView({ source, ...figure }: SectionFigureInput): ReactNode {
  const built =
    source === 'shopify.orders'
      ? a2uiShopifyOrdersFigure(figure)
      : source === 'shopify.analytics'
        ? a2uiShopifyAnalyticsFigure(figure)
        : null
  // This is a plain function and not a component, so a caller gets the null itself, both for
  // another source and for data that couldn't be extracted.
  return built && <A2uiSectionFigureFrame {...built} />
}

type OrdersInput = Pick<SectionFigureInput, 'title' | 'data' | 'format' | 'measure'>

function a2uiShopifyOrdersFigure({ title, data, format, measure }: OrdersInput): SectionFigure | null {
  const orders = extractShopifyOrders(data)
  if (!orders) return null
  const { totals } = orders
  const reading = readShopifyOrdersMeasure(measure, totals)
  const text = a2uiSectionFigureText(shopifyOrdersHeadlineFigure(orders, format, measure))
  const missing = shopifyOrdersMissingCaption(orders, measure)
  // Why a value is missing has to be visible without a tooltip, so it goes into `share`. The
  // caption for missing data comes before the measure's own sub-label.
  if (missing || reading.value === null) {
    return { title, text, share: missing ?? shopifyOrdersMeasureSubLabel(reading, totals.orderCount) }
  }
  const details = {
    revenue: `Revenue · ${shopifyStoreCardOrdersText(totals.orderCount)}`,
    average_order_value: 'per order',
    orders: shopifyOrdersMeasureSubLabel(reading, totals.orderCount),
  }
  // Looked up by the measure that was actually read, not by the one asked for. A further measure
  // needs its own entry in `details`.
  return { title, text, detail: details[reading.measure] }
}

type AnalyticsInput = Pick<SectionFigureInput, 'title' | 'data' | 'measure' | 'params'>

function a2uiShopifyAnalyticsFigure({ title, data, measure, params }: AnalyticsInput): SectionFigure | null {
  const analytics = extractShopifyAnalytics(data)
  if (!analytics) return null
  // The reading and the line about last year both take this one result, so they speak of the same
  // measure.
  const requested = shopifyAnalyticsRequestedMeasure(measure, params)
  const reading = shopifyAnalyticsMetricReading(analytics, requested)
  const lines = [
    shopifyAnalyticsReadingCaption(reading, analytics.grain),
    shopifyAnalyticsLastYearLine(analytics, requested),
    reading.reason,
  ]
  // Empty lines are dropped before joining: a caption and a reason without a last-year line become
  // "caption. reason". With none left, `detail` is an empty string and the frame adds no hidden
  // text.
  return { title, text: formatFigure(reading.figure), detail: lines.filter(Boolean).join('. ') }
}

/** Nine figures stand in one row, so that money is in whole units. */
function a2uiSectionFigureText(figure: Figure): string {
  // 1234.56 as 'currency' loses its decimals here. Other formats, and figures that aren't
  // quantities, keep their own digits.
  const isMoney = isFigureQuantity(figure) && (figure.format === 'currency' || figure.format === 'amount')
  return formatFigure(isMoney ? { ...figure, fractionDigits: 0 } : figure)
}

function A2uiSectionFigureFrame({ title, text, detail, share }: SectionFigure) {
  return (
    <FlatFigure title={title} tip={detail}>
      <FigureText>{text}</FigureText>
      {detail && <span className="sr-only">{detail}</span>}
      {share && <p className="text-muted type-caption">{share}</p>}
    </FlatFigure>
  )
}

type FlatFigureProps = {
  readonly title: string
  readonly tip?: string | null | undefined
  readonly children: ReactNode
}

/** All figures of a row have the size that fits their column. Only a longer one is smaller. */
function FigureText({ children: text }: { readonly children: string }) {
  // The estimated width of the text in em. The font size is the smallest of 32px, a fifth of the
  // column and the column divided by this number. In a column of 150px, a text 6 em wide gets
  // min(32, 30, 25) = 25px and just fits, while texts up to 5 em share 30px. The floor of 1 keeps
  // an empty text from dividing by zero.
  const width = Math.max(1, estimateChartTextWidth(text, 1)).toFixed(3)
  // The line height is fixed, so a figure in a smaller font takes the same height as its
  // neighbours.
  return (
    <p className="@container min-w-0 text-primary leading-10">
      <span
        className="whitespace-nowrap font-medium text-[min(32px,20cqi,calc(100cqi/var(--figure-em)))] tabular-nums"
        style={{ '--figure-em': width } as CSSProperties} // React's type has no variables.
      >
        {text}
      </span>
    </p>
  )
}

/** It has no marks: the section's heading says where the figures come from. */
function FlatFigure({ title, tip, children }: FlatFigureProps) {
  return (
    <ChatCardFlatProvider value>
      <ChatCard title={tip ?? undefined}>
        <div>
          <p className="truncate text-muted type-caption" data-tip-cut>
            {title}
          </p>
          {children}
        </div>
      </ChatCard>
    </ChatCardFlatProvider>
  )
}

/**
 * Unlike the Shopify figures, this one is a component and draws a card for whatever data it gets.
 */
export function A2uiKlaviyoRetentionFigure({
  title,
  data,
  measure,
}: Pick<SectionFigureInput, 'title' | 'data' | 'measure'>) {
  // Setup is checked first: when there is one, its line takes the place of the figure and no
  // headline is read.
  const setup = extractKlaviyoRevenueSetup(data)
  if (setup) {
    return (
      <FlatFigure title={title}>
        <KlaviyoRevenueSetupLine setup={setup} />
      </FlatFigure>
    )
  }
  const { figure, subLabel, access } = klaviyoRevenueHeadline(data, measure)
  const isPercent = isFigureQuantity(figure) && figure.format === 'percent'
  // A percentage keeps its digits, because 11.6% and 12.4% would otherwise both read 12%.
  // Everything else is shown in whole units.
  const text = formatFigure(isPercent ? figure : { ...figure, fractionDigits: 0 })
  return (
    <FlatFigure title={title}>
      <FigureText>{text}</FigureText>
      {/* One sentence never stands there twice. */}
      {subLabel && subLabel !== access?.line && <RetentionSubLabel text={subLabel} />}
      {access && <SourceAccessNoteLine note={access} size="caption" />}
    </FlatFigure>
  )
}

function RetentionSubLabel({ text }: { readonly text: string }) {
  // Compared with the shared copy word for word, so the sentence must arrive here unchanged to get
  // its short form.
  if (text !== OWNED_PCT_UNAVAILABLE_COPY.some_clients_no_store) {
    return <p className="text-muted type-caption">{text}</p>
  }
  // Screen readers get the full sentence from the hidden text below. The tooltip therefore doesn't
  // describe its trigger too, which would have the sentence read twice.
  return (
    <Tooltip label={text} tapToOpen describesTrigger={false}>
      <p
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        className="w-fit rounded-tick text-muted type-caption"
      >
        <span aria-hidden>{OWNED_PCT_PER_CLIENT_SHORT}</span>
        <span className="sr-only">{text}</span>
      </p>
    </Tooltip>
  )
}
