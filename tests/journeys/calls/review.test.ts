/*
 * Works through what a call's notes raised: deciding on it by keyboard, and pushing approved
 * to-dos into a task list. The first journey compares the inbox count before and after, and opens
 * the call again to see that the decisions were kept. The second makes the push fail in two ways
 * and then counts the tasks on the platform, so that a repeated push can't hide a duplicate.
 */
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { expectAccessible } from '../expect-accessible'
import { areaEntry } from '../inbox/open-inbox'
import { signedInApp } from '../signed-in-app'
import { openFullReviewCall } from './open-call'

test('to-dos and decisions are approved and rejected by keyboard, and stay decided', async () => {
  const { page } = await signedInApp()
  // Reads the inbox count from an attribute as a number. It is taken once before anything is
  // decided, to compare with later.
  const waiting = () => areaEntry(page, 'Inbox').locator('[data-count]').getAttribute('data-count').then(Number)
  const before = await waiting()
  await openFullReviewCall(page)
  await expectAccessible(page)
  const initials = page.getByRole('tabpanel').getByText('SL', { exact: true }).first()
  // Puts other letters into the mark on the page and counts the boxes its text takes up. Text that
  // breaks over two lines would give two.
  const linesOfInitials = await initials.evaluate((mark) => {
    mark.textContent = 'MW' // The widest ones, which must stay side by side.
    const text = document.createRange()
    text.selectNodeContents(mark)
    return text.getClientRects().length
  })
  expect(linesOfInitials).toBe(1)

  await page.getByRole('button', { name: /^Approve: Send the board/ }).press('Enter')
  // The focus is on the next row: past its tick box, its minute and its approve button comes "reject".
  for (const key of ['Tab', 'Tab', 'Tab', 'Tab', 'Enter']) await page.keyboard.press(key)
  await page.getByText('Rejected: 1').waitFor()
  await page.getByRole('button', { name: 'Approved 1' }).press('Enter')
  await expectAccessible(page)

  await page.getByRole('tab', { name: /^To-dos/ }).press('ArrowRight')
  await page.getByRole('button', { name: 'Approve 2 decisions' }).press('Enter')
  await page.getByRole('status').getByText('Approved 2', { exact: true }).waitFor()
  await expect.poll(waiting).toBe(before - 1) // One of them waited on Maren.

  // Leaving and opening the call again shows what was kept, not what the screen still remembered.
  await page.getByRole('button', { name: 'Back to calls' }).click()
  await openFullReviewCall(page)
  await page.getByRole('heading', { name: 'Waiting for approval 2' }).waitFor()
  await page.getByRole('tab', { name: 'Decisions 2', exact: true }).waitFor()

  await page.getByRole('tab', { name: 'Summary' }).click()
  await page.getByRole('button', { name: 'Copy the next steps' }).click()
  await page.getByText('Copied 5 next steps.').waitFor()
  await expectAccessible(page)
})

test('raised to-dos are pushed into a list once, also when a push fails in part or its answer is lost', async () => {
  const { page, platform } = await signedInApp()
  await openFullReviewCall(page)
  const trigger = page.getByRole('button', { name: 'Add to a list' })
  const dialog = page.getByRole('dialog')
  // Used for both pushes, and starts from the button on the page, so the dialog must be closed
  // before it is called again.
  async function push() {
    await trigger.click()
    await dialog.getByRole('button', { name: 'Rehearsal rooms' }).click()
    await dialog.getByRole('button', { name: 'Add to-dos' }).click()
  }

  runCommand('pushing partial', platform)
  await push()
  await dialog.getByText('Created 1 of 2 to-dos — 1 failed.').waitFor()
  await expectAccessible(page)
  await page.keyboard.press('Escape')
  // Matches the button only while it has the focus, which Escape must give back to it.
  await trigger.and(page.locator(':focus')).waitFor()
  await page.getByRole('heading', { name: 'Also raised 1' }).waitFor()

  runCommand('pushing normal', platform)
  // Loses a single answer, so the second press of “Add to-dos” below gets its own through.
  platform.faults.add({ kind: 'lose', method: 'POST', path: '/api/desktop/calls', times: 1 })
  await push()
  await dialog.getByText('may have been added').waitFor()
  await dialog.getByRole('button', { name: 'Add to-dos' }).click()
  // Shows that the push whose answer was lost did go through: the repeat finds nothing left to
  // create.
  await page.getByRole('alert').getByText('There was nothing new to add.').waitFor()
  await page.getByRole('button', { name: 'Approved 2' }).waitFor()
  expect(await trigger.isDisabled()).toBe(true)
  // Compares the lists of all tasks with this title, so a to-do that was pushed twice would show
  // up as a second name.
  const tasks = [...taskStore(platform).tasks.values()].filter(({ title }) => title.startsWith('Tell the caretaker'))
  expect(tasks.map(({ list }) => list.name)).toEqual(['Rehearsal rooms'])
})
