/*
 * Covers the money text of the ads view, the chart's scale and path helpers, and the daily chart
 * in use. The helpers are compared with exact results. The chart is rendered, and its days are
 * found by their accessible names, so the wording of the readings is tested as well.
 */
import { cleanup, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, test } from 'vitest'
import { formatTikTokAdsMoney } from './ads-gmv-max-view'
import {
  tiktokShopChartDayLabels,
  tiktokShopChartLoneDays,
  tiktokShopChartMoneyTick,
  tiktokShopChartPath,
  tiktokShopChartTop,
} from './shop-chart'
import { TikTokShopDailyChart } from './shop-daily-chart'

afterEach(cleanup)

// Amounts are hundredths in every currency, yen included. An unknown code is trimmed and follows
// the number.
test.each([
  [150, 'JPY', '¥1.50'],
  [200, 'jpy', '¥2'],
  [-150, 'JPY', '-¥1.50'],
  [150, 'EUR', '€1.50'],
  [150, ' shells ', '1.50 shells'],
  [150, '', '1.50'],
])('%d cents in "%s" read as %s', (cents, currency, text) => {
  expect(formatTikTokAdsMoney(cents, currency)).toBe(text)
})

test('the daily chart has round scales, gaps for missing days, and each month once', () => {
  expect([0, 3, 9, 1130].map((largest) => tiktokShopChartTop(largest, true))).toEqual([4, 4, 12, 2000])
  expect(tiktokShopChartTop(0.3, false)).toBeCloseTo(0.4)
  expect([0, 250, 1500].map((value) => tiktokShopChartMoneyTick(value, 'EUR'))).toEqual(['€0', '€250', '€1.5K'])
  const values = [4, 2, null, 1, null]
  // Five values lie 25 apart, and y runs downwards: 2 of 4 is at 50, 1 of 4 at 75.
  expect(tiktokShopChartPath(values, 4)).toBe('M0.0 0.0L25.0 50.0 M75.0 75.0')
  expect(tiktokShopChartLoneDays(values)).toEqual([3])
  expect(tiktokShopChartPath([1], 4)).toBe('M50.0 75.0')
  const days = Array.from({ length: 8 }, (_, index) => ({ date: `2026-0${index < 4 ? 2 : 3}-0${index + 1}` }))
  expect(tiktokShopChartDayLabels(days)).toEqual(['Feb 1', null, '3', null, 'Mar 5', null, '7', null])
})

test('every day is read by keyboard, as far as its series are on', async () => {
  const days = [
    { date: '2026-03-01', gmv: '12.50', orders: 2 },
    { date: '2026-03-02', gmv: null, orders: null },
  ]
  render(<TikTokShopDailyChart days={days} currency="EUR" />)
  const day = (name: string) => screen.getByRole('button', { name })
  // The first two tabs pass the legend's buttons, and the third reaches the first day.
  await userEvent.tab()
  await userEvent.tab()
  await userEvent.tab()
  expect(document.activeElement).toBe(day('Mar 1, 2026, GMV €12.50, Orders 2'))
  await userEvent.keyboard('{ArrowRight}')
  expect(document.activeElement).toBe(day('Mar 2, 2026, GMV Not ready yet, Orders Not ready yet'))
  await userEvent.click(screen.getByRole('button', { name: /^GMV/ }))
  expect(day('Mar 1, 2026, Orders 2')).toBeTruthy()
})
