/*
 * Runs one workload row through the normalizer and checks which column each wording of the measure
 * draws, with the load ratio 0.85 as 85 where no count matches.
 */
import { expect, test } from 'vitest'
import { normalizeCategorySeries } from './category-outcome'

test.each([
  ['Hours', 34],
  ['hours_logged', 34],
  ['Capacity', 40],
  ['Tasks', 7],
  ['Hours left', 85],
  [null, 85],
])('a workload by "%s" draws %d', (metric, value) => {
  const row = { person: 'Ada', hoursLogged: 34, capacityHours: 40, openTasks: 7, loadRatio: 0.85 }
  const data = { source: 'workload.distribution', groupBy: 'person', rows: [row] }
  expect(normalizeCategorySeries('workload.distribution', data, metric)?.slices).toEqual([{ label: 'Ada', value }])
})
