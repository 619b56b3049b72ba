/*
 * Checks how report rows become countries on a map, including the order, the shades and the
 * summary sentence. Each test builds a small Google Analytics report from rows of code, name and
 * value, and sends it through the normalizer.
 */
import { expect, test } from 'vitest'
import { geoMapShadeSteps, normalizeGeoMapSeries } from './geo-map-series'
import { geoMapSummary } from './geo-map-texts'

type Row = readonly [code: string, name: string, value: string]

function read(rows: readonly Row[], metric = 'sessions', more: object = {}) {
  const data = {
    dimensionHeaders: [{ name: 'countryId' }, { name: 'country' }],
    metricHeaders: [{ name: metric, type: metric.endsWith('Rate') ? 'TYPE_FLOAT' : 'TYPE_INTEGER' }],
    rows: rows.map(([code, name, value]) => ({
      dimensionValues: [{ value: code }, { value: name }],
      metricValues: [{ value }],
    })),
    ...more,
  }
  return normalizeGeoMapSeries('ga4.report', data, metric)
}

test('rows of one country are one, and unknown places are one too', () => {
  // "NO" and "no" add up to 15. The unset and the empty code both count as unknown and add up to
  // 3.
  const map = read([
    ['NO', 'Norway', '10'],
    ['(not set)', '(not set)', '2'],
    ['no', 'Norway', '5'],
    ['SG', 'Singapore', '20'],
    ['', '', '1'],
  ])
  expect(map).toMatchObject({
    countries: [
      { name: 'Singapore', value: 20, outlineId: '702' },
      { code: 'NO', value: 15, outlineId: '578' },
      { code: null, name: 'Unknown location', value: 3, outlineId: null },
    ],
    ...{ withoutOutline: 1, conflicted: 0 },
  })
  if (map?.kind !== 'series') throw new Error('No map')
  expect(geoMapSummary(map)).toBe('Map of sessions by country: 3 locations reported, highest in Singapore (20).')
  // The unknown location has no outline and so no shade, which leaves 20 on the top step and 15 on
  // the lowest.
  expect([...geoMapShadeSteps(map)]).toEqual([
    ['702', 4],
    ['578', 0],
  ])
})

test('a rate that came in parts has no value', () => {
  const rows: Row[] = [
    ['NO', 'Norway', '0.5'],
    ['NO', 'Norway', '0.25'],
    ['DE', 'Germany', '0.285'],
  ]
  const map = read(rows, 'bounceRate')
  // 0.5 and 0.25 can't be summed, so Norway has no value and ranks last.
  expect(map).toMatchObject({ conflicted: 1, countries: [{ name: 'Germany' }, { name: 'Norway', value: null }] })
  expect(map?.kind === 'series' && geoMapSummary(map)).toContain('highest in Germany (28.5%)')
})

test('a report that was cut, or is by something else, is no map', () => {
  // The report claims nine rows but holds one.
  expect(read([['NO', 'Norway', '1']], 'sessions', { rowCount: 9 })).toMatchObject({ code: 'partial-read' })
  expect(read([], 'sessions', { dimensionHeaders: [{ name: 'date' }] })).toBeNull()
})
