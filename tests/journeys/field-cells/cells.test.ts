/*
 * Changes task fields inside table cells of the gallery, signed out, with the focus checked after
 * most steps. The first test goes through one row by keyboard; the second manages a list's
 * statuses in the panel where they are picked. Each test loads the gallery through showCells, then
 * works on the state that its earlier steps left behind, so the steps can't be reordered freely.
 * Labels such as "Change status (currently Client)" serve both to find a cell and to prove its new
 * value.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, expectFocusOn, press } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedOutApp } from '../signed-in-app'

async function showCells(page: Page, tableName: string) {
  // replaceState changes the address without loading anything and fires no hashchange event, so
  // the reload is needed to start the app on the gallery.
  await page.evaluate((hash) => history.replaceState(null, '', hash), '#gallery/field-cells')
  await page.reload()
  const table = page.getByRole('table', { name: tableName })
  await table.waitFor()
  return table
}

test('by keyboard: a task’s title, status, assignee, priority and due date change in their cells', async () => {
  const { page } = await signedOutApp()
  const table = await showCells(page, 'Classic tasks')
  // The row is found by its status cell, since the title is about to change.
  const row = table.locator('tr', { has: page.getByTestId('task-row-status-trigger-task-0') })

  await button(row, 'Edit title for Book the photographer').press('Enter')
  await expectFocusOn(row.getByRole('textbox', { name: 'Task title' }))
  await page.keyboard.type('Book the band')
  await press(page, 'Escape')
  await expectFocusOn(button(row, 'Edit title for Book the photographer'))
  await press(page, 'Enter')
  // The old title isn't cleared first, so it has to be replaced by the typing. The spaces at both
  // ends must be gone from the saved title.
  await page.keyboard.type(' Book the band ')
  await press(page, 'Enter')
  await expectFocusOn(button(row, 'Edit title for Book the band'))
  await press(page, 'Enter')
  // This title isn't accepted, and the cell goes back to the last good one.
  await page.keyboard.type('Refused')
  await press(page, 'Enter')
  await button(row, 'Edit title for Book the band').waitFor()

  const status = row.getByTestId('task-row-status-trigger-task-0')
  await status.press('Enter')
  await expectFocusOn(page.getByRole('option', { name: 'In progress' }))
  // Moving through the options and leaving with Escape must change nothing. The next step relies
  // on that: one row down from "In progress" is "With the client".
  await press(page, 'End', 'Home', 'ArrowUp', 'Escape')
  await expectFocusOn(status)
  await press(page, 'Enter', 'ArrowDown', 'Enter')
  await button(row, 'Change status (currently With the client)').waitFor()
  await expectFocusOn(status)

  const assignee = row.getByTestId('task-row-assignee-trigger-task-0')
  await assignee.press('Enter')
  await expectFocusOn(page.getByRole('textbox', { name: 'Search people & agents' }))
  // A leading space and capitals must not keep the search from finding Scout.
  await page.keyboard.type(' SCO')
  await expectAccessible(page)
  await press(page, 'Tab', 'Enter')
  await expect.poll(() => assignee.getAttribute('aria-label')).toBe('Assignee: Scout. Edit')
  await expectFocusOn(assignee)

  await row.getByTestId('task-row-priority-trigger-task-0').press('Enter')
  await press(page, 'Home', 'Enter')
  await button(row, 'Change priority (currently Urgent)').waitFor()

  const due = row.getByTestId('task-row-due-date-task-0')
  await button(row, /^Due date, \d{4}-\d\d-\d\d, overdue$/).waitFor()
  await due.press('Enter')
  await expectFocusOn(page.getByRole('gridcell', { selected: true }))
  await expectAccessible(page)
  // One row down in the calendar is a later date. The second pattern ends right after the date, so
  // it matches only once "overdue" has gone from the label.
  await press(page, 'ArrowDown', 'Enter')
  await button(row, /^Due date, \d{4}-\d\d-\d\d$/).waitFor()
  await expectFocusOn(due)
})

test('a list’s statuses are renamed, coloured, moved, deleted and added where they are picked', async () => {
  const { page } = await signedOutApp()
  const table = await showCells(page, 'Newer tasks')
  const trigger = table.getByTestId('task-row-status-trigger-task-0')
  const panel = page.getByRole('dialog', { name: 'Task status' })
  const search = panel.getByRole('combobox', { name: 'Search statuses' })
  // Reads the options in their order on the page, so the same helper checks names and places.
  const labels = () => panel.getByRole('option').allTextContents()
  const nameBox = panel.getByRole('textbox', { name: 'Status name' })

  await trigger.press('Enter')
  await expectFocusOn(search)
  await search.locator('..').click({ position: { x: 20, y: 20 } }) // On the status beside the text.
  await expectFocusOn(search)
  // Moves the active status, "In progress", down by one place, while the focus stays in the search
  // box.
  await press(page, 'Alt+ArrowDown')
  await expect.poll(async () => (await labels()).slice(0, 3)).toEqual(['To do', 'With the client', 'In progress'])

  // Each Escape closes one thing, and the first one drops the typed name.
  await button(panel, 'Edit With the client').press('Enter')
  await expectFocusOn(nameBox)
  await page.keyboard.type('Dropped')
  await press(page, 'Escape')
  await expectFocusOn(search)
  await button(panel, 'Edit With the client').press('Enter')
  // Replaces the old name without clearing it. The check below compares whole labels, so a name
  // with the old text still in it would fail.
  await page.keyboard.type('At the client')
  await expectAccessible(page)
  await press(page, 'Enter')
  await expect.poll(labels).toContain('At the client')

  // A press outside closes all of it. The new name is saved.
  await button(panel, 'Edit At the client').click()
  await nameBox.fill('Client')
  await page.getByRole('heading', { name: 'Gallery' }).click()
  await panel.waitFor({ state: 'detached' })
  await button(table, 'Change status (currently Client)').waitFor()

  await trigger.click()
  await button(panel, 'Edit In progress').click()
  // Both conditions must hold for one element: the Delete button is there and is marked as
  // disabled by its ARIA attribute.
  await panel.getByRole('button', { name: 'Delete' }).and(page.locator('[aria-disabled=true]')).waitFor()
  await button(panel, 'Edit At the printer').click()
  await button(panel, 'Delete').click()
  // Opens another status's menu without waiting for the deletion to be answered, so that the
  // answer arrives while this menu is in use.
  await button(panel, 'Edit Client').click()
  await expect.poll(labels).not.toContain('At the printer')
  await nameBox.waitFor() // The late answer left this status's menu open.
  await press(page, 'Escape')

  await page.keyboard.type('Proofreading')
  // Creating a status also gives it to the task and closes the panel, so no separate pick follows.
  await button(panel, 'Create “Proofreading”').press('Enter')
  await panel.waitFor({ state: 'detached' })
  await button(table, 'Change status (currently Proofreading)').waitFor()
  await expectFocusOn(trigger)

  await trigger.click()
  const grip = panel.getByTestId('task-row-status-option-task-0-open-grip')
  // Both boxes are measured before the mouse goes down, because the rows may shift during the
  // drag.
  const target = await panel.getByRole('option', { name: 'Done' }).boundingBox()
  const start = await grip.boundingBox()
  if (!start || !target) throw new Error('nothing to drag')
  await page.mouse.move(start.x + 4, start.y + 8)
  await page.mouse.down()
  // Six moves in place of one jump let the list follow the pointer. It ends 4 pixels above the
  // lower edge of "Done", so the drop counts as after that row: for a row at y 200 with a height
  // of 32, at y 228.
  await page.mouse.move(target.x + 20, target.y + target.height - 4, { steps: 6 })
  // The drag copy shows that the drag has begun. A release before that would be a plain click.
  await page.getByTestId('status-option-drag-copy').waitFor()
  await page.mouse.up()
  await expect.poll(async () => (await labels()).slice(0, 4)).toEqual(['Client', 'In progress', 'Done', 'To do'])
})
