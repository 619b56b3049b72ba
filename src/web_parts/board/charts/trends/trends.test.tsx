/*
 * Checks the trend helpers as plain functions first, then whole cards rendered into a DOM. The
 * pure tests pin down label positions, pointer lookup, line names and the cut to the newest
 * points. The rendered ones compare visible text with what assistive technology gets. Days and
 * widths are passed in as fixed values, so the pure results don't depend on the clock or on
 * layout.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { sampleTrend, sampleValues } from './sample-trends'
import { TrendChartView } from './trend-chart-view'
import {
  trendLineDayLabels,
  trendLineEdges,
  trendLineIsolatedIndices,
  trendLineNearestIndex,
} from './trend-line-format'
import { trendFootnotes } from './trend-notes'
import { trendYearAxisTickIndices, trendYearHoverAnchor, trendYearLinesView, trendYearNames } from './trend-year-lines'
import { trendPlot } from './use-trend-plot'

// The steps may differ by one, as in 0, 3, 5, 8, 10, 13, but the first and last index are always
// there. Up to the maximum each period is labelled, and zero periods give an empty list.
test.each([
  [30, [0, 5, 10, 15, 19, 24, 29]],
  [14, [0, 3, 5, 8, 10, 13]],
  [8, [0, 2, 4, 5, 7]],
  [3, [0, 1, 2]],
  [0, []],
])('of %d periods, %j have a label', (count, indices) => {
  expect(trendYearAxisTickIndices(count)).toEqual(indices)
})

test('fewer labels stand under a narrower plot, and the first and the last one are never shortened', () => {
  const labels = Array.from({ length: 30 }, (_, day) => `Mar ${day + 1}`)
  const shownAt = (width: number) => trendLineDayLabels(labels, width).shown.size
  expect([800, 200, 120, 40].map(shownAt)).toEqual([7, 5, 3, 2])
  expect(trendLineDayLabels(labels, 40).slotCount).toBe(0)
  // Holds only the fields that the edges are worked out from: a long first label and a short last
  // one.
  const view = { axisTickIndices: [0, 1], rows: [{ axisLabel: 'September 21' }, { axisLabel: 'x' }] }
  expect(trendLineEdges(view, 24)).toEqual({ left: 19, right: 20 })
})

test('the pointer reads the nearest day, also beside the plot', () => {
  // The figures fit a plot of 160 - 40 - 20 = 100 px with six points 20 px apart. So 59 is nearest
  // to point 1, while 0 and 300 are held to the first and the last point.
  const nearest = [0, 40, 59, 61, 140, 300].map((x) => trendLineNearestIndex(x, 160, 40, 20, 6))
  expect(nearest).toEqual([0, 0, 1, 1, 5, 5])
  // Indices 2 and 3 have each other; 0 and 5 have only a gap beside them.
  expect([...trendLineIsolatedIndices([1, null, 2, 3, null, 4])]).toEqual([0, 5])
})

/**
 * Shared by the next two tests. Only the first week has a prior, and the last week is still
 * running.
 */
const yearly = sampleTrend({
  values: [10, 20, 30],
  priors: [8, null, null],
  mode: 'prior_year',
  grain: 'week',
  inProgress: true,
})

test('last year ends where its figures do, and a gap says so', () => {
  const view = trendYearLinesView(yearly, '2026-03-20')
  expect(view).toMatchObject({ thisYearEnd: 2, lastYearEnd: 0, names: { current: 'This year', prior: 'Last year' } })
  expect(view?.rows[0]?.readout).toBe('W10\nThis year · €10.00\nLast year (Mar 3) · €8.00')
  expect(view?.rows[2]?.reading).toBe('W12 (2026-03-16) · This year €30.00 · in progress · Last year no figure')
  // Passes a count of 1, which would otherwise give 0 / 0.
  expect(trendYearHoverAnchor(view?.rows.slice(0, 1) ?? [], 0, 1, 40).xFraction).toBe(0.5)
})

test.each([
  ['2026-02-02', '2026-04-26', 'This year', 'Last year'],
  ['2024-02-05', '2024-04-28', '2024', '2023'],
  ['2025-12-01', '2026-01-25', 'Selected period', 'Last year'],
])('the lines from %s to %s are "%s" and "%s"', (startDate, endDate, current, prior) => {
  // Replaces only the window and leaves the 2026 labels alone, so the expected names show that the
  // window decides.
  const comparison = yearly.comparison && { ...yearly.comparison, currentWindow: { startDate, endDate } }
  expect(trendYearNames({ ...yearly, ...(comparison && { comparison }) }, '2026-03-20')).toEqual({ current, prior })
})

test('a card draws its newest points, beside their own counterparts', () => {
  const series = sampleTrend({ values: sampleValues(40), priors: sampleValues(40, 300) })
  const plot = trendPlot(series, 30)
  expect(plot.plotted.points).toEqual(series.points.slice(10))
  expect(plot.plotted.comparison?.points).toEqual(series.comparison?.points.slice(10))
  // Index 10 is Mar 12 and index 39 is Apr 10. The comparison has no line of its own here, because
  // a capped plot leaves it out.
  expect(trendFootnotes(series, plot)).toEqual(['Mar 12–Apr 10, 2026 (last 30)'])
  expect(trendPlot(series, 90).capped).toBe(false)
})

test('the chip of a bar says what a screen reader hears', async () => {
  const { container } = render(
    <TrendChartView title="Sales" series={sampleTrend({ values: [40, -20], priors: [30, null] })} compare={null} />,
  )
  // Waits for the bar instead of reading it at once, since it may not be there after the first
  // render.
  const bar = await screen.findByRole('button', { name: /^2026-03-03: -€20.00/ })
  fireEvent.focus(bar)
  // The chip is hidden from the accessibility tree, so it is looked up by its text and not by a
  // role.
  const chip = [...container.querySelectorAll('[aria-hidden]')].find(
    ({ textContent }) => textContent === bar.textContent,
  )
  expect(chip).toBeTruthy()
  expect(container.querySelector('[data-baseline]')).toBeTruthy()
})

test('a trend of zeros says so, and why it has no comparison', () => {
  const zeros = sampleTrend(
    { values: [0, 0] },
    { unit: 'orders', isMoney: false, comparisonUnavailable: 'Too long ago.' },
  )
  const { container } = render(
    <TrendChartView title="Orders" series={zeros} compare={{ mode: 'previous_period', off: false }} />,
  )
  // Matches the whole text, so a stray label or footnote would fail the test too.
  expect(container.textContent).toBe('OrdersNo orders recorded in this range.Too long ago.')
})
