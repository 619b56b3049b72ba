/*
 * Times three chart normalizers, each on a small payload and on one with ten times the rows,
 * without starting an app. Each entry in measure gives figureOf a function that first builds a
 * payload and then returns the reader to time, so building the data stays out of the measurement.
 * The readings run one after another, because each is awaited before the next begins.
 */
import { addDays } from '../../../src/renderer/shared/dates/day-text'
import { normalizeCategorySeries } from '../../../src/web_parts/board/series/categories/category-outcome'
import { normalizeLineMeasureSeries } from '../../../src/web_parts/board/series/lines/line-series'
import { normalizeTrendSeries } from '../../../src/web_parts/board/series/trends/normalize-trend-series'
import { type Figure, median, timeOf } from '../figure'

const FEW = 73
/** A dataset holds 5,000 rows at most. */
const FEW_ROWS = 500
/**
 * With 20 readings in each round, a reader runs 1,200 times for one size.
 */
const ROUNDS = 60
/** Charts are read several times for each render, and one reading alone is too short to time. */
const READINGS = 20

/** Ten times the rows take at most ten times as long. */
export async function measure(): Promise<Figure[]> {
  return [
    await figureOf('A trend beside the period before', (days) => {
      const data = ordersOver(days)
      return () => normalizeTrendSeries('shopify.orders', data, 'revenue', { compare: 'previous_period' })
    }),
    await figureOf('Categories of a payload of any shape', (count) => {
      const data = { rows: Array.from({ length: count }, (_, index) => ({ name: `Product ${index}`, revenue: index })) }
      return () => normalizeCategorySeries('shopify.product_sales', data, 'revenue')
    }),
    await figureOf(
      'The lines of a dataset',
      (days) => {
        const data = datasetOver(days)
        return () => normalizeLineMeasureSeries('dataset.user', data, ['Planned', 'Billed'], 'Day')
      },
      FEW_ROWS,
    ),
  ]
}

/**
 * The default of 73 rows is compared with 730. The dataset passes 500 instead, which brings its
 * larger payload to exactly the 5,000 rows a dataset may hold.
 */
async function figureOf(name: string, readerOf: (rows: number) => () => unknown, few = FEW): Promise<Figure> {
  const many = 10 * few
  const baseline = { name: `of ${few} rows`, value: await readingMs(readerOf(few)) }
  return { name: `${name}, of ${many} rows`, unit: 'ms', value: await readingMs(readerOf(many)), baseline }
}

async function readingMs(read: () => unknown): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    times.push(await timeOf(() => Array.from({ length: READINGS }, read)))
  }
  // Each time covers a whole round, so a median of 4 ms means 0.2 ms for one reading.
  return median(times) / READINGS
}

function datasetOver(days: number) {
  const columns = [
    { key: 'day', label: 'Day', type: 'date' },
    { key: 'planned', label: 'Planned', type: 'number' },
    { key: 'billed', label: 'Billed', type: 'number' },
  ]
  // The days run backwards from 1 January 2026, so the rows arrive newest first. Billed stays one
  // above planned, which keeps the two lines apart.
  const rows = Array.from({ length: days }, (_, index) => {
    return { day: addDays('2026-01-01', -index), planned: index, billed: index + 1 }
  })
  return { dataset: { columns, rows } }
}

function ordersOver(days: number) {
  const read = (start: string) => ({
    groupBy: 'day',
    currency: 'EUR',
    series: Array.from({ length: days }, (_, index) => {
      return { period: addDays(start, index), grossRevenue: index, orderCount: 1 }
    }),
  })
  // Both ends belong to the window, hence the minus one: 73 days from 2026-01-01 end on
  // 2026-03-14. The prior window then runs from 2025-10-20 to 2025-12-31, directly before the
  // current one.
  const windowFrom = (startDate: string) => ({ startDate, endDate: addDays(startDate, days - 1) })
  const [current, prior] = ['2026-01-01', addDays('2026-01-01', -days)]
  const trendPriorPeriod = {
    mode: 'previous_period',
    currentWindow: windowFrom(current),
    priorWindow: windowFrom(prior),
    rowLimit: days,
    report: read(prior),
  }
  return { ...read(current), trendPriorPeriod }
}
