/*
 * Pins how a component's own declaration and the catalogue's list combine into one feed, and that
 * the refusal texts carry the wording of the split reader.
 */
import { expect, test } from 'vitest'
import { a2uiDataCapability, a2uiFeedAdmits, resolveFeed } from './data-capabilities'

test('a component takes what its declaration and the catalogue both allow', () => {
  const both = { excludedSources: ['ga4.report'], drawableSources: ['ga4.report'] }
  expect(resolveFeed('BarChart', both)).toEqual({ kind: 'every-source-except', excluded: ['ga4.report'] })
  expect(resolveFeed('FindingsList', both)).toEqual({ kind: 'some-sources', sources: ['agent.findings'] })
  // Two lists with nothing in common leave an empty feed, which still differs from 'no-data': the
  // component takes data, but no source fits.
  expect(resolveFeed('FindingsList', { drawableSources: ['ga4.report'] })).toEqual({
    kind: 'some-sources',
    sources: [],
  })
  expect(resolveFeed('Text', both)).toEqual({ kind: 'no-data' })
  expect(a2uiFeedAdmits(a2uiDataCapability('TrendChart'), 'stripe.balance')).toBe(false)
})

// The order matters: the metric that can't be summed comes first, then the short report.
test('a chart in parts says why it refuses rates and reports that came back short', () => {
  expect(a2uiDataCapability('StackedBarChart').refusals).toEqual([
    expect.stringContaining('"bounceRate" does not add up'),
    expect.stringMatching(/^Google Analytics sent 2 of the 3 rows this split needs, so every total would be short\./),
  ])
})
