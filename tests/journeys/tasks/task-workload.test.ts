import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, expectFocusOn, press, transitionsEnded } from '../controls'
import { signedInApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openList } from './list-rows'
import { openTasks } from './spaces-tree'
import { boxOf } from './timeline-bars'
import { bar, openEarlierWorkload, openWorkload } from './workload-bars'

const ECHO = 'Find the late echo under the balcony'
const ORGAN = 'Ask whether the organ stays where it is'
const REFLECTOR = 'Agree on the stage reflector height'
const SPEAKER = 'Repair the dodecahedron speaker'
const { idris, lucia } = PEOPLE

/**
 * Finds the button by the start of its label, because the rest names the current status and
 * changes with each choice.
 */
const chooseStatus = async (page: Page, word: string) => {
  await page.getByRole('button', { name: /^Change status/ }).click()
  await page.getByRole('option', { name: word }).click()
}

test('by keyboard alone: move a task, undo it, change it on its card, date one and add one', async () => {
  const { page, app, platform } = await signedInApp()
  await openWorkload(page, 'Harbour Hall', 'Main hall')
  await expectTasksAccessible(page)
  // Looks the task up anew at each call, while `dueDay` keeps the day from before the move for the
  // comparisons below.
  const echo = () => taskTitled(platform, ECHO)
  const { dueDay } = echo()

  await bar(page, ECHO).focus()
  // Space picks the bar up and drops it again. In between, one arrow changes the due day and the
  // other the person, from Idris to Lucía.
  await press(page, 'Space', 'ArrowRight', 'ArrowDown', 'Space')
  // Waits for `attached` only, as this announcement need not be visible. The note awaited further
  // down must be.
  await page.getByText(/^Moved Find the late echo .* to Lucía Ferrer, /).waitFor({ state: 'attached' })
  await expect.poll(() => echo().assignee?.id).toBe(lucia.id)
  expect(echo().dueDay).not.toBe(dueDay)
  await expectFocusOn(bar(page, ECHO))
  await page.getByText(/^Moved to Lucía Ferrer, due/).waitFor()
  await press(page, 'Control+z')
  // Person and day are compared together, so a half-finished undo doesn't pass.
  await expect.poll(() => [echo().assignee?.id, echo().dueDay]).toEqual([idris.id, dueDay])
  await expectFocusOn(bar(page, ECHO))

  await press(page, 'Enter')
  const card = page.getByRole('dialog', { name: ECHO })
  await expectFocusOn(button(card, /^Change status/))
  await expectTasksAccessible(page)
  // Enter opens the choices, End goes to the last and ArrowUp to the one before it, which has to
  // be Done. A new status at the end of the list would break this.
  await press(page, 'Enter', 'End', 'ArrowUp', 'Enter')
  await expect.poll(() => echo().status).toBe('done')
  await press(page, 'Escape')
  await expectFocusOn(bar(page, ECHO))

  await button(page, 'No date, 1 task').press('Enter')
  // Tab goes from the opened button to the undated task, and Enter gives it a day. That empties
  // the list, so the focus has to return to the button, which now counts 0 tasks.
  await press(page, 'Tab', 'Enter')
  await expect.poll(() => taskTitled(platform, ORGAN).dueDay).not.toBeNull()
  await expectFocusOn(button(page, 'No date, 0 tasks'))
  await bar(page, ORGAN).waitFor()

  await button(page, 'Add task').press('Enter')
  await page.keyboard.type('Measure the foyer')
  // The typed name isn't submitted yet, so the way to the settings is held up by a message. The
  // Enter after it still adds the task, which shows that the text was kept.
  await app.press('menuItem', 'Settings…')
  await page.getByText(/^Add the task .* before you go on/).waitFor()
  await expectTasksAccessible(page)
  await press(page, 'Enter')
  await bar(page, 'Measure the foyer').waitFor()
  await expectFocusOn(button(page, 'Add task'))

  await bar(page, 'Measure the foyer').press('Enter')
  await button(page, 'Open task').click()
  await page
    .getByRole('textbox', { name: /Task name|Title/ })
    .first()
    .waitFor()
  expect(await page.getByText('Measure the foyer').count()).toBeGreaterThan(0)
})

test('a task of another space can be dragged in the list where it also stands, and opened from its workload', async () => {
  const { page, platform } = await signedInApp({
    // Puts the reflector task into the speaker task's list as well, so that Instruments shows it
    // as a guest. `void` drops the number that `push` returns.
    prepare: (platform) => void taskTitled(platform, REFLECTOR).otherLists.push(taskTitled(platform, SPEAKER).list),
  })
  await openList(page, 'Studio', 'Instruments')
  await button(page, `Move ${REFLECTOR}`).press('Space')
  await press(page, 'ArrowDown', 'Space')
  // A higher position stands further down the list.
  const isBelow = () => taskTitled(platform, REFLECTOR).position > taskTitled(platform, SPEAKER).position
  await expect.poll(isBelow).toBe(true)

  await button(page, 'Workload').click()
  await bar(page, REFLECTOR).click()
  await button(page, 'Open task').click()
  await page.locator('[data-task-panel]').getByRole('heading', { name: REFLECTOR }).waitFor()
})

test('a dragged task lands under the pointer, a refusal puts it back, and a far week keeps its undo', async () => {
  const { page, platform } = await signedInApp()
  await openWorkload(page, 'Harbour Hall', 'Main hall')
  const task = () => taskTitled(platform, REFLECTOR)
  const { dueDay } = task()
  // Drags the reflector task's bar to a cell, counted from 0. It waits for transitions first, or
  // the bar could slide away from under the pointer. The cell is measured only once the mouse is
  // down, so its box is that of the layout during the drag.
  async function dragTo(cell: number) {
    await transitionsEnded(page)
    await bar(page, REFLECTOR).hover()
    await page.mouse.down()
    const { middleX, middleY } = await boxOf(page.locator('[data-drop-cell]').nth(cell))
    await page.mouse.move(middleX, middleY, { steps: 4 })
    await page.mouse.up()
  }
  // Counts for one request only: the first drag is refused, and the same drag below goes through.
  platform.faults.add({ kind: 'refuse', status: 403, code: 'not_allowed', method: 'PATCH', times: 1 })
  await dragTo(1)
  await page.getByText("You don't have permission to change this task.").waitFor()
  await expect.poll(() => page.locator('[data-drop-cell]').first().getByText(REFLECTOR).count()).toBe(1)
  // No dialog may be open, or the end of the drag was also taken for a click on the bar.
  expect([task().dueDay, await page.getByRole('dialog').count()]).toEqual([dueDay, 0])

  await dragTo(1)
  await expect.poll(() => task().dueDay).not.toBe(dueDay)
  await page.getByText(/^Moved to Maren Solberg/).waitFor()
  await page.getByRole('link', { name: 'Earlier weeks' }).click()
  // The undo is pressed only when the second column has stopped being this week, so it is tried
  // from a page that has really turned.
  await page.getByRole('columnheader').nth(1).getByText('This week').waitFor({ state: 'detached' })
  await page.locator('header').getByRole('button', { name: 'Undo' }).click()
  await expect.poll(() => task().dueDay).toBe(dueDay)
})

test('on a bad connection the last of three quick changes is kept, and a late failure finds the person', async () => {
  const { page, platform } = await signedInApp()
  await openWorkload(page, 'Harbour Hall', 'Main hall')
  const status = () => taskTitled(platform, ECHO).status
  // Each of the next five requests to this path takes 700 ms, so the three choices are made faster
  // than they are answered.
  platform.faults.add({ kind: 'slow', ms: 700, path: '/api/desktop/tasks', times: 5 })
  await bar(page, ECHO).click()
  for (const word of ['Done', 'Needs revision', 'To do']) await chooseStatus(page, word)
  await page.getByText('Status changed to To do').waitFor()
  // `open` is the platform's word for To do, the last of the three choices.
  expect(status()).toBe('open')
  await button(page, 'Change status (currently To do)').waitFor()

  // Has no `times`, so it holds until `clear` below. The app can't know the outcome, says so, and
  // shows To do again.
  platform.faults.add({ kind: 'drop', method: 'PATCH' })
  await chooseStatus(page, 'Done')
  await page.getByText(/may or may not have been saved/).waitFor()
  await button(page, 'Change status (currently To do)').waitFor()
  platform.faults.clear()

  // Under this fault the change does reach the platform, as the poll shows, and the card must end
  // up agreeing with it.
  platform.faults.add({ kind: 'lose', method: 'PATCH', times: 1 })
  await chooseStatus(page, 'In progress')
  await expect.poll(status).toBe('in_progress')
  await button(page, 'Change status (currently In progress)').waitFor() // The next read has it.

  platform.faults.add({ kind: 'refuse', status: 403, code: 'not_allowed', method: 'PATCH', times: 1 })
  // The delay leaves time to close the card and go to the inbox before the failure arrives. The
  // platform ends at `done`, so it is the second change that is refused, and the message has to
  // name the task because its card is gone.
  platform.faults.add({ kind: 'slow', ms: 1500, method: 'PATCH', times: 1 })
  for (const word of ['Done', 'Needs revision']) await chooseStatus(page, word)
  await press(page, 'Escape')
  await button(page, /^Inbox/).click()
  await page.getByText(`“${ECHO}”: You don't have permission to change this task.`).waitFor()
  expect(status()).toBe('done')
})

test('weekly hours are chosen, fewer weeks show in a small window, and the earlier page filters a week', async () => {
  const { page, platform } = await signedInApp()
  await openWorkload(page, 'Harbour Hall')
  const weeks = () => page.getByRole('columnheader').count()
  const wide = await weeks()
  await page.setViewportSize({ width: 960, height: 640 })
  // The count from the wide window is the measure, so the test doesn't depend on how many weeks
  // fit.
  await expect.poll(weeks).toBeLessThan(wide)
  await expectTasksAccessible(page)

  await button(page, /Weekly hours of Idris Okonjo: 30/).click()
  await page.getByRole('menuitemradio', { name: '8 hours a week' }).click()
  await button(page, /Weekly hours of Idris Okonjo: 8/).waitFor()
  await page.getByRole('radio', { name: 'People' }).click()
  await page.getByRole('region', { name: 'Idris Okonjo' }).getByText('at 8h a week').waitFor()
  await expectTasksAccessible(page)

  // Changes to another workspace, so the planner's steps have to come before this.
  await openEarlierWorkload(page, platform)
  await expectTasksAccessible(page)
  const rows = () => page.getByRole('rowheader').count()
  const all = await rows()
  await button(page, 'Filters').click()
  await button(page, 'Select filter').click()
  await page.getByRole('menuitem', { name: 'Due date' }).click()
  // Choosing the field alone must already narrow the rows. Clearing has to bring back exactly the
  // number counted before.
  await expect.poll(rows).toBeLessThan(all)
  await expectTasksAccessible(page)
  await button(page, 'Clear all').click()
  await expect.poll(rows).toBe(all)
  await openTasks(page, 'Schools')
})
