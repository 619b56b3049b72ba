import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

const heads = (table: Locator) =>
  table.locator('thead th[scope=col]').evaluateAll((cells) => cells.flatMap((cell) => cell.textContent?.trim() || []))
const firstCell = (table: Locator) => table.locator('tbody tr[data-entry-id] td').nth(1).textContent()
const widthOf = async (cell: Locator) => Math.round((await cell.boundingBox())?.width ?? 0)

async function showTables() {
  const fixture = await signedOutApp()
  await fixture.page.evaluate((hash) => history.replaceState(null, '', hash), '#gallery/data-table')
  await fixture.page.reload()
  const table = fixture.page.getByRole('table', { name: 'Budgets', exact: true })
  await table.waitFor()
  return { ...fixture, table }
}

async function drag(page: Page, from: Locator, to: Locator, drop = true) {
  // Waits until the column has slid back from an earlier drag.
  await from.hover()
  const end = await to.boundingBox()
  if (!end) throw new Error('nowhere to drop')
  await page.mouse.down()
  await page.mouse.move(end.x + end.width / 2, end.y + end.height / 2, { steps: 8 })
  if (drop) await page.mouse.up()
}

test('by keyboard: sort, hide and bring back, resize and move columns, select and delete rows', async () => {
  const { page, table } = await showTables()

  await button(table, 'Client').press('Enter')
  await button(table, 'Client').press('Enter')
  await expect.poll(() => firstCell(table)).toBe('Sable Audio 9')
  await table
    .getByRole('columnheader', { name: /^Client/ })
    .and(page.locator('[aria-sort=descending]'))
    .waitFor()

  const noteMenu = button(table, 'Note column options')
  await noteMenu.focus()
  await press(page, 'ArrowDown')
  await expectFocusOn(page.getByRole('menuitem', { name: 'Hide column' }))
  await press(page, 'Enter')
  await expect.poll(() => heads(table)).not.toContain('Note')
  await button(table, 'Add column').press('Enter')
  await page.getByRole('menuitem', { name: 'note' }).press('Enter')
  await expect.poll(() => heads(table)).toContain('Note')

  const hours = table.getByRole('columnheader', { name: /^Hours|Hours$/ }).first()
  const before = await widthOf(hours)
  await table.getByRole('separator', { name: 'Resize column Hours' }).press('ArrowRight')
  await expect.poll(() => widthOf(hours)).toBe(before + 16)

  await button(table, 'Move column Hours').focus()
  await press(page, 'Space', 'ArrowLeft', 'ArrowLeft')
  await page.getByText('Hours will be column 2 of 4.').waitFor({ state: 'attached' })
  await press(page, 'Space')
  await expect.poll(() => heads(table)).toEqual(['Client', 'Hours', 'State', 'Note'])
  await expectFocusOn(button(table, 'Move column Hours'))

  await table.getByRole('checkbox', { name: 'Select row 1', exact: true }).press('Space')
  await expect
    .poll(() => table.getByRole('checkbox', { name: 'Select all rows' }).getAttribute('aria-checked'))
    .toBe('mixed')

  await press(page, 'ContextMenu')
  await expectFocusOn(button(page, 'Row 1 options'))
  await press(page, 'ArrowUp')
  await press(page, 'Enter')
  await expect.poll(() => firstCell(table)).toBe('Sable Audio 8')

  await expectAccessible(page)
})

test('by pointer: a column moves within its walls, Escape lets it go, its edge widens it, and a range is selected', async () => {
  const { page, table } = await showTables()
  const grip = (name: string) => button(table, `Move column ${name}`)

  await drag(page, grip('Note'), table.getByRole('columnheader', { name: /^Client/ }), false)
  await page.getByTestId('column-drag-overlay').waitFor()
  const shift = () =>
    table
      .locator('tbody tr[data-entry-id] td')
      .nth(2)
      .evaluate((cell) => getComputedStyle(cell).transform)
  await expect.poll(shift).toMatch(/^matrix\(1, 0, 0, 1, [1-9]/)
  await press(page, 'Escape')
  await page.getByTestId('column-drag-overlay').waitFor({ state: 'detached' })
  await page.mouse.up()
  expect(await heads(table)).toEqual(['Client', 'State', 'Hours', 'Note'])

  await drag(page, grip('Note'), table.getByRole('columnheader', { name: /^Client/ }))
  await expect.poll(() => heads(table)).toEqual(['Client', 'Note', 'State', 'Hours'])

  const note = table.getByRole('columnheader', { name: /^Note/ })
  const width = await widthOf(note)
  await note.hover({ position: { x: width - 1, y: 16 } })
  await page.mouse.down()
  await note.hover({ position: { x: width - 41, y: 16 }, force: true })
  await page.mouse.up()
  await expect.poll(() => widthOf(note)).toBe(width - 40)
  expect(await heads(table)).toEqual(['Client', 'Note', 'State', 'Hours'])

  await table.getByRole('checkbox', { name: 'Select row 2', exact: true }).click()
  await table.getByRole('checkbox', { name: 'Select row 5', exact: true }).click({ modifiers: ['Shift'] })
  await expect.poll(() => table.locator('tr[data-selected=true]').count()).toBe(4)
})
