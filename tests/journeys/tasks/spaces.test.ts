import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { button, press } from '../controls'
import { signInAs } from '../sign-in-as'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { dragOver, openTasks, placeTitle, pressRowTool, treeRow } from './spaces-tree'

/**
 * An element without an aria-label gives null, so its text is taken instead. Null from both fails
 * the comparison in the test.
 */
const focusedName = (page: Page) =>
  page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent)

/**
 * The only textbox on the page is taken to be the name field, so no other may be open: Playwright
 * refuses to fill when two match. The wait for the title shows that the new child has also been
 * opened.
 */
async function addChild(page: Page, parent: string, option: string, name: string) {
  await pressRowTool(page, parent, 'Add to')
  await page.getByRole('menuitem', { name: option }).click()
  await page.getByRole('textbox').fill(name)
  await press(page, 'Enter')
  await placeTitle(page, name).waitFor()
}

test('a list is made, moved, archived, brought back and shared, and the colleague finds it', async () => {
  const { page, app, relaunch } = await signedInApp()
  await openTasks(page)
  await button(page, 'New Space').click()
  await page.getByLabel('Name', { exact: true }).fill('Research')
  // The last check of this test rests on this switch: in a private space the colleague sees what
  // was shared with her, and not the folder around it.
  await page.getByRole('switch', { name: 'Private' }).click()
  await expectTasksAccessible(page)
  await button(page, 'Create').click()
  await placeTitle(page, 'Research').waitFor()

  await addChild(page, 'Research', 'New folder', 'Materials')
  await addChild(page, 'Research', 'New list', 'Wool panels')
  await dragOver(page, treeRow(page, 'Wool panels'), treeRow(page, 'Materials'))
  // dragOver returns with the button still down, once the row is marked as a drop target. This
  // release is the drop.
  await page.mouse.up()
  const path = page.getByRole('navigation', { name: 'Path' })
  await path.getByRole('button', { name: 'Materials' }).waitFor()

  await pressRowTool(page, 'Wool panels', 'List actions')
  await page.getByRole('menuitem', { name: 'Archive' }).click()
  await button(page, 'Archive').click()
  await treeRow(page, 'Wool panels').waitFor({ state: 'detached' })
  // The open list is gone, so the folder that held it has to take its place on the page.
  await placeTitle(page, 'Materials').waitFor()
  await page.getByRole('status').getByRole('button', { name: 'Undo' }).click()
  await treeRow(page, 'Wool panels').click()

  await button(page, 'Share').click()
  await page.getByRole('searchbox').fill('priya')
  await page.getByRole('option', { name: 'Priya Raman' }).click()
  await button(page, 'Add').click()
  await button(page, 'Remove Priya Raman').waitFor()
  await expectTasksAccessible(page)
  await button(page, 'Close').click()
  await button(page, 'Board').click()

  await app.quit()
  const { page: restarted } = await relaunch()
  // No place is named, so nothing is clicked in the tree: the list and its Board view must come
  // from what the app remembered.
  await openTasks(restarted)
  await placeTitle(restarted, 'Wool panels').waitFor()
  expect(await button(restarted, 'Board').getAttribute('aria-current')).toBe('page')

  await restarted.evaluate(() => vemra.auth.signOut())
  await signInAs(restarted, PEOPLE.priya)
  await openTasks(restarted, 'Research', 'Wool panels')
  // count() doesn't wait, so it has to follow openTasks, which has already seen the shared list
  // open.
  expect(await treeRow(restarted, 'Materials').count()).toBe(0)
})

test('the tree and its panels work by keyboard, and a lost answer is not taken for a refusal', async () => {
  const { page, platform } = await signedInApp()
  await openTasks(page)
  await button(page, 'New Space').focus()
  await press(page, 'Tab', 'ArrowDown', 'ArrowRight', 'ArrowRight', 'Enter')
  await placeTitle(page, 'Main hall').waitFor()
  await expectTasksAccessible(page)

  await press(page, 'Shift+F10')
  await expectTasksAccessible(page)
  await press(page, 'Enter')
  await page.keyboard.type('Great hall')
  // The rename reaches the platform and just its answer is lost. The app can't know that, so it
  // must keep the typed name in the field, while the title still becomes “Great hall”.
  platform.faults.add({ kind: 'lose', method: 'PATCH', times: 1 })
  await press(page, 'Enter')
  await page.getByRole('alert').getByText('may or may not have been renamed').waitFor()
  expect(await page.getByRole('textbox').inputValue()).toBe('Great hall')
  await placeTitle(page, 'Great hall').waitFor()
  await press(page, 'Escape')
  expect(await focusedName(page)).toBe('Great hall')

  await press(page, 'ArrowLeft', 'Tab', 'Enter', 'ArrowDown', 'Enter')
  expect(await focusedName(page)).toBe('Green')
  await expectTasksAccessible(page)
  await press(page, 'Tab', 'Enter')
  await page.getByText('Folder color changed').waitFor()

  await press(page, 'ArrowDown', 'Shift+F10', 'End', 'Enter', 'Tab', 'Enter')
  await treeRow(page, 'Great hall').waitFor({ state: 'detached' })
  // Focus is polled because it moves after the row has left, to the folder above it.
  await expect.poll(() => focusedName(page)).toBe('Harbour Hall')
})

// The moment 10:30 UTC on March 7 is 02:30 that day in Los Angeles, but 00:30 on March 8 in
// Kiritimati. Both must show Mar 7, so a day worked out in the machine's own zone would fail the
// second run.
test.each(['America/Los_Angeles', 'Pacific/Kiritimati'])(
  'in %s, after choosing a workspace, an archived space shows its day and comes back under a new name',
  async (TZ) => {
    const { page, platform } = await signedOutApp({ app: { env: { TZ } } })
    for (const space of taskStore(platform).spaces) {
      // The stored space is changed before anyone signs in, so the app finds it archived from its
      // first load.
      if (space.name === 'Office move') Object.assign(space, { name: 'Studio', archivedAt: '2026-03-07T10:30:00.000Z' })
    }
    await signInAs(page, PEOPLE.maren)
    await button(page, 'Tasks').click()
    await page.getByText('Its tasks show here').waitFor()
    await page.getByRole('main').getByRole('button', { name: 'Tidewell Acoustics' }).click()

    await button(page, 'Archived spaces').click()
    await page.getByText('Archived Mar 7 2026').waitFor()
    await button(page, 'Restore Studio').click()
    await button(page, 'Restore').click()
    await page.getByLabel('New name').fill('Old studio')
    await expectTasksAccessible(page)
    await press(page, 'Enter')
    await placeTitle(page, 'Old studio').waitFor()
  },
)
