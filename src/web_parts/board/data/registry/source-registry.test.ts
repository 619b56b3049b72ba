import { expect, test } from 'vitest'
import { METRIC_MEASURES } from '../measures/metric-measures'
import { SOURCE_LABELS } from '../sources/source-labels'
import { isDataSourceId, SOURCE_REGISTRY } from './source-registry'

test('every source has a label, and every measure belongs to a source', () => {
  expect(Object.keys(SOURCE_LABELS).sort()).toEqual(Object.keys(SOURCE_REGISTRY).sort())
  expect(Object.keys(METRIC_MEASURES).filter((source) => !isDataSourceId(source))).toEqual([])
  expect(isDataSourceId('constructor')).toBe(false)
})
