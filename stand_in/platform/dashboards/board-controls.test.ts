/*
 * Reads the pages of one specimen board as the app would and compares the controls and figures
 * they are drawn with. The first page must show the defaults, the second its stored choices. The
 * expected revenue is worked out separately, from the ledger's orders for the chosen store and
 * dates.
 */
import { expect, test } from 'vitest'
import { readDesktopBoardDraw } from '../../../src/web_parts/board/surface/read-board-draw'
import { PEOPLE } from '../company/people'
import type { Caller } from '../route'
import { startPlatform } from '../start-platform'
import { BOARD } from './boards/every-control'
import { revenueCents, shopLedger } from './shop/shop-ledger'

test('a page is drawn with the choices that are stored with it, and so are its figures', async () => {
  const platform = await startPlatform({ plain: true })
  const caller: Caller = { person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell, role: 'owner' }
  const [before, after] = await Promise.all(
    BOARD.pages.map(async ({ read }) => {
      const page = readDesktopBoardDraw((await read(platform, caller)).draw)?.page
      return page?.format === 'a2ui' ? page.bound : null
    }),
  )
  const ledger = shopLedger(platform)
  const store = ledger.stores[0]
  // The dates are split off because they select the ledger's days below instead of being compared
  // with fixed values.
  const { dates, ...controls } = after?.controls ?? {}
  expect(before?.controls).toMatchObject({ view: { view: 'cro' }, store: { store: null }, client: { client: 'all' } })
  expect(controls).toMatchObject({
    view: { view: 'all' },
    store: { store: store?.address },
    model: { model: 'linear' },
  })
  const orders = after?.sources.orders
  // Without a date range or store the list is empty and the revenue 0, which the check for more
  // than zero catches.
  const days = dates?.kind === 'dateRange' && store ? ledger.days(dates, [store]) : []
  const cents = revenueCents(days.flatMap((day) => day.orders))
  expect(cents).toBeGreaterThan(0)
  expect(orders?.ok && orders.data).toMatchObject({ totals: { grossRevenue: cents / 100 } })
  await platform.stop()
})
