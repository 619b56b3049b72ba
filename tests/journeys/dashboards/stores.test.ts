import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { openDashboard } from './open-dashboard'

test('charts are ticked and switched by keyboard, and each refusal is heard', async () => {
  const { page } = await signedInApp()
  await openDashboard(page, 'Stores and clients')
  const tick = (name: string) => page.getByRole('checkbox', { name, exact: true })
  const chart = (name: string) => page.getByText(`${name} by day`, { exact: true })

  await tick('Checkouts').press('Space')
  await page.getByRole('status').filter({ hasText: 'Untick one of them first' }).waitFor({ state: 'attached' })
  await tick('Visitors').press('Space')
  await tick('Checkouts').press('Space')
  await chart('Checkouts').waitFor()
  await expect.poll(() => chart('Visitors').count()).toBe(0)
  await tick('Carts').press('Space')
  await tick('Checkouts').press('Space')
  await page.getByRole('status').filter({ hasText: 'One chart always stays' }).waitFor({ state: 'attached' })

  await page.getByRole('tab', { name: 'Revenue' }).press('ArrowRight')
  await page.getByRole('heading', { name: 'AOV by store' }).waitFor()
  await expectAccessible(page)

  // The store is chosen on the web.
  const card = page.getByRole('listitem').getByRole('button', { name: /conservatory\.shop/ })
  await card.press('Enter')
  expect(await card.getAttribute('aria-busy')).toBeNull()
  await page.setViewportSize({ width: 760, height: 900 })
  await expectAccessible(page)
})
