import { expect, test } from 'vitest'
import { COMPARISON_COPY } from './comparison-copy'
import { resolveA2uiPeriodComparison } from './period-comparison'
import { BENCHMARK_UNSUPPORTED_KEY, BESIDE_LAST_YEAR_KEY, PERIOD_NO_ORDERS, PERIOD_NOTICE_KEY } from './period-pair'

const CURRENT = { startDate: '2026-03-08', endDate: '2026-03-14', currency: 'USD' }
const PRIOR = { startDate: '2026-03-01', endDate: '2026-03-07', currency: 'USD' }

function pair(unit: string, current: number | null, prior: number | null, more: object = {}) {
  return {
    currentPeriod: { ...CURRENT, gross: current },
    priorPeriod: { ...PRIOR, gross: prior },
    comparable: true,
    measureUnit: unit,
    measureName: 'orders',
    ...more,
  }
}

const compare = (payload: unknown, measure?: string, relative = false) =>
  resolveA2uiPeriodComparison(payload, 'shopify.orders', measure, relative)

test.each([
  ['money', 1200, 1000, 'Up $200.00', '20.0%', null, 'good'],
  ['money', 59.994, 59.991, 'No change', null, null, 'neutral'],
  ['count', 412, 400, 'Up 12 orders', '3.0%', null, 'good'],
  ['ratio', 412, 400, 'Up 12', '3.0%', null, 'good'],
  ['percent', 2.5, 2, 'Up 0.5 pts', null, null, 'good'],
  ['seconds', 30, 95, 'Down 1m 5s', '68.4%', null, 'bad'],
  ['count', 5, 0, 'Up 5 orders', null, COMPARISON_COPY.priorZero, 'good'],
  ['count', 0, 0, 'No change', null, COMPARISON_COPY.priorZero, 'neutral'],
  ['count', 5, -5, 'Up 10 orders', null, COMPARISON_COPY.priorNegative, 'good'],
])('%s from %s against %s', (unit, current, prior, movementText, percentText, percentNote, valence) => {
  const windowText = 'Mar 8–14 vs Mar 1–7'
  expect(compare(pair(unit, current, prior))).toMatchObject({
    ...{ movementText, percentText, percentNote, valence, windowText },
  })
})

const notice = (kind: string) => ({ [PERIOD_NOTICE_KEY]: { kind, text: ' Other days were read. ' } })

test.each([
  ['no payload', null, COMPARISON_COPY.noPeriodPair],
  [
    'two flags at once',
    { [BENCHMARK_UNSUPPORTED_KEY]: true, [BESIDE_LAST_YEAR_KEY]: true },
    COMPARISON_COPY.previousPeriodOnly,
  ],
  [
    'two currencies',
    pair('money', 2, 1, { priorPeriod: { ...PRIOR, currency: 'EUR', gross: 1 } }),
    COMPARISON_COPY.currencyMismatch,
  ],
  [
    'an unknown unit in two currencies',
    pair('?', 2, 1, { priorPeriod: { ...PRIOR, currency: 'EUR', gross: 1 } }),
    COMPARISON_COPY.currencyMismatch,
  ],
  [
    'nothing measured before',
    pair('count', 2, null),
    'No prior period — nothing was measured for Mar 1–7, which is not the same as a period that measured zero.',
  ],
  [
    'no orders before',
    pair('money', 2, null, { priorPeriod: { ...PRIOR, gross: null, unmeasuredReason: PERIOD_NO_ORDERS } }),
    'No orders in Mar 1–7, so there is no average to compare.',
  ],
  [
    'an unreadable period that was substituted',
    { ...notice('substituted'), currentPeriod: {} },
    'No comparison. Other days were read.',
  ],
  [
    'a notice beside a refusal',
    pair('count', 2, 1, { ...notice('reversed'), comparable: false }),
    `${COMPARISON_COPY.notComparable} Other days were read.`,
  ],
  [
    'a day that is none',
    pair('count', 2, 1, { priorPeriod: { ...PRIOR, gross: 1, endDate: '2026-02-30' } }),
    COMPARISON_COPY.windowUnreadable,
  ],
])('%s', (_name, payload, reason) => {
  expect(compare(payload)).toEqual({ kind: 'refused', reason })
})

test("another figure's change is never borrowed", () => {
  const payload = { comparisons: { revenue: pair('money', 2, 1) } }
  expect(compare(payload, 'revenue')).toMatchObject({ movementText: 'Up $1.00' })
  for (const other of ['orders', 'constructor']) {
    expect(compare(payload, other)).toEqual({ kind: 'refused', reason: COMPARISON_COPY.measureHasNoPair })
  }
  expect(compare(pair('money', 2, 1, { measureId: 'revenue' }), 'orders')).toMatchObject({ kind: 'refused' })
})

test('a relative change takes the place of points', () => {
  expect(compare(pair('rate', 2.51, 2.5), undefined, true)).toMatchObject({ percentText: '0.4%', percentNote: null })
  expect(compare(pair('rate', 2.5, 2.5), undefined, true)).toMatchObject({ percentText: '0.0%' })
  expect(compare(pair('rate', 2, 0), undefined, true)).toEqual({ kind: 'refused', reason: COMPARISON_COPY.priorZero })
  expect(compare(pair('percent', 2, 0), undefined, true)).toMatchObject({ movementText: 'Up 2.0 pts' })
})

test('windows of two years name their years', () => {
  const lastYear = { startDate: '2025-03-09', endDate: '2025-03-15', currency: 'USD', gross: 1 }
  expect(compare(pair('money', 2, 1, { priorPeriod: lastYear }))).toMatchObject({
    windowText: 'Mar 8–14, 2026 vs Mar 9–15, 2025',
  })
})
