/*
 * Draws GMV and orders as two lines over the same days and lets a pointer or the keyboard pick a
 * day to read. The days become value arrays and scale tops once per change of `days`; on each
 * render they also become text readings, which name the buttons laid over the plot and fill the
 * tip. The day's index ties this together: values, labels, readings and buttons share it, so they
 * must keep the order and length of `days`. The buttons report that index to the chart, which
 * holds the hovered day, the focused day and the series that are on.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { useChartAxisTargets } from '../../charts/plot/axis-targets'
import { CHART_BORDER } from '../../charts/plot/chart-constants'
import { CHIP_CLASS } from '../../charts/plot/chart-hover-chip'
import { formatMetricValue } from '../../contract/figure-format'
import {
  TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT,
  TIKTOK_SHOP_NOT_READY_TEXT,
  TIKTOK_SHOP_SLIM_COPY,
} from '../../data/tiktok/tiktok-shop-copy'
import { tiktokShopMoneyOrNotReady } from '../../data/tiktok/tiktok-shop-performance'
import {
  TIKTOK_SHOP_CHART_STEPS,
  tiktokShopChartDayLabels,
  tiktokShopChartLoneDays,
  tiktokShopChartMoneyTick,
  tiktokShopChartPath,
  tiktokShopChartTop,
  tiktokShopChartX,
  tiktokShopChartY,
} from './shop-chart'
import { amountOf, type ShopDay } from './shop-figures'
import { Badge } from './tiktok-marks'

const GMV_COLOR = 'rgb(var(--chart-series-0))'
const ORDERS_COLOR = 'rgb(var(--chart-series-3))'
/** Past this part of the width, a day's tip opens to the left. */
const TIP_FLIP_PERCENT = 60
/** More targets of full width would overlap. */
const FIXED_TARGET_MAX_DAYS = 7
/**
 * In pixels, and an upper bound only: where days lie closer together than this, their spacing
 * wins.
 */
const FIXED_TARGET_WIDTH = 44

/**
 * Runs from 0 through the last step, so there is one more line than there are steps. Grid lines
 * and scale labels both map over it, which keeps a label for every line.
 */
const GRID_STEPS = Array.from({ length: TIKTOK_SHOP_CHART_STEPS + 1 }, (_, step) => step)

type Series = 'gmv' | 'orders'
type Shown = Readonly<Record<Series, boolean>>
type TikTokShopDailyChartProps = { readonly days: readonly ShopDay[]; readonly currency: string }

/** Sales and orders by day, each on a scale of its own. */
export function TikTokShopDailyChart({ days, currency }: TikTokShopDailyChartProps) {
  const [shown, setShown] = useState<Shown>({ gmv: true, orders: true })
  const [hovered, setHovered] = useState<number | null>(null)
  const [focused, setFocused] = useState<number | null>(null)
  // The pointer goes before the keyboard, and once it leaves, the tip returns to the focused day.
  // It has to be `??`, since index 0 is a day like the others.
  const active = hovered ?? focused
  // Both tops are worked out whether or not a series is on, so a click in the legend never
  // rescales the line that stays.
  const { gmv, orders, gmvTop, ordersTop } = useMemo(() => seriesOf(days), [days])
  const labels = useMemo(() => tiktokShopChartDayLabels(days), [days])
  const readings = days.map((day) => readingsOf(day, currency, shown))
  // Undefined also when `days` got shorter and the index now points past the end; then no tip is
  // drawn.
  const activeReadings = active === null ? undefined : readings[active]
  const x = (index: number) => tiktokShopChartX(index, days.length)

  return (
    <section aria-label={TIKTOK_SHOP_SLIM_COPY.chart} className="mt-4">
      <Legend shown={shown} onToggle={(series) => setShown((last) => ({ ...last, [series]: !last[series] }))} />
      <div className="mt-3 grid grid-cols-[auto_minmax(0,1fr)_auto] gap-x-2 pt-2 text-secondary type-label [text-transform:none]">
        <ScaleLabels side="left" textOf={(step) => moneyLabel(step, { gmv, orders, gmvTop }, currency)} />
        <div className="relative h-52">
          <svg
            aria-hidden
            viewBox="0 0 100 100"
            preserveAspectRatio="none"
            className="absolute inset-0 size-full overflow-visible"
          >
            {GRID_STEPS.map((step) => {
              // The view box is 100 high whatever the card's size, so a step is a plain percentage
              // of it.
              const y = (step / TIKTOK_SHOP_CHART_STEPS) * 100
              // The box is stretched unevenly to fill the plot. Without the non-scaling stroke,
              // the lines' thickness would stretch with it.
              return <path key={step} d={`M0 ${y}H100`} stroke={CHART_BORDER} vectorEffect="non-scaling-stroke" />
            })}
            {shown.gmv && <SeriesLine values={gmv} top={gmvTop} color={GMV_COLOR} />}
            {shown.orders && <SeriesLine values={orders} top={ordersTop} color={ORDERS_COLOR} />}
          </svg>
          <DayTargets readings={readings} xOf={x} onHover={setHovered} onFocus={setFocused} />
          {activeReadings && active !== null && <DayTip readings={activeReadings} x={x(active)} />}
        </div>
        <ScaleLabels side="right" textOf={(step) => formatMetricValue((ordersTop / TIKTOK_SHOP_CHART_STEPS) * step)} />
        <div aria-hidden className="relative col-start-2 mt-2 h-4">
          {labels.map((label, index) =>
            label === null ? null : (
              <span
                // biome-ignore lint/suspicious/noArrayIndexKey: see below.
                key={index}
                className="absolute -translate-x-1/2 whitespace-nowrap"
                style={{ left: `${x(index)}%` }}
              >
                {label}
              </span>
            ),
          )}
        </div>
      </div>
    </section>
  )
}

/**
 * Missing values stay null in the series, so that a line can break there instead of dropping to
 * zero.
 */
function seriesOf(days: readonly ShopDay[]) {
  const gmv = days.map(amountOf)
  const orders = days.map((day) => day.orders)
  // Null counts as 0 here only, in the search for the largest. Starting from 0 also gives an
  // answer for no days at all, or for days without a value.
  const largest = (values: readonly (number | null)[]) =>
    values.reduce<number>((top, value) => Math.max(top, value ?? 0), 0)
  // The flag is on for orders, which are counts: with it a largest of 3 gives a top of 4, while
  // money may get a top such as 0.4.
  return {
    ...{ gmv, orders },
    gmvTop: tiktokShopChartTop(largest(gmv), false),
    ordersTop: tiktokShopChartTop(largest(orders), true),
  }
}

type MoneyScale = Pick<ReturnType<typeof seriesOf>, 'gmv' | 'orders' | 'gmvTop'>

/** Without amounts, the scale says why there are none. */
function moneyLabel(step: number, { gmv, orders, gmvTop }: MoneyScale, currency: string): string {
  // One known amount is enough for a scale of money; the other days are gaps in the line. With a
  // top of 20 and four steps, step 3 would read as 15.
  if (gmv.some((value) => value !== null)) {
    return tiktokShopChartMoneyTick((gmvTop / TIKTOK_SHOP_CHART_STEPS) * step, currency)
  }
  const isReady = orders.some((value) => value !== null)
  if (!isReady) return TIKTOK_SHOP_NOT_READY_TEXT
  // Orders came in without money, so the reason stands once, at the top line. The other steps
  // still return a text, since each label keeps its place in the column.
  return step === TIKTOK_SHOP_CHART_STEPS ? TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT : ''
}

type ScaleLabelsProps = { readonly side: 'left' | 'right'; readonly textOf: (step: number) => string }

/** Each label stands in the middle of its line, and is as large on a narrow card as on a wide one. */
function ScaleLabels({ side, textOf }: ScaleLabelsProps) {
  // The reversed column puts step 0 at the bottom. Labels of no height, spread evenly, centre on
  // the grid lines, but only while this height equals that of the plot.
  return (
    <div
      aria-hidden
      className={`flex h-52 flex-col-reverse justify-between tabular-nums ${side === 'left' ? 'items-end' : 'items-start'}`}
    >
      {GRID_STEPS.map((step) => (
        <span key={step} className="flex h-0 items-center whitespace-nowrap">
          {textOf(step)}
        </span>
      ))}
    </div>
  )
}

type SeriesLineProps = { readonly values: readonly (number | null)[]; readonly top: number; readonly color: string }

/**
 * The path alone shows nothing for a day whose neighbours are missing. For 4, 2, null, 1, null it
 * draws the first two days and merely moves to the fourth, so that one gets a dot.
 */
function SeriesLine({ values, top, color }: SeriesLineProps) {
  // The round cap is what makes a path of no length visible at all.
  const line = { stroke: color, fill: 'none', strokeLinecap: 'round', vectorEffect: 'non-scaling-stroke' } as const
  return (
    <>
      <path d={tiktokShopChartPath(values, top)} strokeWidth={2} strokeLinejoin="round" {...line} />
      {tiktokShopChartLoneDays(values).map((index) => {
        const place = `${tiktokShopChartX(index, values.length)} ${tiktokShopChartY(values[index] ?? 0, top)}`
        // A line without length is a dot that the plot's width doesn't stretch.
        return <path key={index} d={`M${place}h0`} strokeWidth={6} {...line} />
      })}
    </>
  )
}

/** The day, then a line for each series that is on. */
function readingsOf(day: ShopDay, currency: string, shown: Shown): readonly [string, ...string[]] {
  const { gmvSeries, ordersSeries } = TIKTOK_SHOP_SLIM_COPY
  // Null orders mark a day that isn't ready, and its money is then described the same way. A day
  // with orders but no amount says that money isn't available.
  const missing = day.orders === null ? TIKTOK_SHOP_NOT_READY_TEXT : TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT
  const orders = day.orders === null ? TIKTOK_SHOP_NOT_READY_TEXT : formatMetricValue(day.orders)
  // The day always comes first, even with both series off, because the tip takes the first entry
  // as its heading. A date that can't be formatted is shown as it came.
  return [
    mediumUtcDay(day.date) ?? day.date,
    ...(shown.gmv ? [`${gmvSeries} ${tiktokShopMoneyOrNotReady(day.gmv, currency, missing)}`] : []),
    ...(shown.orders ? [`${ordersSeries} ${orders}`] : []),
  ]
}

type DayTargetsProps = {
  readonly readings: readonly (readonly string[])[]
  readonly xOf: (index: number) => number
  readonly onHover: (index: number | null) => void
  readonly onFocus: (index: number | null) => void
}

/** A button on every day. They are one tab stop, and the arrow keys walk them. */
function DayTargets({ readings, xOf, onHover, onFocus }: DayTargetsProps) {
  const { targets, onKeyDown } = useChartAxisTargets()
  // One day would otherwise divide by zero; it gets the full 100. Five days lie 25 apart.
  const spacing = 100 / Math.max(1, readings.length - 1)
  // Seven days lie about 16.7% apart: 50px in a plot of 300px, so the fixed 44px applies, but 33px
  // in one of 200px, so the spacing does. From eight days on, the targets touch and leave no gap
  // between them.
  const width = readings.length <= FIXED_TARGET_MAX_DAYS ? `min(${FIXED_TARGET_WIDTH}px, ${spacing}%)` : `${spacing}%`
  return (
    <ul className="absolute inset-0" onPointerLeave={() => onHover(null)}>
      {readings.map((lines, index) => (
        <li
          // biome-ignore lint/suspicious/noArrayIndexKey: a payload can repeat a day, and days never move.
          key={index}
          className="absolute inset-y-0 -translate-x-1/2"
          style={{ left: `${xOf(index)}%`, width }}
        >
          <button
            type="button"
            ref={(button) => {
              // Stored by day index, the same index that the key handler is given. React passes
              // null here when a button goes away.
              targets.current[index] = button
            }}
            tabIndex={index === 0 ? 0 : -1}
            className="absolute inset-0 cursor-default rounded-tick focus-visible:-outline-offset-2"
            onPointerEnter={() => onHover(index)}
            onPointerMove={() => onHover(index)}
            onPointerLeave={() => onHover(null)}
            onFocus={() => onFocus(index)}
            onBlur={() => onFocus(null)}
            onKeyDown={(event) => onKeyDown(event, index)}
          >
            <span className="sr-only">{lines.join(', ')}</span>
          </button>
        </li>
      ))}
    </ul>
  )
}

function DayTip({ readings: [day, ...lines], x }: { readonly readings: readonly string[]; readonly x: number }) {
  // A day at 75 is placed 25% plus 8px from the right edge, so its tip grows to the left. A day at
  // exactly 60 still opens to the right.
  const place = x > TIP_FLIP_PERCENT ? { right: `calc(${100 - x}% + 8px)` } : { left: `calc(${x}% + 8px)` }
  return (
    <div aria-hidden className={`${CHIP_CLASS} top-0 tabular-nums`} style={place}>
      <p className="font-semibold">{day}</p>
      {lines.map((line) => (
        <p key={line}>{line}</p>
      ))}
    </div>
  )
}

type LegendProps = { readonly shown: Shown; readonly onToggle: (series: Series) => void }

function Legend({ shown, onToggle }: LegendProps): ReactNode {
  // `as const` keeps each `series` a literal, so it can index `shown`. `figure` is the key by
  // which `Badge` looks up its word.
  const entries = [
    { series: 'gmv', label: TIKTOK_SHOP_SLIM_COPY.gmvSeries, color: GMV_COLOR, figure: 'daily_gmv' },
    { series: 'orders', label: TIKTOK_SHOP_SLIM_COPY.ordersSeries, color: ORDERS_COLOR, figure: 'daily_orders' },
  ] as const
  return (
    <div className="flex gap-2">
      {entries.map(({ series, label, color, figure }) => (
        <button
          key={series}
          type="button"
          aria-pressed={shown[series]}
          className="flex min-h-7 items-center gap-1.5 rounded-control px-2 text-secondary type-caption hover:bg-hover pointer-coarse:min-h-11"
          onClick={() => onToggle(series)}
        >
          <span
            aria-hidden
            className="size-2 rounded-full"
            style={shown[series] ? { background: color } : { border: `1px solid ${color}` }}
          />
          <span className={shown[series] ? '' : 'line-through'}>{label}</span>
          <Badge figure={figure} />
        </button>
      ))}
    </div>
  )
}
