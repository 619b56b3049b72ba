import { FIGURE_LOCALE } from '../../contract/figure-format'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'
import type { ShopDay } from './shop-figures'

/** Scales, lines and labels of the daily chart. Places are in percent of the plot, so that only the plot is stretched. */

export const TIKTOK_SHOP_CHART_STEPS = 4
const NICE_STEPS = [1, 2, 2.5, 5, 10]
const TIKTOK_SHOP_CHART_MAX_DAY_LABELS = 7

type Values = readonly (number | null)[]

/** A round number above the largest value. `counts` are whole, and so are their steps. */
export function tiktokShopChartTop(largest: number, counts: boolean): number {
  if (largest <= 0) return TIKTOK_SHOP_CHART_STEPS
  const raw = largest / TIKTOK_SHOP_CHART_STEPS
  const magnitude = 10 ** Math.floor(Math.log10(raw))
  const step = (NICE_STEPS.find((nice) => nice * magnitude >= raw) ?? 10) * magnitude
  return (counts ? Math.max(1, Math.ceil(step)) : step) * TIKTOK_SHOP_CHART_STEPS
}

/** "$1.5K". */
export function tiktokShopChartMoneyTick(value: number, currency: string): string {
  try {
    const digits = { minimumFractionDigits: 0, maximumFractionDigits: 3 }
    const format = { style: 'currency', currency, notation: 'compact', ...digits } as const
    return new Intl.NumberFormat(FIGURE_LOCALE, format).format(value)
  } catch (error) {
    if (!(error instanceof RangeError)) throw error
    return `${value} ${currency}`
  }
}

/** A single day stands in the middle. */
export function tiktokShopChartX(index: number, count: number): number {
  return count <= 1 ? 50 : (index / (count - 1)) * 100
}

export function tiktokShopChartY(value: number, top: number): number {
  return 100 - (value / top) * 100
}

/** A missing day interrupts the line. */
export function tiktokShopChartPath(values: Values, top: number): string {
  let path = ''
  let isDrawing = false
  for (const [index, value] of values.entries()) {
    if (value === null) {
      isDrawing = false
      continue
    }
    const x = tiktokShopChartX(index, values.length).toFixed(1)
    const command = isDrawing ? 'L' : path ? ' M' : 'M'
    path += `${command}${x} ${tiktokShopChartY(value, top).toFixed(1)}`
    isDrawing = true
  }
  return path
}

/** The days between two missing ones, which no line shows. */
export function tiktokShopChartLoneDays(values: Values): number[] {
  return values.flatMap((value, index) => {
    const isAlone = (values[index - 1] ?? null) === null && (values[index + 1] ?? null) === null
    return value !== null && isAlone ? [index] : []
  })
}

/** "Mar 2", "5", "8": a month is named once. */
export function tiktokShopChartDayLabels(days: readonly Pick<ShopDay, 'date'>[]): (string | null)[] {
  const every = Math.max(1, Math.ceil(days.length / TIKTOK_SHOP_CHART_MAX_DAY_LABELS))
  let named = ''
  return days.map(({ date }, index) => {
    if (index % every > 0) return null
    const text = shortUtcMonthDay(date)
    const [month, day, ...rest] = text.split(' ')
    if (!month || !day || rest.length > 0) return text
    const isNamed = month === named
    named = month
    return isNamed ? day : text
  })
}
