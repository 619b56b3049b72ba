/*
 * Follows a Google Analytics payload from its raw form to rows, shares, a card headline and cell
 * text. The report helper builds the payload, and tableOf runs it through extractGa4Report and
 * throws when nothing comes back, so a test of a later step can't pass on a missing table. VISITS
 * is the shared fixture; a test that needs a variation spreads it into a new object and leaves it
 * unchanged.
 */
import { expect, test } from 'vitest'
import { formatFigure } from '../../contract/figure-format'
import { extractGa4Report, ga4DistinctRowCount, ga4Report } from './ga4-report'
import { ga4CellText, ga4TileHeadline } from './ga4-table'
import { ga4TableShare } from './ga4-table-share'

/**
 * Values pair with metrics by position and stay strings, also for numbers. `more` is spread last,
 * so it can add or replace top-level fields such as rowCount.
 */
function report(metrics: string[], rows: [string, ...string[]][], more = {}) {
  return {
    dimensionHeaders: [{ name: 'country' }],
    metricHeaders: metrics.map((name) => ({ name })),
    rows: rows.map(([country, ...values]) => ({
      dimensionValues: [{ value: country }],
      metricValues: values.map((value) => ({ value })),
    })),
    metadata: { currencyCode: 'EUR' },
    ...more,
  }
}

/**
 * The sessions add up to 100, so Norway's 30 is a share of 30.0%. The "(not set)" row counts
 * towards that total, but not as a country.
 */
const VISITS = report(
  ['sessions', 'bounceRate'],
  [
    ['Norway', '30', '0.4567'],
    ['(not set)', '70', '0.5'],
  ],
)

function tableOf(data: unknown) {
  const table = extractGa4Report(data)
  if (!table) throw new Error('no report')
  return table
}

test('finds a report inside two wrappers, and not inside three', () => {
  const twice = { data: { data: VISITS } }
  expect([ga4Report(twice), extractGa4Report(twice)?.rows.length, ga4Report({ data: twice })]).toEqual([
    VISITS,
    2,
    null,
  ])
})

test('counts every row that Google found, and shares only of a whole report', () => {
  // 250 reported rows less the one "(not set)" row at hand give 249.
  expect(ga4DistinctRowCount({ ...VISITS, rowCount: 250 })).toBe(249)
  const share = ga4TableShare(tableOf(VISITS), 'sessions')
  expect([share?.header, share?.cell(tableOf(VISITS).rows[0] ?? { dims: [], metrics: [] })]).toEqual([
    'Share of sessions',
    '30.0%',
  ])
  const users = tableOf(report(['activeUsers'], [['Norway', '3']]))
  expect(ga4TableShare(users, 'activeUsers')?.header).toBe('Share of active users')
  // With 2 of 250 rows at hand the total would be too low, so there is no share at all.
  expect(ga4TableShare(tableOf({ ...VISITS, rowCount: 250 }), 'sessions')).toBeNull()
  // Spain's blank value leaves the total unknown; reading it as 0 would give Norway 100%.
  expect(
    ga4TableShare(
      tableOf(
        report(
          ['sessions'],
          [
            ['Norway', '1'],
            ['Spain', ''],
          ],
        ),
      ),
      'sessions',
    ),
  ).toBeNull()
})

test.each([
  ['Bounce rate', undefined, '45.7%', 'Norway'],
  ['Visitors', 'sessions', '30', 'Sessions · Norway'],
  ['Visitors', 'checkouts', '—', 'This report has no Checkouts.'],
  ['Countries', 'distinct_rows', '1', null],
])('the card "%s" of %s shows %s', (title, measure, text, subLabel) => {
  const headline = ga4TileHeadline(title, tableOf(VISITS), VISITS, measure)
  expect([formatFigure(headline.figure), headline.subLabel]).toEqual([text, subLabel])
})

test('writes a cell by its metric', () => {
  const table = tableOf(report(['purchaseRevenue'], [['Norway', '12']]))
  expect([ga4CellText('Norway', 0, table), ga4CellText('12', 1, table)]).toEqual(['Norway', '€12.00'])
})
