/*
 * Follows automation rules from the editor to their effect on tasks. A rule is built from a
 * trigger and actions, sent to the platform, compared with what the store holds, and set off by
 * finishing a task in the list. Where a test goes by keyboard, each step begins where the last one
 * left the focus, so the focus checks are part of the path and not an extra. The other tests cover
 * renaming, an incomplete rule, an unsaved draft and a copy in another list.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { automationStore } from '../../../stand_in/platform/tasks/automations/automation-store'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { button, expectFocusOn, press } from '../controls'
import { signedInApp } from '../signed-in-app'
import { openAutomations } from './automations'
import { expectTasksAccessible } from './expect-tasks-accessible'
import { openList, taskRow } from './list-rows'

const RULES = '/api/desktop/tasks/task-automations'
const ORCHESTRA = 'Book the orchestra for a listening test'
const FABRIC = 'Order fabric samples for the seats'

/**
 * Waiting for “attached” instead of visible lets text count that is in the page but not on show,
 * such as an announcement for screen readers. The first match is taken because the same words may
 * stand in two places.
 */
const told = (page: Page, text: string | RegExp) => page.getByText(text).first().waitFor({ state: 'attached' })

/** Opens the picker, searches, and takes the first that is found. */
async function chooseStep(page: Page, picker: string, search: string) {
  await button(page, picker).press('Enter')
  // Typing goes to whatever has the focus, so Tab must bring it to the search field first.
  await press(page, 'Tab')
  await page.keyboard.type(search)
  await press(page, 'ArrowDown', 'Enter')
}

/**
 * The status is matched by pattern because the task may have any status beforehand. The “\n” is
 * typed as Enter and picks the option found. The last wait keeps callers from going on before the
 * row shows the change.
 */
async function finish(page: Page, title: string) {
  await button(taskRow(page, title), /^Status: /).press('Enter')
  await page.keyboard.type('Done\n')
  await button(taskRow(page, title), 'Status: Done').waitFor()
}

test('a rule written by keyboard alone changes a finished task, until it is switched off', async () => {
  const { page, platform } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  await button(page, 'Automate').press('Enter')
  await button(page, 'Edit automation Deadline rule').waitFor()
  await expectTasksAccessible(page)
  await button(page, 'New automation').press('Enter')
  await expectFocusOn(page.getByRole('textbox', { name: 'Describe the automation' }))

  await chooseStep(page, 'Trigger', 'status')
  await expectFocusOn(button(page, 'Status changed'))
  await button(page, 'To').press('Enter')
  // End and then ArrowUp takes the last option but one, which is Done here and Low in the priority
  // list further down. A status or priority added at the end would shift both.
  await press(page, 'End', 'ArrowUp', 'Enter')
  await expectFocusOn(button(page, 'To'))
  expect(await button(page, 'To').getAttribute('aria-description')).toBe('Done')
  await chooseStep(page, 'New action', 'comment')
  await page.getByRole('textbox', { name: 'Comment *' }).fill('Well done')
  await chooseStep(page, 'New action', 'priority')
  await button(page, 'Priority *').press('Enter')
  await press(page, 'End', 'ArrowUp', 'Enter')

  // The comment was added first and the priority second. Moving action 2 up by one puts the
  // priority first, and the stored recipe, the history and the rule's label below all depend on
  // that order.
  await button(page, 'Reorder action 2').press('Space')
  await told(page, 'Picked up action 2 of 2, Update priority.')
  await press(page, 'ArrowUp', 'Space')
  await told(page, 'Update priority dropped at position 1 of 2.')
  // A handle is named by its position, so the same action is now “Reorder action 1” and must have
  // kept the focus.
  await expectFocusOn(button(page, 'Reorder action 1'))
  await expectTasksAccessible(page)

  // The fault is tied to this method and path and works once, so the first press fails and the
  // second, with the form still filled in, goes through.
  platform.faults.add({ kind: 'drop', method: 'POST', path: RULES, times: 1 })
  await button(page, 'Create automation').press('Enter')
  await told(page, /^No answer came/)
  await button(page, 'Create automation').press('Enter')
  await told(page, 'Automation created')
  await expectFocusOn(button(page, 'New automation'))
  // “From” was left alone and is stored as “any”. The store holds keys such as “done”, not the
  // labels that were picked.
  expect(automationStore(platform).rules.at(-1)?.recipe).toEqual({
    trigger: { key: 'status_changed', params: { from: 'any', to: 'done' } },
    actions: [
      { key: 'update_priority', params: { priority: 'low' } },
      { key: 'add_comment', params: { comment: 'Well done' } },
    ],
  })
  await press(page, 'Escape')
  await expectFocusOn(button(page, 'Automate'))

  await finish(page, ORCHESTRA)
  await button(taskRow(page, ORCHESTRA), 'Priority: Low').waitFor()
  await button(page, 'Automate').press('Enter')
  await page.getByRole('tab', { name: 'Rules' }).press('ArrowRight')
  await told(page, /^Status .+ → Done · then set Priority to Low and added a comment$/)
  await press(page, 'ArrowLeft')

  // The rule was given no name, so its switch goes by its trigger and actions.
  const own = 'When Status changed then Update priority and Add comment'
  await page.getByRole('switch', { name: `Disable ${own}` }).press('Space')
  // The switch has to be seen as off before the next task is finished, or the rule could still
  // run.
  await page.getByRole('switch', { name: `Enable ${own}` }).waitFor()
  await button(page, 'Done').press('Enter')
  // Read before the task is finished: read afterwards, the priority would be compared with itself.
  const { priority } = taskTitled(platform, FABRIC)
  await finish(page, FABRIC)
  expect(taskTitled(platform, FABRIC).priority).toBe(priority)
})

test('a rename leaves what a rule does, and one that can never run is held back', async () => {
  const { page, platform } = await signedInApp()
  await openAutomations(page, 'Harbour Hall', 'Main hall')
  const echo = automationStore(platform).rules.find(({ name }) => name === 'Echo reports')
  // The store changes the rule in place, as the check on “echo” below shows, so the old recipe has
  // to be a deep copy to be worth comparing.
  const before = structuredClone(echo?.recipe)
  await button(page, 'Edit automation Echo reports').click()
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Echoes')
  await button(page, 'Save automation').click()
  await button(page, 'Edit automation Echoes').click()
  expect(echo).toMatchObject({ name: 'Echoes', recipe: before })
  await button(page, 'Cancel').click()

  await button(page, 'Edit automation Review nudge').click()
  await told(page, 'Choose a status for the Status condition')
})

test('a half-written rule waits in its place when the workspace changes in another window', async () => {
  const { page, platform } = await signedInApp()
  const { tidewell, quietSchools } = platform.company.workspaces
  // The id is passed as an argument because a function run in the page can't see this test's
  // variables.
  const choose = (id: string) => page.evaluate((workspaceId) => vemra.workspace.choose(workspaceId), id)
  await openAutomations(page, 'Harbour Hall', 'Main hall')
  await button(page, 'New automation').click()
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Close the hall')

  await choose(quietSchools.id)
  await told(page, /^Tidewell Acoustics: “Main hall”: The automation that you were writing isn't saved/)
  await choose(tidewell.id)
  await button(page, 'Automate').click()
  const name = page.getByRole('textbox', { name: 'Name', exact: true })
  await expect.poll(() => name.inputValue()).toBe('Close the hall')
})

test('a copy is placed in another list, and deleted there, by keyboard alone', async () => {
  const { page } = await signedInApp()
  await openAutomations(page, 'Harbour Hall', 'Main hall')
  await button(page, 'Actions for Monday check').press('Enter')
  await press(page, 'ArrowDown', 'Enter')
  const picker = page.getByRole('dialog', { name: 'Move Monday check' })
  await expectFocusOn(picker.getByRole('searchbox'))
  await page.keyboard.type('rehearsal')
  await press(page, 'ArrowDown', 'Enter')
  await picker.waitFor({ state: 'detached' })
  // One rule of this name has to remain here: a move would leave none, and a copy put in the same
  // list would make two.
  await expect.poll(() => button(page, 'Edit automation Monday check').count()).toBe(1)
  // When the picker closes, focus must land inside the dialog beneath it and not fall back to the
  // page's body. The same holds after the deletion below.
  await expect.poll(() => page.evaluate(() => document.activeElement?.matches('dialog *'))).toBe(true)
  await press(page, 'Escape')

  await openAutomations(page, 'Rehearsal rooms')
  await button(page, 'Actions for Monday check').press('Enter')
  await press(page, 'End', 'Enter')
  await page.getByRole('dialog', { name: 'Delete automation?' }).waitFor()
  await press(page, 'Enter')
  await button(page, 'Edit automation Monday check').waitFor({ state: 'detached' })
  await expect.poll(() => page.evaluate(() => document.activeElement?.matches('dialog *'))).toBe(true)
})
