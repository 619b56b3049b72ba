/*
 * Checks the split of one Google Analytics measure into parts over time, and the period codes that
 * its axis is filled with. A helper builds a daily report by channel from short rows. Beside fixed
 * examples, a run of generated reports tests the main rule: what is drawn adds up to what was
 * reported for the periods shown.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../../tests/first-seed'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { nextPeriodCode, withEveryPeriodBetween } from './period-codes'
import { normalizeSplitSeries, SPLIT_OTHER_LABEL, SPLIT_SERIES_MAX, splitFoldNote } from './split-series'

type Row = readonly [code: string, part: string, value: number]

/**
 * Values are sent as text, as in a real report. The extra fields come last, so a case can replace
 * even the metric headers.
 */
function read(rows: readonly Row[], { metric = 'sessions', more = {}, mode = 'stacked' as const } = {}) {
  const data = {
    dimensionHeaders: [{ name: 'date' }, { name: 'channel' }],
    metricHeaders: [{ name: metric }],
    rows: rows.map(([code, part, value]) => ({
      dimensionValues: [{ value: code }, { value: part }],
      metricValues: [{ value: String(value) }],
    })),
    ...more,
  }
  return normalizeSplitSeries({ source: 'ga4.report', data, metric, bucket: 'day', seriesBy: 'channel', mode })
}

test('a day without a part is 0, and a day without any stays on the axis', () => {
  // Sep 2 and 3 have no row and must still appear, as 0. Email comes first because its total of 6
  // is larger than 4.
  expect(
    read([
      ['20260901', 'Direct', 4],
      ['20260904', 'Email', 6],
    ]),
  ).toMatchObject({
    labels: ['2026-09-01', '2026-09-02', '2026-09-03', '2026-09-04'],
    series: [
      { measure: 'Email', unit: 'sessions', slices: [{ value: 0 }, { value: 0 }, { value: 0 }, { value: 6 }] },
      { measure: 'Direct' },
    ],
  })
})

test('money is in the currency of its report', () => {
  const split = read([['20260901', 'Direct', 4]], {
    metric: 'purchaseRevenue',
    more: { metadata: { currencyCode: 'EUR' } },
  })
  expect(split).toMatchObject({ series: [{ format: 'currency', currency: 'EUR' }] })
})

test('the parts of any report add up to its total', () => {
  // A fixed start gives the same 300 reports on each run, so a failure can be repeated.
  let state = FIRST_SEED
  const next = (below: number) => {
    // Math.imul keeps the product exact within 32 bits, and the mask keeps the state from going
    // negative.
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    // The lowest bits of such a generator repeat after a few steps, so they are shifted away.
    return (state >> 8) % below
  }
  for (let report = 0; report < 300; report += 1) {
    const rows = Array.from({ length: next(200) }, (): Row => {
      // Up to 70 days, more than the axis holds, so some reports lose their oldest days.
      const day = addDays('2026-01-01', next(70)).replaceAll('-', '')
      // The empty name and a real part called "Other" are likely draws, since both need care: one
      // has to be given a name, the other must not clash with the gathered part.
      return [day, ['', SPLIT_OTHER_LABEL, 'Email', ...'abcdefgh'][next(2 + next(10))] ?? '', next(9)]
    })
    const split = read(rows)
    if (split?.kind !== 'series') throw new Error(`No split, seed ${FIRST_SEED}, report ${report}`)
    const shown = new Set(split.labels.map((label) => label.replaceAll('-', '')))
    // Only rows on the axis count. The values are whole numbers, so the sums can be compared
    // exactly.
    const expected = rows.reduce((sum, [code, , value]) => sum + (shown.has(code) ? value : 0), 0)
    const drawn = split.series.flatMap(({ slices }) => slices).reduce((sum, { value }) => sum + (value ?? 0), 0)
    expect(drawn, `seed ${FIRST_SEED}, report ${report}`).toBe(expected)
    expect(split.series.length).toBeLessThanOrEqual(SPLIT_SERIES_MAX)
    // Two series with one name would mean that "Other" was used twice.
    expect(new Set(split.series.map(({ measure }) => measure)).size).toBe(split.series.length)
  }
})

test('the smallest parts fold into one', () => {
  // One part too many, with values from 9 down to 3. Five keep their names, and the last two fold
  // into 4 + 3 = 7.
  const parts = Array.from(
    { length: SPLIT_SERIES_MAX + 1 },
    (_, index): Row => ['20260901', `Part ${index}`, 9 - index],
  )
  const split = read(parts)
  expect(split).toMatchObject({ series: { 5: { measure: 'Other', slices: [{ value: 7 }] } }, split: { folded: 2 } })
  expect(split && 'split' in split && splitFoldNote(split)).toBe('Other gathers the 2 smallest parts')
  // Without the largest, six parts are left. They just fit, so nothing folds and each has a named
  // colour.
  expect(read(parts.slice(1))).toMatchObject({ split: { folded: 0, colourSlots: [0, 1, 2, 3, 4, 5] } })
})

// In the last case sessions is asked for, but the report's only column is totalUsers, so the
// refusal names the column that would have been drawn.
test.each([
  ['a rate', { metric: 'bounceRate' }, '"bounceRate" does not add up'],
  ['a report that was cut', { more: { rowCount: 1200 } }, 'sent 1 of the 1,200 rows'],
  [
    'a column of another measure',
    { more: { metricHeaders: [{ name: 'totalUsers' }] } },
    '"totalUsers" does not add up',
  ],
])('%s is refused', (_, options, reason) => {
  expect(read([['20260901', 'Direct', 4]], options)).toMatchObject({ reason: expect.stringContaining(reason) })
})

// ISO week 53 runs on into the new year, whereas week 53 of the plain yearWeek has no successor.
test.each([
  ['date', '20261231', '20270101'],
  ['yearMonth', '202612', '202701'],
  ['isoYearIsoWeek', '202653', '202701'],
  ['isoYearIsoWeek', '202652', '202653'],
  ['yearWeek', '202609', '202610'],
  ['yearWeek', '202653', null],
  ['date', '(other)', null],
])('after the %s %s comes %s', (dimension, code, next) => {
  expect(nextPeriodCode(code, dimension)).toBe(next)
})

test('no damaged code fills the axis for ever', () => {
  // The first two codes lie millions of days apart, and "x" is no date at all. The filling has to
  // stop at its limit.
  expect(withEveryPeriodBetween(['00010101', '99991231', 'x'], 'date').length).toBeLessThan(6000)
})
