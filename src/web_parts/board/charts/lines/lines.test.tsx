/*
 * Pins down what the charts say and where they place it: date labels, line modes, hover chips,
 * share stacks, axis ticks and line paths. The functions are called directly with small samples
 * and nothing is rendered. Expected texts are written out in full, so a change of wording or
 * separator fails here too.
 */
import { expect, test } from 'vitest'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { sampleMeasures } from '../categories/sample-categories'
import { linePath } from '../cockpits/board-charts'
import { projectedSaleTotal, salePaceLabel } from '../cockpits/channel-peaks-plot'
import { chartAxisTickInterval } from '../plot/slot-axis'
import { chartTicksWithin } from '../plot/value-scale'
import { stackedView } from '../stacks/stacked-view'
import { groupAxisLabels, lineDateLabels, storeSplitAxisLabels } from './line-date-labels'
import { lineHoverAnchor, lineView } from './line-view'

const from = (start: string, count: number, step = 1) =>
  Array.from({ length: count }, (_, index) => addDays(start, index * step))

// Only the first label is compared, as all labels of an axis are shortened alike or not at all.
// Fifty-three weeks stay whole because a week number would come twice. Months may skip one but
// must rise, so 2024-03 before 2024-01 stays as it is.
test.each([
  ['days of one year', from('2024-03-01', 14), 'Mar 1', 'Mar 1'],
  ['days over New Year', from('2024-12-25', 14), '2024-12-25', '2024-12-25'],
  ['ten weeks', from('2026-01-05', 10, 7), 'W2', 'W2 (2026-01-05)'],
  ['more weeks than a year has', from('2026-01-05', 53, 7), '2026-01-05', '2026-01-05'],
  ['months with a gap', ['2024-01', '2024-03', '2024-04'], 'Jan 2024', 'Jan 2024'],
  ['months out of order', ['2024-03', '2024-01'], '2024-03', '2024-03'],
  ['no dates', ['Bergen', '2024-01'], 'Bergen', 'Bergen'],
])('%s are named alike', (_what, labels, axis, reading) => {
  const named = lineDateLabels(labels)
  expect([named.axis[0], named.readings[0]]).toEqual([axis, reading])
})

test('days under the lines of stores are short', () => {
  // "Week 2" has a 2 where a date has its month, so the month lookup alone would find February.
  // The check for a real calendar date is what keeps the label whole.
  expect(storeSplitAxisLabels(['2026-03-03', 'Week 2'])).toEqual(['3 Mar', 'Week 2'])
  expect(storeSplitAxisLabels(['2026-03', '2026-04'])).toEqual(['Mar 2026', 'Apr 2026'])
})

// Crossing a year is fine as long as the short forms differ. Two dates that both shorten to "Dec
// 28" leave one distinct text for two labels, so the whole axis goes back to full dates.
test.each([
  [
    ['2026-12-28', '2027-01-04'],
    ['Dec 28', 'Jan 4'],
  ],
  [
    ['2025-12-28', '2026-12-28'],
    ['2025-12-28', '2026-12-28'],
  ],
  [
    ['Harbour Hall', '2026-12-28'],
    ['Harbour Hall', 'Dec 28'],
  ],
])('%j under groups of bars read %j', (labels, shown) => {
  expect(groupAxisLabels(labels)).toEqual(shown)
})

const options = { inProgressWeek: null, isSplit: false }
/**
 * Both measures lack a value on 2026-03-03, which makes it the one blank date. With `Rate` in
 * place of `Fees` that date has a value again.
 */
const money = sampleMeasures(from('2026-03-02', 5), { Sales: [10, null, 30, 20, 5], Fees: [1, null, 3, 2, 1] })
const rate = sampleMeasures(money.labels, { Rate: [1, 2, 3, 4, 5] }, { format: 'percent' })

test('the measures choose how lines are drawn', () => {
  const four = sampleMeasures(money.labels, { A: [1], B: [1], C: [1], D: [1] })
  const pair = { ...money, series: [...money.series.slice(0, 1), ...rate.series] }
  expect([money, pair, four].map((result) => lineView(result, options).mode)).toEqual(['plain', 'two-scales', 'stores'])
  expect(lineView(money, options)).toMatchObject({ blankDates: 1, plotRight: 0 })
  // With two scales the reading uses the short date, while the stores below keep the date as the
  // data names it.
  expect(lineView(pair, options).readings[1]).toBe('Mar 3 · Sales: no value · Rate: 2%')
  expect(lineView(four, options).rows[0]?.readout).toBe('2026-03-02\nA: €1.00\nB: €1.00\nC: €1.00\nD: €1.00')
})

test('two stores in two currencies have a scale each, and a point names all its days', () => {
  // Only the currencies differ here. That is enough for two scales, since the mode looks at the
  // units before it looks at `isSplit`.
  const [dollars, yen] = money.series.map((line, index) => ({ ...line, currency: ['USD', 'JPY'][index] ?? null }))
  const spans = money.labels.map((day) => `${day} to the next`)
  const split = { ...money, spans, series: [dollars, yen].filter((line) => line !== undefined) }
  const view = lineView(split, { ...options, isSplit: true })
  expect([view.mode, view.scales.length]).toEqual(['two-scales', 2])
  // `isSplit` still decides the axis label, hence "2 Mar" and not "Mar 2". The readout takes its
  // name from `spans`, which go before any label.
  expect(view.rows[0]).toMatchObject({ axisLabel: '2 Mar', readout: expect.stringContaining('2026-03-02 to the next') })
})

test('a chip names the dates that it was opened for, or goes', () => {
  const view = lineView(money, options)
  const position = { start: 2, labels: money.labels.slice(2, 4), count: 5 }
  // The position covers the third and fourth of five dates, so its middle is (2 + 2 / 2) / 5 =
  // 0.6.
  expect(lineHoverAnchor(view, position)).toMatchObject({ xFraction: 0.6, xInset: view.plotLeft })
  // The dates move on by a day but are still five, so the count alone would not show that the
  // position is stale. Comparing the labels does.
  const later = lineView(sampleMeasures(from('2026-03-03', 5), { Sales: [1, 2, 3, 4, 5] }), options)
  expect(lineHoverAnchor(later, position)).toBeNull()
})

test('the columns of a share stack reach the top, and say their values', () => {
  const parts = sampleMeasures(['Bergen', 'Ghent'], { Search: [30, 5], Ads: [10, null] })
  const [first, second] = stackedView(parts, 'percent').columns
  // Bergen has 30 and 10 of 40. Ghent's missing part counts as 0 in the sizes, so its other part
  // fills the column, and the note has to say so.
  expect([first?.sizes, second?.sizes]).toEqual([
    [0.75, 0.25],
    [1, 0],
  ])
  expect(first?.reading).toBe('Bergen · Search: €30.00 (75%) · Ads: €10.00 (25%)')
  expect(second?.readout).toContain('Ads: —')
  expect(stackedView(parts, 'percent').notes).toEqual([
    'A value is missing for Ghent, so its shares are those of the other parts',
  ])
})

test('axes have round numbers and labels with room', () => {
  // Ticks stay inside the range and do not widen it: 60 and 100 are left out. A range of a single
  // value gets that value as its tick.
  expect(chartTicksWithin(61, 96, 3)).toEqual([70, 80, 90])
  expect(chartTicksWithin(-9910, 22_124, 4)).toEqual([0, 10_000, 20_000])
  expect(chartTicksWithin(5, 5, 3)).toEqual([5])
  expect(chartAxisTickInterval(from('2026-03-02', 60), 600)).toBe(8)
  expect(chartAxisTickInterval(['Bergen', 'Ghent'], 600)).toBe(1)
  // The age groups are longer texts than these weeks and still get an interval of 1, so the length
  // of a label does not settle it alone.
  expect(chartAxisTickInterval(['2026 wk 9', '2026 wk 10', '2026 wk 11'], 150)).toBe(2)
  expect(chartAxisTickInterval(['18–24 years', '25–34 years', '35–44 years'], 150)).toBe(1)
})

test('a missing week lifts the pen, and a sale goes on at its pace', () => {
  const x = (index: number) => 10 * index
  // The point after the gap starts with a new M, so no line bridges the missing week. It keeps its
  // own x of 20.
  expect(linePath([1, null, 3], x, (value) => value)).toBe('M0.0,1.0M20.0,3.0')
  expect(linePath([1, 2], x, (value) => value)).toBe('M0.0,1.0L10.0,2.0')
  const pace = { label: 'Sale', done: 5000, daysIn: 10, daysLeft: 20, goal: 50_000 }
  // 5000 in 10 days is 500 a day. Twenty more days add 10,000, which makes 15,000.
  expect(salePaceLabel(pace)).toBe('Sale · projected $15.0K of $50.0K goal')
  // Without a day behind it a sale has no pace, so the projection is what is done so far.
  expect(projectedSaleTotal({ ...pace, daysIn: 0 })).toBe(5000)
})
