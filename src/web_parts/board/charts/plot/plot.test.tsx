/*
 * Checks the helpers beneath the charts: text fitting, value scales and their labels, pointer
 * targets, keyboard focus and the place of the hover chip. Most cases call pure functions with
 * fixed numbers, and the few that need a DOM render a small component first. Expected values are
 * exact, so a change to a rounding rule or a gap shows up here.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { ChartAxisTargets, useChartAxisTargets } from './axis-targets'
import { SideChipLines } from './chart-hover-chip'
import { ellipsizeChartText, estimateChartTextWidth, truncateAxisLabel } from './chart-text'
import { chartAnchorX, clampChipPosition } from './chip-position'
import { chartTargetGroups, edgeAlignedTargetGroups, nearestPointWithinReach } from './target-groups'
import {
  chartValueScale,
  chartValueScalesSharingRungs,
  chartValueTickLabel,
  chartValueTickLabelCompact,
} from './value-scale'

test('text is estimated by its characters, and shortened to what fits', () => {
  expect(estimateChartTextWidth('$1,234', 12)).toBeCloseTo(42.84)
  expect(ellipsizeChartText('Sales', 5)).toBe('…')
  expect(ellipsizeChartText('Sales of May', 50)).toBe('Sales o…')
  // A width of 0 leaves the label whole, while 12 is too little for even one letter beside the
  // ellipsis.
  expect(truncateAxisLabel('Returning customers', 0)).toBe('Returning customers')
  expect(truncateAxisLabel('Ski', 12)).toBe('…')
  expect(truncateAxisLabel('Ski 🎿 and snow', 46)).toBe('Ski…') // Not half of the skis.
})

// Zero is always part of the range. For 870 and 1240 a quarter of 1240 is 310, which rounds up to
// a step of 500, and three steps reach 1500. Without any range, the step comes from 1 / 4, rounded
// up to 0.5, and four intervals are drawn.
test.each([
  { values: [], ticks: [0, 0.5, 1, 1.5, 2] },
  { values: [0, 0], ticks: [0, 0.5, 1, 1.5, 2] },
  { values: [870, 1240], ticks: [0, 500, 1000, 1500] },
  { values: [0.3, 0.7], ticks: [0, 0.2, 0.4, 0.6, 0.8] },
  { values: [-80, -10], ticks: [-80, -60, -40, -20, 0] },
  { values: [-300, 2400], ticks: [-1000, 0, 1000, 2000, 3000] },
])('a scale over $values has the ticks $ticks', ({ values, ticks }) => {
  expect(chartValueScale(values).ticks).toEqual(ticks)
})

test('the largest and the smallest numbers have a scale, too', () => {
  // Reaches are capped at 1e300, since four steps of 5e307 would overflow to Infinity. NaN is
  // skipped, which leaves the 1.
  for (const value of [Number.MAX_VALUE, -Number.MAX_VALUE, Number.MIN_VALUE, Number.NaN]) {
    expect(chartValueScale([value, 1]).ticks.length).toBeLessThan(12)
  }
})

test('two measures share their grid lines', () => {
  // Four intervals win here: steps of 10,000 up to 40,000 leave about a quarter empty, while five
  // would end at 50,000 and leave about 40%. The rate then runs to 2 in steps of 0.5.
  const [sales, rate] = chartValueScalesSharingRungs([12_400, 30_100], [0.4, 1.9])
  expect(sales.ticks).toHaveLength(rate.ticks.length)
  expect(sales.domain[1]).toBeGreaterThanOrEqual(30_100)
  expect(rate.domain[1]).toBeGreaterThanOrEqual(1.9)
})

const money = { kind: 'money', currency: 'USD' } as const
// Shortening goes by the top of the scale and not by the value, so all labels of one axis share a
// suffix: 7500 is "$7.5k" under 10,000, but 1500 stays "$1,500" under 2000.
test.each([
  { value: 1.5, top: 2, unit: money, label: '$1.50', compact: '$1.50' },
  { value: 7500, top: 10_000, unit: money, label: '$7.5k', compact: '$7.5k' },
  { value: 1500, top: 2000, unit: money, label: '$1,500', compact: '$1.5k' },
  { value: 2_500_000, top: 4_000_000, unit: money, label: '$2.5M', compact: '$2,500k' },
  { value: 0, top: 4_000_000, unit: money, label: '$0', compact: '$0' },
  { value: 10, top: 20, unit: { kind: 'percent' } as const, label: '10.0%', compact: '10.0%' },
  { value: 2500, top: 5000, unit: { kind: 'count' } as const, label: '2,500', compact: '2,500' },
  { value: 25_000, top: 50_000, unit: { kind: 'count' } as const, label: '25k', compact: '25k' },
])('$value is labelled $label, and $compact where there is little room', ({ value, top, unit, label, compact }) => {
  // The step decides the decimals: 0.5 gives "10.0%", and 2500 in thousands is 2.5, which allows
  // one digit.
  const step = { 10: 0.5, 1.5: 0.5, 2500000: 500_000 }[value] ?? 2500
  const scale = { ticks: [0, top], domain: [0, top] as const, step: value === 1500 ? 500 : step }
  expect(chartValueTickLabel(value, scale, unit)).toBe(label)
  expect(chartValueTickLabelCompact(value, scale, unit)).toBe(compact)
})

const spans = (groups: readonly { readonly span: number }[]) => groups.map(({ span }) => span)

test('rows that stand too close share a target', () => {
  expect(spans(chartTargetGroups(7, 0))).toEqual([1, 1, 1, 1, 1, 1, 1])
  // 72 px fit three targets of 24, so each spans ceil(10 / 3) = 4 rows. Only two whole groups fit
  // into 10, and the last takes the remaining 6.
  expect(spans(chartTargetGroups(10, 3 * 24))).toEqual([4, 6])
  expect(spans(edgeAlignedTargetGroups(3, 2 * 48))).toEqual([1, 1, 1])
  // Edge rows have half a slot. At 96 px that half is exactly 24 px wide, but at 94 px each end
  // needs two rows, and 2 + 2 exceeds the 3 there are.
  expect(spans(edgeAlignedTargetGroups(3, 2 * 47))).toEqual([3])
})

test('the nearest point within reach is found, and the later of two', () => {
  const places = [0.2, 0.2, 0.9].map((left) => ({ left, top: 0.5 }))
  const box = { width: 100, height: 100 }
  // Both first points are exactly 10 px away. A distance equal to the reach still counts, and a
  // tie goes to the later point, which is drawn on top when marks follow the same order.
  expect(nearestPointWithinReach(places, { x: 30, y: 50 }, box, 10)).toBe(1)
  expect(nearestPointWithinReach(places, { x: 50, y: 50 }, box, 10)).toBeNull()
})

/**
 * The hook has to run inside a component, and its state then lives as long as this one is mounted.
 */
function Targets({ rows }: { readonly rows: readonly string[] }) {
  return <ChartAxisTargets rows={rows} readings={rows} height={100} {...useChartAxisTargets()} />
}

test('the keys walk a plot from end to end, and stop there', () => {
  render(<Targets rows={['Mon', 'Tue', 'Wed']} />)
  const focused = () => document.activeElement?.textContent
  screen.getByRole('button', { name: 'Mon' }).focus()
  const presses = ['ArrowRight', 'End', 'ArrowRight', 'ArrowUp', 'Home', 'ArrowLeft'].map((key) => {
    // Each key goes to whatever has focus now, so the presses build on each other and their order
    // matters.
    fireEvent.keyDown(document.activeElement ?? document.body, { key })
    return focused()
  })
  expect(presses).toEqual(['Tue', 'Wed', 'Wed', 'Tue', 'Mon', 'Mon'])
  // Only the focused target stays in the tab order, which makes the whole plot a single tab stop.
  expect(screen.getAllByRole('button').map(({ tabIndex }) => tabIndex)).toEqual([0, -1, -1])
})

// The results leave 4 px between anchor and chip. Beside 176 the chip ends at 180 + 120 = 300 and
// just fits; beside 200 it would end at 324, so it flips to 200 - 4 - 120 = 76. Where both clips
// can't be met, the top one wins.
test.each([
  { anchorX: 150, anchorY: 34, left: 90, top: 0 },
  { anchorX: 20, anchorY: 10, left: 0, top: 14 },
  { anchorX: 290, anchorY: 100, left: 180, top: 66 },
  { anchorX: 176, anchorY: 150, placement: 'beside' as const, left: 180, top: 150 },
  { anchorX: 200, anchorY: 150, placement: 'beside' as const, clipBottom: 170, left: 76, top: 140 },
  { anchorX: 200, anchorY: 150, placement: 'beside' as const, clipTop: 145, clipBottom: 170, left: 76, top: 145 },
])('a chip for $anchorX, $anchorY stands at $left, $top', ({ left, top, ...anchor }) => {
  expect(clampChipPosition({ wrapWidth: 300, chipWidth: 120, chipHeight: 30, ...anchor })).toEqual({ left, top })
})

test('a fraction is a place between the insets', () => {
  const hover = { readout: '', x: 0, y: 0, xFraction: 0.5, xInset: 40, xEndInset: 12 }
  // The insets leave 352 - 40 - 12 = 300 px, and half of that after the first 40 is 190.
  expect(chartAnchorX(hover, 352)).toBe(190)
})

test('the stores of each block begin with the first colour, and a total has none', () => {
  const block = 'Mar 2\nTidewell: EU: €40\nOutlet: €2\nTotal: €42'
  const { container } = render(<SideChipLines readout={`${block}\n\n${block}`} />)
  const swatches = [...container.querySelectorAll<HTMLElement>('[style]')].map(({ style }) => style.backgroundColor)
  // Two stores in each of two blocks; the date and the total add none. A store's name may itself
  // hold a colon.
  expect(swatches).toHaveLength(4)
  expect(swatches.slice(0, 2)).toEqual(swatches.slice(2))
  expect(container.textContent).toContain('Tidewell: EU: €40')
})
