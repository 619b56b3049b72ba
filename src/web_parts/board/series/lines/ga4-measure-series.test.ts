/*
 * Checks how a Google Analytics report with several metrics becomes lines over one calendar. The
 * `read` helper builds the report from rows of a period code and its cells. The cases cover which
 * missing days become 0, how weeks are labelled, and what is refused.
 */
import { expect, test } from 'vitest'
import { ga4ReportMeasureSeries } from './ga4-measure-series'

type Rows = readonly (readonly [string, ...string[]])[]

/**
 * `rowCount` matches the rows unless a test sets it higher, which makes the report a partial read.
 */
function read(
  dimension: string,
  metrics: Readonly<Record<string, string>>,
  rows: Rows,
  groupBy?: string,
  rowCount = rows.length,
) {
  const report = {
    rowCount,
    dimensionHeaders: [{ name: dimension }],
    metricHeaders: Object.entries(metrics).map(([name, type]) => ({ name, type })),
    rows: rows.map(([code, ...cells]) => ({
      dimensionValues: [{ value: code }],
      metricValues: cells.map((value) => ({ value })),
    })),
  }
  return ga4ReportMeasureSeries('ga4.report', report, Object.keys(metrics), groupBy, 60, {
    ...{ preserveSourceOrder: true, keepEmptyCategories: true, ownScaleForASecondKind: true },
  })
}

const COUNT = 'TYPE_INTEGER'
/**
 * The second of March is left out, so that a test can see whether it is filled in.
 */
const TWO_DAYS: Rows = [
  ['20260301', '4', '0.5'],
  ['20260303', '6', '0.45'],
]

test('a day that the report leaves out is 0 for counts, and missing for a rate', () => {
  expect(read('date', { sessions: COUNT, engagedSessions: COUNT }, TWO_DAYS)).toMatchObject({
    labels: ['2026-03-01', '2026-03-02', '2026-03-03'],
    series: [{ measure: 'Sessions', slices: [{ value: 4 }, { value: 0 }, { value: 6 }] }, {}],
  })
  expect(read('date', { sessions: COUNT, bounceRate: 'TYPE_FLOAT' }, TWO_DAYS)).toMatchObject({
    labels: ['2026-03-01', '2026-03-03'],
    series: [{}, { format: 'percent', slices: [{ value: 50 }, { value: 45 }] }],
  })
})

test('a day that a short read didn’t reach is no 0', () => {
  // The report claims 30 rows and holds two, so the missing day may be among the unread ones.
  const short = read('date', { sessions: COUNT }, TWO_DAYS, undefined, 30)
  expect(short).toMatchObject({ labels: ['2026-03-01', '2026-03-03'] })
})

test('days that lie centuries apart aren’t filled in', () => {
  const rows: Rows = [
    ['00010101', '4'],
    ['20260303', '6'],
  ]
  // Filling this span would take some 740,000 days.
  expect(read('date', { sessions: COUNT }, rows)).toMatchObject({ labels: ['0001-01-01', '2026-03-03'] })
})

test('weeks are named by their Mondays', () => {
  const rows: Rows = [
    ['202053', '1'],
    ['202153', '2'],
    ['202610', '3'],
  ]
  // Week 53 exists in 2020 but not in 2021, so the middle row gets no label and is dropped.
  expect(read('isoYearIsoWeek', { sessions: COUNT }, rows)).toMatchObject({ labels: ['2020-12-28', '2026-03-02'] })
})

// A repeated day is not filled or merged: both rows reach the shared axis, which refuses them.
test.each([
  [
    'a day twice',
    'date',
    { sessions: COUNT },
    [
      ['20260301', '1'],
      ['20260301', '2'],
    ],
    undefined,
    'duplicate-category',
  ],
  [
    'a length of time',
    'date',
    { sessions: COUNT, userEngagementDuration: 'TYPE_SECONDS' },
    TWO_DAYS,
    undefined,
    'shared-axis',
  ],
  ['an axis of countries', 'date', { sessions: COUNT }, TWO_DAYS, 'country', 'unknown-axis'],
  ['an axis that was not read', 'date', { sessions: COUNT }, TWO_DAYS, 'yearMonth', 'unknown-axis'],
] as const)('%s is refused', (_name, dimension, metrics, rows, groupBy, code) => {
  expect(read(dimension, metrics, rows, groupBy)).toMatchObject({ kind: 'refusal', code })
})
