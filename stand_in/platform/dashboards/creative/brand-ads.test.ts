/*
 * Checks that one client's advertising spend is the same wherever the creative board shows it, and
 * that it follows from the shop ledger. The brands are built once from a state with a fixed clock,
 * and one test runs for each brand that has weeks. Each test compares the cards with each other
 * first, then works out the spend again from the ledger.
 */
import { expect, test } from 'vitest'
import type { TalvrennBoardView } from '../../../../src/web_parts/board/cockpits/creative/records'
import { creativeBoardPayload } from '../../../../src/web_parts/board/cockpits/creative/sample/creative-board-payload'
import { weekEndOf } from '../../../../src/web_parts/board/series/weeks/iso-weeks'
import { createPlatformState } from '../../state'
import { shopLedger } from '../shop/shop-ledger'
import { adSpendCents } from '../shop/shop-marketing'
import { creativeBrands, DOLLARS_PER_EURO } from './brands'

const now = () => Date.parse('2026-03-11T10:00:00Z')
const state = createPlatformState({ now, backendUrl: '', apiUrl: '', folder: '', options: {} })
const brands = creativeBrands(state)

/**
 * Asks for the view with the widest set of cards and throws unless the client's weeks are ready,
 * so a test can't pass on an empty board.
 */
function clientAndAgency(clientId: string) {
  const payload = creativeBoardPayload(brands, { clientId, audience: 'exec' })
  const view = payload.state === 'board' ? payload.view : null
  if (view?.audience !== 'exec' || view.client.state !== 'ready') throw new Error('No weeks')
  return view satisfies TalvrennBoardView & { client: object }
}

test.each(brands.filter(({ weeks }) => weeks.length > 0))('all cards about $clientName agree', ({ clientId }) => {
  const { client, agency } = clientAndAgency(clientId)
  // `clientAndAgency` has already thrown for other states. This line narrows the type for what
  // follows.
  if (client.state !== 'ready') return
  const { tiles, topAds, numbers, weekRail, messaging } = client
  const health = agency.clientHealth.find((row) => row.clientId === clientId)
  const tracked = agency.kpiTracker.find((row) => row.clientId === clientId)?.rows.find(({ key }) => key === 'spend')
  const compared = numbers.thisWeekVsLast.find(({ key }) => key === 'spend')
  // The latest week is first in the week rail but last in the tracker and the series, hence `[0]`
  // beside `at(-1)`.
  const spends = [health?.spend, tracked?.cells.at(-1)?.value, compared?.thisWeek, weekRail[0]?.spend]
  expect([...spends, numbers.series.at(-1)?.spend]).toEqual(Array.from({ length: 5 }, () => tiles.spend))

  const sum = (values: readonly (number | null)[]) => values.reduce<number>((all, value) => all + (value ?? 0), 0)
  // Sums of fractions can be off in the last digits, so these are compared to six decimals. A null
  // counts as 0.
  expect(sum(topAds.map(({ spend }) => spend))).toBeCloseTo(tiles.spend ?? 0, 6)
  for (const shares of [topAds, messaging]) {
    expect(sum(shares.map(({ shareOfSpendPct }) => shareOfSpendPct))).toBeCloseTo(100, 6)
  }

  const { start } = client.latestWeek
  const ledger = shopLedger(state)
  const stores = ledger.stores.filter((store) => store.client.id === clientId)
  const euroCents = ledger
    .days({ start, end: weekEndOf(start) }, stores)
    .reduce((all, day) => all + adSpendCents(day), 0)
  // Rounds once, on the week's total in cents, as `creativeBrands` does: 10,001 euro cents make
  // 10,801.08, so 10,801 and then 108.01 dollars. Rounding day by day could end a cent away.
  expect(tiles.spend).toBe(Math.round(euroCents * DOLLARS_PER_EURO) / 100)
})
