/*
 * Checks that figures and a prior week missing from a payload come out as null, not as zero or a
 * refused payload.
 */
import { expect, test } from 'vitest'
import { extractTripleWhaleAttribution } from './triple-whale-attribution'

test('a channel without costs has no return on them, and the first week none before it', () => {
  // Spend, ROAS and last week's revenue are left out here.
  const email = { channel: 'E-mail', channel_id: 'email', this_week: 200, orders: 2 }
  const week = { start: '2026-03-02' }
  const totals = { this_week: 200, orders: 2 }
  const payload = { model: 'last_click', model_label: 'Last click', week, rows: [email], totals, currency: 'EUR' }
  const read = extractTripleWhaleAttribution(payload)
  expect(read).toMatchObject({ priorWeek: null, rows: [{ revenue: 200, spend: null, roas: null }] })
})
