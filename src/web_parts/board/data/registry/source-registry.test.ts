/*
 * Holds the registry, the labels, the measures and the connector presentations to one another, so
 * that a source added without its label, or with a connector that has no presentation, fails here.
 */
import { expect, test } from 'vitest'
import { presentationForKey } from '../../charts/presentation'
import { METRIC_MEASURES } from '../measures/metric-measures'
import { SOURCE_LABELS } from '../sources/source-labels'
import { isDataSourceId, SOURCE_REGISTRY, sourceConnectorType } from './source-registry'

test('every source has a label, and every measure belongs to a source', () => {
  expect(Object.keys(SOURCE_LABELS).sort()).toEqual(Object.keys(SOURCE_REGISTRY).sort())
  expect(Object.keys(METRIC_MEASURES).filter((source) => !isDataSourceId(source))).toEqual([])
  // Plain objects inherit `constructor`, so this fails if the lookup stops asking for own keys
  // only.
  expect(isDataSourceId('constructor')).toBe(false)
})

test("every source's connector has a name and an icon", () => {
  const connectors = new Set(Object.keys(SOURCE_REGISTRY).flatMap((source) => sourceConnectorType(source) ?? []))
  expect([...connectors].filter((type) => !presentationForKey(type))).toEqual([])
})
