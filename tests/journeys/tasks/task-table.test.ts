import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { HOUR_MS } from '../../../src/bridge/time/time-units'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, expectFocusOn, press } from '../controls'
import { signedInApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openTasks, placeTitle, pressRowTool, treeRow } from './spaces-tree'
import { figure, openOverview, openTable } from './task-table'

/**
 * Returns a function, so that a poll can call it again and again. For a single reading it is
 * called twice in a row, as in cards(page)(). The labels come in document order, which is the
 * order of the cards.
 */
const cards = (page: Page) => () =>
  page.locator('[data-card-id]').evaluateAll((all) => all.map((card) => card.getAttribute('aria-label')))

test('titles and estimates are typed down the table on a slow connection, and each is stored once', async () => {
  const { page, platform } = await signedInApp()
  const table = await openTable(page, 'Harbour Hall', 'Main hall')
  await expectTasksAccessible(page)
  await button(table, 'Move column Estimate').focus()
  // Space picks up the column, the arrows carry it and the second Space drops it. It has to end
  // right after the titles, because the loop below gets from a title to its estimate with one Tab.
  await press(page, 'Space', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'Space')
  await expect.poll(() => table.getByRole('columnheader').evaluateAll((all) => all[1]?.textContent)).toMatch(/Estimate/)

  // Each answer takes a second, so the typing runs ahead of the saves and several are under way or
  // waiting at once.
  platform.faults.add({ kind: 'slow', ms: 1000, path: '/api/desktop/tasks' })
  await button(table, 'Edit title for Find the late echo under the balcony').click()
  const titles = ['Silence the fans', 'Hang the curtain', 'Tune the organ', 'Warm the stage']
  for (const [at, title] of titles.entries()) {
    await page.keyboard.type(title)
    await press(page, 'Tab')
    await page.keyboard.type(`${at + 1}.5`)
    await press(page, 'Enter')
    // Enter in the estimate went down one row, so ArrowLeft leads to the title there and Enter
    // opens it. The last round skips this, or one more title would be left open.
    if (at < titles.length - 1) await press(page, 'ArrowLeft', 'Enter')
  }
  expect(await table.locator(':focus').count()).toBe(1)
  for (const [at, title] of titles.entries()) {
    // The typed estimate was at + 1 with ".5" behind it, so the first title has 1.5 hours and the
    // last 4.5. The long timeout leaves room for the slow saves to finish one after another.
    await expect.poll(() => taskTitled(platform, title).estimateMs, { timeout: 30_000 }).toBe((at + 1.5) * HOUR_MS)
    // Counts the changes that set this very title. Two of them would mean that a save was sent
    // again.
    const saved = taskTitled(platform, title).changes.filter(({ values }) => values?.after.title === title)
    expect(saved).toHaveLength(1)
  }
})

test('a press counts, and moves nothing, although an open picker was scrolled away before', async () => {
  const { page, platform } = await signedInApp()
  const table = await openTable(page, 'Harbour Hall', 'Seat measurements')
  // Each of these columns opens a picker. The index also gives every round an estimate of its own,
  // from 1 to 4 hours.
  for (const [at, column] of ['Status', 'Assignee', 'Priority', 'Due date'].entries()) {
    await table
      .getByRole('group', { name: `${column}, ` })
      .first()
      .click()
    await page.locator('[data-overlay-primitive]').waitFor()
    // The last row lies below the window, so that the click scrolls to it.
    const below = await table.getByRole('group', { name: 'Estimate, ' }).last().getAttribute('aria-label')
    const title = below?.replace('Estimate, ', '') ?? ''
    // This one click has to close the picker and open the estimate too. If it were used up by the
    // closing, or the table shifted beneath it, the number would be typed elsewhere. The label
    // says "none", so the row must have no estimate yet.
    await button(table, `Estimate for ${title}: none. Edit`).click()
    await page.keyboard.type(`${at + 1}`)
    await press(page, 'Enter')
    await expect.poll(() => taskTitled(platform, title).estimateMs).toBe((at + 1) * HOUR_MS)
  }
})

test('a cell that Tab opens comes into sight, also if that opens a picker', async () => {
  const { page, app } = await signedInApp()
  await app.press('resizeWindow', 960, 600) // Less than the columns need.
  const table = await openTable(page, 'Harbour Hall', 'Main hall')
  await button(table, /^Estimate for /)
    .first()
    .click()
  const hidden: string[] = []
  // Goes backwards from the estimate to the title cell of the row. Labels of hidden cells are
  // collected instead of failing at the first, so a failure names them all.
  for (let label = ''; !label.startsWith('Task, '); ) {
    await press(page, 'Shift+Tab') // Some pickers take several.
    const cell = table.locator('[data-cell=edited]')
    label = (await cell.getAttribute('aria-label')) ?? ''
    const isInSight = await cell.evaluate((group) => {
      const { left, top } = group.getBoundingClientRect()
      // Takes the whole stack of elements at a point just inside the top left corner and keeps the
      // uppermost that belongs to a table. Outside the window the stack is empty, and the cell
      // counts as hidden.
      const shown = document.elementsFromPoint(left + 4, top + 4).find((element) => element.closest('table'))
      return group.contains(shown ?? null) // Its picker may cover it, but no other cell.
    })
    if (!isInSight) hidden.push(label)
  }
  expect(hidden).toEqual([])
})

test('a refusal puts the row back, a refused value keeps its cell, and a finished task is counted', async () => {
  const { page, platform } = await signedInApp()
  await openOverview(page, 'Harbour Hall')
  // Taken before any change, as the base for the count at the end.
  const done = Number(await figure(page, 'Done').textContent())

  const table = await openTable(page, 'Main hall')
  // Refuses just the first PATCH, so the same steps work when they are repeated below.
  platform.faults.add({ kind: 'refuse', status: 403, code: 'not_allowed', method: 'PATCH', times: 1 })
  const status = table.getByRole('group', { name: 'Status, Book the orchestra for a listening test' })
  await status.getByRole('button').click()
  await page.keyboard.type('done')
  await press(page, 'Enter')
  await page.getByText("You don't have permission to change this task.").waitFor()
  await status.getByText('To do').first().waitFor()

  await status.getByRole('button').click()
  await page.keyboard.type('done')
  await press(page, 'Enter')
  // After a choice the focus moves down to the same column of the next row.
  await expectFocusOn(table.getByRole('group', { name: 'Status, Order fabric samples for the seats' }))
  await expect.poll(() => taskTitled(platform, 'Book the orchestra for a listening test').status).toBe('done')

  await button(table, /^Estimate for Order fabric samples/).click()
  await page.keyboard.type('-1')
  // A negative estimate is refused, so Tab must not leave the cell, and the text stays as it was
  // typed.
  await press(page, 'Tab')
  const box = page.getByRole('spinbutton', { name: /^Estimate in hours/ })
  await expectFocusOn(box)
  expect(await box.inputValue()).toBe('-1')
  // Makes the text "-1e" and then leaves for the overview with it still in the cell. The message
  // quotes the raw text, so what was typed isn't silently lost.
  await press(page, 'End', 'e')
  await openOverview(page, 'Harbour Hall')
  await page.getByText('“-1e”: must be a number').waitFor()
  // One task was finished for good. The refused attempt must not count, so the figure is up by
  // exactly one.
  await expect.poll(() => figure(page, 'Done').textContent()).toBe(String(done + 1))
})

test('cards are moved, added and removed by keyboard, and keep their order', async () => {
  const { page, app, relaunch } = await signedInApp()
  await app.press('resizeWindow', 960, 600) // The overview is longer.
  await openOverview(page, 'Harbour Hall')
  await expectTasksAccessible(page)
  await button(page, 'Reorder At a glance').focus()
  // Picked up with Space, carried down two places from first to third, and dropped with the second
  // Space.
  await press(page, 'Space', 'ArrowDown', 'ArrowDown', 'Space')
  await expect.poll(cards(page)).toEqual(['Lists', 'Tasks by status', 'At a glance'])
  await expectFocusOn(button(page, 'Reorder At a glance')) // The drop gives it back a moment later.

  await button(page, 'Add card').press('Enter')
  await expectFocusOn(page.getByRole('dialog').getByRole('button', { name: /At a glance/ }))
  // Two Tabs lead from the first choice to "Tasks by status". That card is there already, and a
  // second one of the same kind is allowed and goes to the end.
  await press(page, 'Tab', 'Tab', 'Enter')
  const left = ['Lists', 'Tasks by status', 'At a glance', 'Tasks by status']
  await expect.poll(cards(page)).toEqual(left)
  const added = page.locator('[data-card-id]').last()
  // The window is too low for all the cards, so the page has to scroll until the new one is in
  // view down to its lower edge.
  await expect.poll(() => added.evaluate((card) => card.getBoundingClientRect().bottom < innerHeight)).toBe(true)

  // The menu stays while its choices are saved, and read again.
  await button(page, 'At a glance options').press('Enter')
  // Enter takes the first choice, which brings the figure "All tasks". The menu is still open, so
  // ArrowDown and Enter take the next one, which removes "Open".
  await press(page, 'Enter')
  await figure(page, 'All tasks').waitFor()
  await press(page, 'ArrowDown', 'Enter')
  await figure(page, 'Open').waitFor({ state: 'detached' })
  await press(page, 'Escape')
  await expectFocusOn(button(page, 'At a glance options'))

  await button(page, 'Lists options').press('Enter')
  // The last item of the menu removes the card, so "Lists" goes and the other three keep their
  // order.
  await press(page, 'End', 'Enter')
  await expect.poll(cards(page)).toEqual(left.slice(1))
  await app.quit()
  const { page: later } = await relaunch()
  await openTasks(later)
  await later.getByRole('region', { name: 'At a glance' }).waitFor()
  // This reading isn't polled, so the wait for a card above has to come first.
  expect(await cards(later)()).toEqual(left.slice(1))
  await figure(later, 'All tasks').waitFor()
})

test('a list and a space get an icon, and a new list shows in the tree', async () => {
  const { page, platform } = await signedInApp()
  await openOverview(page, 'Harbour Hall')
  const table = page.locator('[data-table-frame]').first() // It shows all its rows, so the wheel scrolls the page.
  await table.hover()
  const before = await table.boundingBox()
  await page.mouse.wheel(0, 100)
  // The box is measured against the window, so it changes only if the page itself scrolled under
  // the wheel.
  await expect.poll(() => table.boundingBox()).not.toEqual(before)

  await button(page, 'New List').click()
  await page.keyboard.type('Foyer')
  await press(page, 'Enter')
  await treeRow(page, 'Foyer').waitFor()

  await treeRow(page, 'Main hall').getByRole('button', { name: 'Main hall', exact: true }).click()
  await placeTitle(page, 'Main hall').waitFor()
  await button(page, 'Add an icon to Main hall').click()
  await page.getByRole('tab', { name: 'Icons' }).click()
  await button(page, 'Folder').click()
  await expectFocusOn(button(page, 'Change the icon of Main hall'))
  await expect.poll(() => placeIcon('Main hall')).toBe('icon:folder')

  await pressRowTool(page, 'Projects', 'Space actions')
  await page.getByRole('menuitem', { name: 'Change icon' }).click()
  // The search field may have either role. It is awaited because the typing below goes to whatever
  // has the focus.
  await page
    .getByRole('searchbox')
    .or(page.getByRole('textbox', { name: /Search/ }))
    .first()
    .waitFor()
  await page.keyboard.type('violin')
  await press(page, 'Enter')
  // A chosen emoji is stored as the character itself, whereas an icon is stored as a name with the
  // prefix "icon:".
  await expect.poll(() => placeIcon('Projects')).toBe('🎻')

  // Reads the store anew at each call, so it suits a poll. Spaces come before lists, and the first
  // place of that name counts.
  function placeIcon(name: string) {
    const { spaces, lists } = taskStore(platform)
    return [...spaces, ...lists].find((place) => place.name === name)?.icon
  }
})

test('quick choices keep their order, a lost answer is looked up, and a title keeps its workspace', async () => {
  const { page, platform } = await signedInApp()
  const table = await openTable(page, 'Harbour Hall', 'Main hall')
  const title = 'Book the orchestra for a listening test'
  const status = table.getByRole('group', { name: `Status, ${title}` })
  async function pick(word: string) {
    await status.getByRole('button').click()
    await page.keyboard.type(word)
    await press(page, 'Enter')
  }
  // Only the first change is slow. If the second were sent without waiting, it would arrive first
  // and the late "done" would overwrite it, so the final "in_progress" shows that the order was
  // kept.
  platform.faults.add({ kind: 'slow', ms: 1500, method: 'PATCH', times: 1 })
  await pick('done')
  await pick('in progress')
  await expect.poll(() => taskTitled(platform, title).changes.length, { timeout: 10_000 }).toBeGreaterThan(1)
  expect(taskTitled(platform, title).status).toBe('in_progress')

  platform.faults.add({ kind: 'lose', method: 'PATCH', times: 1 })
  await pick('done')
  await page.getByText(/may or may not have been saved/).waitFor()
  // The message alone leaves the outcome open. The row must then settle on "Done", and the focus
  // must still be in the table.
  await status.getByText('Done').first().waitFor()
  expect(await table.locator(':focus').count()).toBe(1)

  // Another window changes the workspace while a title is being typed.
  await button(table, `Edit title for ${title}`).click()
  await page.keyboard.type('Book the choir')
  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  // The status "done" from the step before tells that the new title landed on the same task,
  // although another workspace was chosen before it was saved.
  await expect.poll(() => taskTitled(platform, 'Book the choir').status).toBe('done')
})
