import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { localDay } from '../../../stand_in/platform/tasks/local-day'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, transitionsEnded } from '../controls'
import { signInAs } from '../sign-in-as'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openTasks } from './spaces-tree'
import { findTask, taskPanel } from './task-panel'

const ECHO = 'Find the late echo under the balcony'
const TASKS = '/api/desktop/tasks'
/**
 * Counts whole days from today, so day(0) is today and day(7) the same weekday next week.
 */
const day = (fromToday: number) => localDay(Date.now(), fromToday)

/**
 * The name of a field's button also carries its current value, as in "Priority: High", so only the
 * part before the value is matched. The options are sought in the whole page, not within the
 * panel.
 */
async function pick(panel: Locator, field: string, option: string) {
  await button(panel, new RegExp(`^${field}: `))
    .first()
    .click()
  await panel.page().getByRole('option', { name: option, exact: true }).click()
}

/**
 * Filling replaces what the box held, and the key then commits it. Enter does so by default, and a
 * field that needs another key passes its own.
 */
async function type(panel: Locator, field: string, text: string, key = 'Enter') {
  const box = panel.getByRole('textbox', { name: field, exact: true })
  await box.fill(text)
  await box.press(key)
}

test('a task is added, found, changed, moved, deleted and brought back', async () => {
  const { page, platform } = await signedInApp()
  await openTasks(page, 'Harbour Hall', 'Main hall')
  await button(page.locator('[data-tools-row]'), 'Add task').click()
  await page.keyboard.type('Tune the canopy')
  await button(page, 'List: Harbour Hall / Main hall').waitFor()
  await expectTasksAccessible(page)
  await page.keyboard.press('Enter')
  await page.getByText('Task added to Harbour Hall / Main hall').waitFor()
  // Kept as a reference and not looked up again, because the title changes in the next step.
  const stored = taskTitled(platform, 'Tune the canopy')

  await type(await findTask(page, 'Tune the canopy'), 'Task name', 'Tune the stage canopy')
  const panel = taskPanel(page, 'Tune the stage canopy')
  await pick(panel, 'Status', 'In progress')
  await pick(panel, 'Assignee', 'Survey')
  await pick(panel, 'Priority', 'High')
  await button(panel, 'Due date: Set dates').click()
  const dates = page.getByRole('dialog', { name: 'Start and due dates' })
  // The first click sets the due date, as that side is active when the dialog opens. "Start"
  // switches sides, so "Tomorrow" becomes the start: day(7) is due and day(1) starts. In another
  // order the two dates would end up on the wrong sides.
  for (const name of ['In one week', /^Start/, 'Tomorrow']) await button(dates, name).click()
  await expectTasksAccessible(page)
  await page.keyboard.press('Escape')
  await expect
    .poll(() => stored)
    .toMatchObject({
      status: 'in_progress',
      assignee: { type: 'agent' },
      priority: 'high',
      startDay: day(1),
      dueDay: day(7),
    })

  await button(panel, 'More').click()
  await page.getByRole('menuitem', { name: 'Move to list…' }).click()
  await page.getByRole('option', { name: 'Tenders' }).click()
  await button(panel.getByRole('navigation', { name: 'Task location' }), 'Tenders').waitFor()
  // The new list has statuses of its own, so the task can't keep "In progress" and shows one of
  // that list.
  await button(panel, 'Status: Writing').waitFor()

  await button(panel, 'More').click()
  await page.getByRole('menuitem', { name: 'Delete task' }).click()
  await panel.waitFor({ state: 'detached' })
  await button(page.getByRole('status'), 'Undo').click()
  await findTask(page, 'Tune the stage canopy')
})

test('every custom field of a task is filled in, and it gets a subtask and time', async () => {
  const title = 'Order fabric samples for the seats'
  const { page, platform } = await signedInApp()
  const stored = taskTitled(platform, title)
  // Emptied on the platform before the app opens the task, so that the comparison at the end holds
  // nothing but what this test fills in.
  Object.assign(stored, { fields: {}, estimateMs: null, timeEntries: [] })
  await openTasks(page, 'Harbour Hall', 'Main hall')
  const panel = await findTask(page, title)

  await button(panel, 'More fields').click()
  await pick(panel, 'Estimate', '4h')
  await pick(panel, 'Phase', 'Tuning')
  await pick(panel, 'Areas', 'Stage')
  // Areas takes several values, so its choices stay open after a pick and have to be closed before
  // the next field.
  await page.keyboard.press('Escape')
  await pick(panel, 'Reviewer', PEOPLE.noor.name)
  await button(panel, 'Site visit: None').click()
  await button(page.getByRole('dialog'), 'Today').click()
  await panel.getByRole('checkbox', { name: 'Approved' }).click()
  // All are typed as text, but Progress and Budget must be stored as the numbers 40 and 12.5.
  const typed = { Progress: '40', Budget: '12.5', Drawing: 'HH-7', Location: 'Stage' }
  for (const [field, text] of Object.entries(typed)) await type(panel, field, text)
  await type(panel, 'Findings', 'Too low', 'Control+Enter')
  await button(panel, 'Change Model').click()
  await type(panel, 'Model', 'PRJ-7')

  await button(panel, 'Subtask').click()
  await type(panel, 'Subtask name', 'Book the lift')
  await panel.getByRole('checkbox', { name: 'Mark Book the lift done' }).click()
  await button(panel, 'Track time').click()
  // Hours and minutes with a colon are understood, so 1:30 shows as 1h 30m in the heading.
  await type(panel, 'Time spent', '1:30')
  await panel.getByRole('heading', { name: 'Time tracked 1h 30m' }).waitFor()
  await expectTasksAccessible(page)
  // The values are compared in the order in which the fields were added to the object, so this
  // array follows the order of the steps above. Moving a step means moving its value here too.
  await expect
    .poll(() => Object.values(stored.fields))
    .toEqual(['tuning', ['stage'], PEOPLE.noor.id, day(0), true, 40, 12.5, 'HH-7', 'Stage', 'Too low', 'PRJ-7'])
  // Four hours in milliseconds: 4 × 3,600,000.
  expect(stored.estimateMs).toBe(14_400_000)
})

test('a change of a subtask that no view holds shows at once and stays, and a lost one falls back', async () => {
  const { page, platform } = await signedInApp()
  await openTasks(page, 'Projects', 'Tenders')
  const panel = await findTask(page, 'Plot both curves')
  const stored = taskTitled(platform, 'Plot both curves')
  await button(panel.getByRole('navigation', { name: 'Parent tasks' }), ECHO).waitFor()

  const status = button(panel, /^Status: /)
  const shown: string[] = []
  // Lets code in the page push into the array of the test. A poll from outside could miss a status
  // that shows for only a moment.
  await page.exposeFunction('noteStatus', (text: string) => shown.push(text))
  await status.evaluate((pill) => {
    const note = () => Reflect.get(window, 'noteStatus')(pill.textContent)
    // Watches edits of the text inside the pill and notes its full text after each batch. It is
    // tied to this one element, so it hears nothing of a pill that replaces it.
    new MutationObserver(note).observe(pill, { subtree: true, characterData: true })
  })
  // Closing a task makes the view read again, which ends the queue's part in what is shown.
  platform.faults.add({ kind: 'slow', ms: 300, path: TASKS })
  // Written straight to the platform, so the app can show this text only after it has read the
  // task again. That makes the text the sign that the read is over.
  stored.description = 'Read after the save'
  await pick(panel, 'Status', 'Done')
  await panel.getByText('Read after the save').waitFor()
  // A single entry means that the status went to "Done" and never fell back to the old value while
  // the save and the read were under way.
  expect(shown).toEqual(['Done'])

  // Only the first PATCH is dropped, so the change falls back once and the retry gets through.
  platform.faults.add({ kind: 'drop', method: 'PATCH', times: 1 })
  await pick(panel, 'Priority', 'Urgent')
  await panel.getByRole('alert').getByText('Your change wasn’t saved.').waitFor()
  await button(panel, 'Priority: No priority').waitFor()
  await button(panel, 'Try again').click()
  await expect.poll(() => stored.priority).toBe('urgent')

  await button(panel, ECHO).click()
  await button(taskPanel(page, ECHO), /^Assignee: /)
    .first()
    .press('Enter')
  await page.getByRole('option', { name: 'Survey' }).waitFor()
  await expectTasksAccessible(page)
  // The first Escape may close only the picker, and the panel has to be still there afterwards.
  // The second one closes the panel.
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await taskPanel(page, ECHO).waitFor()
  await page.keyboard.press('Escape')
  await taskPanel(page, ECHO).waitFor({ state: 'detached' })
})

test('after a lost answer, a follower and a repeat show as Vemra holds them', async () => {
  const { page, platform } = await signedInApp()
  await openTasks(page, 'Projects', 'Tenders')
  const panel = await findTask(page, 'Plot both curves')
  const notKnown = panel.getByText('No answer came.', { exact: false })

  await button(panel, 'Follow').waitFor()
  // Only one answer is lost, so what the app asks next is answered. The button must then show the
  // new state, and the notice may not stay.
  platform.faults.add({ kind: 'lose', method: 'POST', times: 1 })
  await button(panel, 'Follow').click()
  await button(panel, 'Unfollow').waitFor()
  await notKnown.waitFor({ state: 'detached' })

  await button(panel, 'Doesn’t repeat').click()
  // Added once the dialog is open, right before the save, so that it is the saving PUT whose
  // answer gets lost.
  platform.faults.add({ kind: 'lose', method: 'PUT', times: 1 })
  await button(page, 'Save').click()
  await panel.getByText('Repeat saved.').waitFor()
  await notKnown.waitFor({ state: 'detached' })
})

test('a viewer sees it all, disabled, with the reason', async () => {
  const { page, app } = await signedOutApp()
  await signInAs(page, PEOPLE.chloe)
  await openTasks(page, 'Main hall')
  const panel = await findTask(page, ECHO)
  await button(panel, 'More fields').click()
  await button(panel, 'Description, open to read').click()
  await panel.getByRole('heading', { name: 'What to try' }).waitFor()
  await panel.getByText('€4,800').waitFor()
  await app.press('systemTheme', 'dark')
  // The theme reaches the page a little later, and colours may fade over. Both are awaited so that
  // the accessibility check below runs on the settled dark theme.
  await page.waitForFunction(() => matchMedia('(prefers-color-scheme: dark)').matches)
  await transitionsEnded(page)

  for (const name of [
    /^Status: /,
    /^Assignee: /,
    /^Due date: /,
    /^Priority: /,
    /^Phase: /,
    'Add subtask',
    'Track time',
  ]) {
    const control = button(panel, name).first()
    expect(await control.isDisabled()).toBe(true)
    // Being disabled isn't enough: each control must also give the reason in its tip.
    expect(await control.getAttribute('data-tip')).toBe('You can view this task but not change it.')
  }
  // Text boxes aren't checked for being disabled but for refusing edits.
  for (const name of ['Task name', 'Description']) {
    expect(await panel.getByRole('textbox', { name }).isEditable()).toBe(false)
  }
  await expectTasksAccessible(page)
})
