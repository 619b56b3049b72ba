/*
 * Parses a rows dashboard whose trend is compared with a period that lacks one value, and checks
 * that the gap becomes null.
 */
import { expect, test } from 'vitest'
import { dashboardSchema } from './dashboards'

test('a trend stays readable when the period before it has a gap', () => {
  // The empty point must not fail the widget, which would then read as "unavailable".
  const comparison = { label: 'Last week', points: [{ value: 3 }, {}] }
  const trend = { id: 'trend', kind: 'trend', title: 'Panels', points: [], comparison, style: 'bars' }
  const dashboard = { kind: 'rows', dashboard: { id: 'd', name: 'Figures' }, pages: [], pageId: 'p' }
  const read = dashboardSchema.parse({ ...dashboard, rows: [{ widgets: [trend] }] })
  expect(read.rows[0]?.widgets).toMatchObject([{ comparison: { points: [{ value: 3 }, { value: null }] } }])
})
