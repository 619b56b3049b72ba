import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, expectFocusOn, press, transitionsEnded } from '../controls'
import { signedInApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openList, rowTitle, taskRow } from './list-rows'

const TASKS = '/api/desktop/tasks'
const ORCHESTRA = 'Book the orchestra for a listening test'

/**
 * Reads the keys in document order, which is the order of the columns. Callers cut off a slice, so
 * they fix just the leading columns.
 */
const columnKeys = (page: Page) =>
  page.locator('[data-column-key]').evaluateAll((heads) => heads.map((head) => head.getAttribute('data-column-key')))

/**
 * Shift+F10 opens the menu of the focused title and End jumps to its last item, so this relies on
 * the delete being last there. It waits for the title to leave the page, which doesn't mean that
 * the platform has the delete yet.
 */
async function deleteByKeys(page: Page, title: string) {
  await button(page, title).press('Shift+F10')
  await press(page, 'End', 'Enter')
  await rowTitle(page, title).waitFor({ state: 'detached' })
}

test('by keyboard alone: tasks are added, changed and deleted, the view is saved, and a restart finds it all so', async () => {
  const { page, app, platform, relaunch } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  await expectTasksAccessible(page)

  await button(page, 'Add task to Main hall').press('Enter')
  // The newline is typed as Enter, which adds the task. The field stays open after that, so Escape
  // is needed to get back to the button.
  await page.keyboard.type('Tune the canopy\n')
  await rowTitle(page, 'Tune the canopy').waitFor()
  await press(page, 'Escape')
  await expectFocusOn(button(page, 'Add task to Main hall'))

  await button(page, 'Tune the canopy').focus()
  await press(page, 'Tab', 'Enter')
  await page.keyboard.type('Tune the reflectors\n')
  await expectFocusOn(button(page, 'Tune the reflectors'))
  const row = taskRow(page, 'Tune the reflectors')
  // Three Tabs lead from the title to the status, so a new control between them in the row breaks
  // this step. "In prog" is enough to narrow the choices to the one that Enter takes.
  await press(page, 'Tab', 'Tab', 'Tab', 'Enter')
  await page.keyboard.type('In prog\n')
  await expectFocusOn(button(row, 'Status: In progress')) // The row has moved to another group.
  await page.locator('[data-tip="Undo: Changed status"]').waitFor()
  // The undo must restore the status and also bring the focus along with the row.
  await press(page, 'Control+z')
  await expectFocusOn(button(row, 'Status: To do'))

  await button(page, 'Filter').press('Enter')
  await page.keyboard.type('status')
  // These keys choose the field and then a value. The outcome is the filter that reads "Status is
  // To do" after the restart.
  await press(page, 'ArrowDown', 'Enter', 'Enter')
  await rowTitle(page, 'Scan the hall').waitFor({ state: 'detached' })
  // A list that isn't busy and has a row again is awaited, so that the accessibility check sees
  // the filtered rows and not a state in between.
  await page.locator('[data-view-area][aria-busy="false"] [data-task-id]').first().waitFor()
  await expectTasksAccessible(page)
  await press(page, 'Escape')

  await button(page, 'Move column Status').press('ArrowRight')
  await expectFocusOn(button(page, 'Move column Status'))
  // The button is named "View, changed" while the view has unsaved changes. Its plain name "View"
  // after the save is the sign that nothing is left to save.
  await button(page, 'View, changed').press('Enter')
  await page.getByRole('switch', { name: 'Show column Priority' }).press('Space')
  await expectTasksAccessible(page)
  await button(page, 'Save view').press('Enter')
  await button(page, 'View').waitFor()
  await press(page, 'Escape')

  await deleteByKeys(page, 'Tune the reflectors')
  await press(page, 'Control+z')
  await rowTitle(page, 'Tune the reflectors').waitFor()
  const { id } = taskTitled(platform, ORCHESTRA)
  await deleteByKeys(page, ORCHESTRA)
  // The focus goes to the row after the deleted one and must not get lost with it.
  await expectFocusOn(button(page, 'Order fabric samples for the seats'))
  expect(taskStore(platform).tasks.has(id)).toBe(true) // It can still be undone, so only the quit sends it.

  await app.quit()
  const { page: restarted } = await relaunch()
  // No place is named this time, so the list has to come up with the saved view without being
  // looked for.
  await openList(restarted)
  await button(restarted, 'Status is To do').waitFor()
  // The whole list is compared, so the deleted task must be missing, the undone one present, and
  // no task of another status may slip in.
  await expect
    .poll(() => restarted.locator('[data-task-title]').allTextContents())
    .toEqual([
      'Order fabric samples for the seats',
      'Check the ventilation noise with the hall empty',
      'Agree on the stage reflector height',
      'Design review with the architects',
      'Ask whether the organ stays where it is',
      'Tune the reflectors',
    ])
  expect((await columnKeys(restarted)).slice(0, 4)).toEqual(['assignee', 'status', 'due', 'image'])
})

test('a lost connection is told at the row and at the end of the list, and a sign-out waits for a delete', async () => {
  const { page, platform } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Seat measurements')
  const first = 'Measure row 1, seat 1'
  await page.setViewportSize({ width: 2560, height: 800 })
  // Gives the pixels by which the content is wider than its scroll box. Without such a box it
  // gives null, which never equals 0, so the poll fails instead of passing.
  const sidewaysPx = () =>
    taskRow(page, first).evaluate((row) => {
      const box = row.closest('.overflow-auto')
      return box && box.scrollWidth - box.clientWidth
    })
  await expect.poll(sidewaysPx).toBe(0) // All columns fit.
  await page.setViewportSize({ width: 1280, height: 800 })

  // Without a count this fault lasts until it is cleared, so it hits both the change of priority
  // and the loading of further rows.
  platform.faults.add({ kind: 'drop', path: TASKS })
  await button(taskRow(page, first), /^Priority/).click()
  await page.getByRole('option', { name: 'Urgent' }).click()
  await page.getByRole('alert').getByText('No answer came. The change may have been made.').waitFor()
  await button(taskRow(page, first), 'Priority: No priority').waitFor()
  await expectTasksAccessible(page)

  await page.mouse.wheel(0, 5_000)
  const pageFailure = page.getByRole('alert').filter({ hasText: 'Couldn’t load more tasks' })
  await pageFailure.waitFor()
  platform.faults.clear()
  // Two failures offer "Try again" now, so the button is sought within the one at the end of the
  // list. That one must be gone before the search in the whole page below can mean the row's
  // button.
  await button(pageFailure, 'Try again').click()
  await pageFailure.waitFor({ state: 'detached' })
  await page.mouse.wheel(0, -50_000)
  await page.getByText(/^1[05]0\+? tasks$/).waitFor()
  await button(page, 'Try again').click()
  await expect.poll(() => taskTitled(platform, first).priority).toBe('urgent')

  const { id } = taskTitled(platform, first)
  await deleteByKeys(page, first)
  await page
    .getByRole('button', { name: /Maren Solberg/ })
    .first()
    .click()
  await page.getByRole('menuitem', { name: 'Sign out' }).click()
  // The delete can still be undone at this point, so the sign-out has to send it first. The store
  // is asked by id, as the title alone wouldn't show which task went.
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click()
  await expect.poll(() => taskStore(platform).tasks.has(id)).toBe(false)
})

test('columns are moved and resized with the mouse, and a picture opens', async () => {
  const { page } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  const head = (key: string) => page.locator(`[data-column-key="${key}"]`)
  // Hovering comes before measuring because it may scroll the handle into view. The move starts
  // from the middle of the handle and goes in six steps, so the page gets moves on the way. The
  // optional locator holds back the drop until the page shows where it would land.
  async function drag(handle: Locator, dx: number, dy = 0, beforeDrop?: Locator) {
    await handle.hover()
    const { x = 0, y = 0, width = 0, height = 0 } = (await handle.boundingBox()) ?? {}
    await page.mouse.down()
    await page.mouse.move(x + width / 2 + dx, y + height / 2 + dy, { steps: 6 })
    await beforeDrop?.waitFor({ state: 'attached' })
    await page.mouse.up()
  }

  await drag(head('status').locator('[data-resize-edge]'), 40)
  // The edge was dragged 40 pixels to the right, so the column was 136 wide before: 136 + 40 =
  // 176.
  await expect.poll(async () => (await head('status').boundingBox())?.width).toBe(176)
  await drag(button(page, 'Move column Assignee'), -160)
  await expect.poll(async () => (await columnKeys(page)).slice(0, 3)).toEqual(['assignee', 'status', 'due'])

  await button(page, 'View, changed').click()
  const panel = page.getByRole('dialog', { name: 'View' })
  await drag(button(panel, 'Move column Image'), 0, -128, panel.getByText('Image is column 1 of'))
  await expect.poll(async () => (await columnKeys(page))[0]).toBe('image')
  // The handle keeps the focus after the drop, so the arrows go on from there: two steps down take
  // the column from index 0 to index 2.
  await press(page, 'ArrowDown', 'ArrowDown')
  await expect.poll(async () => (await columnKeys(page))[2]).toBe('image')
  await press(page, 'Escape')

  const thumbnail = button(page, /^Open the picture of Find the late echo/)
  await thumbnail.press('Enter')
  await page.getByRole('img', { name: /^Picture of Find the late echo/ }).waitFor()
  await press(page, 'Escape')
  await expectFocusOn(thumbnail)
})

test('with and without a touch screen, nothing covers the controls of a row, or the buttons for ticked rows', async () => {
  const { page } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  await page.setViewportSize({ width: 620, height: 800 }) // The least room, as in a window that is zoomed in.
  const row = taskRow(page, 'Find the late echo under the balcony')
  const controls = [button(row, /^Move /), row.getByRole('checkbox'), button(row, /subtasks of/)]
  // Probes two points, one pixel inside the left and right edges at half height. The topmost
  // element there must be the control or something within it. A point outside the window yields
  // null, which counts as covered.
  const isClear = (control: Locator) =>
    control.evaluate((element) => {
      const { left, right, top, height } = element.getBoundingClientRect()
      return [left + 1, right - 1].every((x) => element.contains(document.elementFromPoint(x, top + height / 2)))
    })

  const devTools = await page.context().newCDPSession(page)
  for (const enabled of [false, true]) {
    await devTools.send('Emulation.setTouchEmulationEnabled', { enabled, maxTouchPoints: 5 })
    // The media query is awaited so that styles for a coarse pointer apply before anything is
    // measured.
    await page.waitForFunction((touch) => matchMedia('(any-pointer: coarse)').matches === touch, enabled)
    await row.hover()
    expect(await Promise.all(controls.map(isClear))).toEqual([true, true, true])
  }

  await page.setViewportSize({ width: 960, height: 600 }) // The smallest window, where the bar has two lines.
  await row.getByRole('checkbox').click()
  const bar = page.getByRole('region', { name: 'Selected tasks' })
  await button(bar, 'Priority').click()
  await page.getByRole('option', { name: 'Urgent' }).click()
  // The message with "Undo" has to be on the page before the buttons are probed, since it is one
  // of the things that could cover them.
  await button(page.getByRole('status'), 'Undo').waitFor()
  await transitionsEnded(page)
  for (const control of await bar.getByRole('button').all()) expect(await isClear(control)).toBe(true)

  await button(bar, 'Set status').click() // Its menu reaches up to the message.
  await transitionsEnded(page)
  for (const option of await page.getByRole('option').all()) expect(await isClear(option)).toBe(true)
})
