/*
 * Checks line charts from the order and cut of the axis, through the texts for an empty chart, to
 * the lines and notes of Klaviyo clients. One builder makes a finished series for the functions
 * that work on an axis, and another makes a raw payload that goes through the whole reader. Lines
 * and notes are read from the same payload, so a test can hold a line that is left out against the
 * sentence that explains it.
 */
import { expect, test } from 'vitest'
import { addDays } from '../../../../renderer/shared/dates/day-text'
import type { MeasureAxisSeries } from '../categories/category-series'
import {
  lineChartEmptyStateMessage,
  lineChartNotes,
  lineSeriesIsDrawable,
  normalizeLineMeasureSeries,
  orderAndCut,
} from './line-series'

function lineOver(labels: readonly string[], value = 1, more: object = {}): MeasureAxisSeries {
  // The value works as a switch: 0 makes each slice 0, and any other number makes the slices 1, 2,
  // 3 and so on.
  const slices = labels.map((label, place) => ({ label, value: value && place + 1 }))
  const line = { measure: 'Fees', slices, format: 'number', currency: null, unit: null, ...more } as const
  return { kind: 'series', labels, series: [line], omitted: 0, zerosOmitted: 0, axisCut: 'first' }
}

test('dates are put in order and the newest stay, and any other axis keeps its head', () => {
  // One day more than the 60 that fit, listed newest first. The last one, 2026-01-30, is the
  // oldest and has to go, and the rest must come back in rising order.
  const newestFirst = Array.from({ length: 61 }, (_, index) => addDays('2026-03-31', -index))
  expect(orderAndCut(lineOver(newestFirst), 60)).toMatchObject({
    labels: newestFirst.slice(0, 60).reverse(),
    ...{ omitted: 1, axisCut: 'recent' },
  })
  // These labels aren't dates, so the first 60 stay as they came and 70 - 60 = 10 are omitted.
  const weeks = Array.from({ length: 70 }, (_, index) => `Week ${index + 1}`)
  expect(orderAndCut(lineOver(weeks), 60)).toMatchObject({ labels: weeks.slice(0, 60), omitted: 10, axisCut: 'first' })
  // A negative maximum counts as 0. Passed straight to slice, -1 would keep all but the last
  // label.
  expect(orderAndCut(lineOver(weeks), -1)).toMatchObject({ labels: [], omitted: 70 })
})

test('zeros draw no line, unless they are readings', () => {
  const days = ['2026-03-01', '2026-03-02']
  expect(lineSeriesIsDrawable(lineOver(days, 0))).toBe(false)
  expect(lineSeriesIsDrawable(lineOver(days, 0, { zeroIsReading: true }))).toBe(true)
  expect(lineChartEmptyStateMessage(['net_sales'], lineOver(days))).toBe(
    'No dates with values to plot for net sales yet.',
  )
  // A label that isn't a date makes the text speak of rows, and an empty list of measures is no
  // problem here because this text names none.
  expect(lineChartEmptyStateMessage([], lineOver(['Week 1']))).toBe('Only 1 row to plot — a line needs at least 2.')
})

const DAYS = ['2026-03-01', '2026-03-02']
type Client = Readonly<Record<string, unknown>>
const client = (name: string, more: Client = {}): Client => {
  // By default there is revenue on the first day only, while the store sells on both. Overrides
  // come last and win.
  return { clientId: name, name, currency: 'EUR', campaign: [100, null], flow: [null, null], store: [150, 80], ...more }
}
function daily(clients: readonly Client[], more: object = {}) {
  // A fixed total that isn't summed from the clients, so a test can't use it to check addition.
  const total = { campaign: [200, 0], flow: [null, null], store: [300, 0] }
  const window = { startDate: DAYS[0], endDate: DAYS[1] }
  return { daily: { window, status: 'ok', days: DAYS, currency: 'EUR', clients, total, ...more } }
}
const read = (data: unknown, measure: string) => normalizeLineMeasureSeries('klaviyo.revenue', data, [measure], 'day')
const notes = (data: unknown, measure: string) => lineChartNotes('klaviyo.revenue', data, [measure])

test('a line for each client, and one for all of them', () => {
  const data = daily([
    client('Alameda'),
    client('Kiyose', { store: null }),
    client('Sundial', { unplacedCampaigns: 3 }),
  ])
  expect(read(data, 'klaviyo_revenue')).toMatchObject({
    series: [
      { measure: 'Alameda', slices: [{ value: 100 }, { value: null }] },
      {},
      {},
      { measure: 'Total', role: 'total' },
    ],
  })
  // Alameda has 100 of 150, which is 66.7 percent. Its second day has sales of 80 but no Klaviyo
  // revenue, so it stays a gap and not 0. Kiyose has no store values and gets a note in place of a
  // line.
  expect(read(data, 'owned_pct')).toMatchObject({
    series: [{ slices: [{ value: 66.7 }, { value: null }] }, { measure: 'Sundial' }, { role: 'total' }],
  })
  expect(notes(data, 'owned_pct')).toEqual([
    "Kiyose: its store revenue by day couldn't be read, so its owned marketing % line is left out.",
    'Sundial: 3 campaigns have no send day on file, so their revenue is left out of the daily line.',
  ])
})

test('a client without a value has a note, and no line', () => {
  const empty = { campaign: [null, null] }
  const data = daily([
    client('Alameda'),
    client('Kiyose', { ...empty, notCheckedCampaigns: 1 }),
    client('Sundial', empty),
  ])
  // The payload does carry a total, but with Alameda as the one client left to draw, no total line
  // is expected beside it.
  expect(read(data, 'campaign_revenue')).toMatchObject({ series: { length: 1 } })
  // Kiyose has no campaign values either, yet it gets only the note about the campaign that wasn't
  // checked, and that note comes after the one for the missing line.
  expect(notes(data, 'campaign_revenue')).toEqual([
    'Sundial: no campaign revenue in this period, so its line is left out.',
    'Kiyose: 1 campaign was not checked, so its revenue is left out of the daily line.',
  ])
  expect(notes(data, 'flow_revenue')).toHaveLength(3)
})

test('two currencies never share a scale with a third line', () => {
  const two = [client('Alameda'), client('Overseas', { currency: 'USD' })]
  // Two lines in two currencies are still drawn; the refusal starts with the third.
  expect(read(daily(two, { total: null }), 'klaviyo_revenue')).toMatchObject({ series: { length: 2 } })
  const three = daily([...two, client('Kiyose', { currency: null })], { total: null })
  expect(read(three, 'klaviyo_revenue')).toMatchObject({ reason: expect.stringContaining('(EUR, USD)') })
  // A refused chart has no lines, so there is nothing for notes to explain.
  expect(notes(three, 'klaviyo_revenue')).toEqual([])
})

// The first list has one value for two days. The other two cases show that the server's own note
// is used when there is one, and the built-in sentence for the status when there isn't.
test.each([
  ['a list that misses a day', daily([client('Alameda', { flow: [1] })]), 'couldn’t be read'],
  ['a hidden block', daily([], { status: 'not_ready', note: 'Ask again at noon.' }), 'Ask again at noon.'],
  ['a hidden block without a note', daily([], { status: 'too_long' }), 'too long'],
])('%s is refused', (_, data, reason) => {
  expect(read(data, 'klaviyo_revenue')).toMatchObject({ code: 'shared-axis', reason: expect.stringContaining(reason) })
})

test('a payload without lines leaves the chart to its table', () => {
  // Without the daily block the answer is null and not a refusal, so no reason is given.
  expect(read({ clients: [] }, 'klaviyo_revenue')).toBeNull()
  expect(normalizeLineMeasureSeries('shopify.orders', { series: [] }, ['revenue'], 'day')).toBeNull()
})
