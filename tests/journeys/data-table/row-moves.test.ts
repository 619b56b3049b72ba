import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

const rowsOf = (table: Locator, group?: string) => {
  const rows = group
    ? table.locator(`tbody[data-scope-zone="${group}"] tr[data-entry-id]`)
    : table.locator('tr[data-entry-id]')
  return () => rows.evaluateAll((all) => all.map((row) => row.getAttribute('data-entry-id')))
}

test('rows move by key and pointer, within a table, into an empty group and into another table', async () => {
  const { page } = await signedOutApp()
  await page.evaluate((hash) => history.replaceState(null, '', hash), '#gallery/row-moves')
  await page.reload()
  const plan = page.getByRole('table', { name: 'Plan', exact: true })
  const backlog = page.getByRole('table', { name: 'Backlog' })
  const thisWeek = rowsOf(plan, 'This week')

  await button(plan, 'Move Book the venue').focus()
  await press(page, 'Space', 'ArrowDown')
  await page.getByText('Book the venue will go below Invite the press.').waitFor({ state: 'attached' })
  await press(page, 'Escape')
  expect(await thisWeek()).toEqual(['Book the venue', 'Invite the press', 'Order flowers'])
  await expectFocusOn(button(plan, 'Move Book the venue'))
  await press(page, 'Space', 'ArrowDown', 'Enter')
  await expect.poll(thisWeek).toEqual(['Invite the press', 'Book the venue', 'Order flowers'])

  // Its move is being saved, so it can't be picked up.
  await button(plan, 'Move Book the venue').and(page.locator('[data-busy]')).waitFor()
  await button(plan, 'Move Book the venue').and(page.locator(':not([data-busy])')).waitFor()

  async function drag(from: Locator, to: () => Locator) {
    const start = await from.boundingBox()
    if (!start) throw new Error('nothing to drag')
    await page.mouse.move(start.x + 8, start.y + start.height / 2)
    await page.mouse.down()
    await page.mouse.move(start.x + 20, start.y + start.height, { steps: 3 })
    await page.locator('[data-moving-copy]').waitFor()
    const end = await to().boundingBox()
    if (!end) throw new Error('nowhere to drop')
    await page.mouse.move(end.x + 60, end.y + end.height - 6, { steps: 6 })
    await page.mouse.up()
  }
  await drag(button(plan, 'Move Order flowers'), () => plan.getByTestId('row-drop-empty-group'))
  await expect.poll(rowsOf(plan, 'Someday')).toEqual(['Order flowers'])

  // Selected rows travel together.
  await plan.getByRole('checkbox', { name: 'Select row 1' }).click()
  await plan.getByRole('checkbox', { name: 'Select row 3' }).click()
  await drag(button(plan, 'Move Invite the press'), () => backlog.getByText('Rework the logo'))
  await expect
    .poll(rowsOf(backlog))
    .toEqual(['Rework the logo', 'Invite the press', 'Send the thank-you notes', 'Archive old photos'])

  await button(page, 'The table is sorted.').first().waitFor()
  expect(await page.getByRole('table', { name: 'Sorted plan' }).locator('[data-row-id]').count()).toBe(0)
  await expectAccessible(page)
})
