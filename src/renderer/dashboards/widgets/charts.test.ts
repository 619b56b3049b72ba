/*
 * Checks the arithmetic behind the charts without rendering anything: axis ticks and their labels,
 * line paths, the choice of period labels, and pie arcs. Some paths are compared as whole strings,
 * so a change in rounding or in the order of the points fails here too.
 */
import { expect, test } from 'vitest'
import { axisLabel, chartAxis, labelIndexes, linePath } from './chart-axis'
import { pieSlices } from './pie-slices'

test.each([
  { values: [0, 0], ticks: [0, 1] },
  { values: [Number.NaN], ticks: [0, 1] },
  { values: [0, 0.3], ticks: [0, 0.1, 0.2, 0.3] },
  { values: [-40, 60], ticks: [-50, -25, 0, 25, 50, 75] },
  { values: [1200, 5300], ticks: [0, 2000, 4000, 6000] },
])('the axis of $values has the ticks $ticks', ({ values, ticks }) => {
  // For -40 to 60 the span is 100 and a quarter of it is 25, so the ends move out to whole steps,
  // -50 and 75.
  expect(chartAxis(values).ticks).toEqual(ticks)
})

test.each([
  { value: 2000, unit: {}, label: '2K' },
  { value: 12.5, unit: { scale: 'percent' }, label: '12.5%' },
  { value: 0.05, unit: { scale: 'percent' }, label: '0.05%' },
  { value: 0.25, unit: {}, label: '0.25' },
  { value: 0.5, unit: { scale: 'money', currency: 'EUR' }, label: '€0.50' },
  { value: 2000, unit: { scale: 'money', currency: 'EUR' }, label: '€2K' },
  { value: 2000, unit: { scale: 'money', currency: 'points' }, label: '2K points' },
])('the tick $value reads "$label"', ({ value, unit, label }) => {
  expect(axisLabel(value, unit)).toBe(label)
})

test('a line starts anew after a gap', () => {
  expect(linePath([{ x: 0, y: 1 }, { x: 2, y: 3 }, null, { x: 4, y: 5 }])).toBe('M0.0 1.0L2.0 3.0M4.0 5.0')
})

test('as many labels as fit, evenly spread', () => {
  // Six labels of 100 fit into 600, so the step is 399 / 5 rounded up, which is 80.
  expect(labelIndexes(400, 600, 100)).toEqual([0, 80, 160, 240, 320])
  expect(labelIndexes(3, 600, 100)).toEqual([0, 1, 2])
  expect(labelIndexes(12, 80, 100)).toEqual([0])
})

test('a whole circle takes two arcs, also beside a part that nobody can see, and what is not positive takes none', () => {
  const [whole, nothing] = pieSlices([5, -2], 50, 48, 0)
  expect(whole?.path.match(/A/g)).toHaveLength(2)
  // The 1 beside 500,000 leaves a gap of about 0.0006 px, below the least gap, so the slice is
  // drawn as a whole circle.
  expect(pieSlices([1, 500_000], 50, 48, 0)[1]?.path).toBe(whole?.path)
  expect(nothing).toEqual({ path: '', share: 0 })
  expect(pieSlices([0, -1], 50, 48, 0).every(({ path }) => path === '')).toBe(true)
})

test('a ring segment of more than half sets the large-arc flag on both arcs', () => {
  const [most] = pieSlices([3, 1], 50, 48, 24)
  expect(most?.path).toBe('M50.00 2.00A48 48 0 1 1 2.00 50.00L26.00 50.00A24 24 0 1 0 50.00 26.00Z')
})
