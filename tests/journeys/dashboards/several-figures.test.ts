import { expect, test } from 'vitest'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/several-figures'
import { signedInApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

/** The title of each card, and what it says in place of its chart. */
const REASONS = [
  [
    'Stores in two currencies',
    "took payments in different currencies (EUR, USD), so their lines can't share one scale",
  ],
  ['Stores of a shared view', "Sales by store can't be shown in a shared view"],
  ['A rate beside counts', '"Sessions" is a count and "Conversion rate" is a rate, so they cannot share one axis.'],
  ['A report that came back short', 'Google Analytics sent 40 of the 168 rows this split needs'],
  ['A map that came back short', 'Google Analytics sent 3 of the 6 rows this map needs'],
  ['A plan without its column', '"Due" does not name a column in this data.'],
] as const

test('a chart that would be wrong says why, and its card stays', async () => {
  const { page } = await signedInApp()
  await openDashboard(page, BOARD.name)
  await page.getByRole('listitem').filter({ hasText: 'Total' }).first().waitFor()

  await openPage(page, BOARD, 'Reasons')
  const main = page.getByRole('main')
  for (const [, reason] of REASONS) await main.getByText(reason).waitFor()
  const text = (await main.innerText()).replaceAll(/\s+/g, ' ')
  const places = REASONS.flatMap(([title, reason]) => [text.indexOf(title), text.indexOf(reason)])
  expect(places).not.toContain(-1)
  expect(places).toEqual(places.toSorted((a, b) => a - b))
})
