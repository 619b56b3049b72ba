/*
 * Pictures the inbox with its decisions, tasks, questions and sent items. Each picture opens the
 * inbox first and acts on it afterwards; those in the smallest window set the size before that.
 * One also changes how the platform answers, to show a failed reply.
 */
import { runCommand } from '../../../stand_in/platform/commands'
import { openerOf, openInbox, QUESTION, viewEntry } from '../../../tests/journeys/inbox/open-inbox'
import type { Picture } from '../picture'

const SMALLEST_WINDOW = { width: 960, height: 640 }

export const PICTURES: readonly Picture[] = [
  {
    name: 'inbox-needs-you',
    async show(page) {
      await openInbox(page)
      await page.getByRole('button', { name: 'Approve: Order oak' }).click()
      // Exact, so that a longer text with this word in it can't end the wait early.
      await page.getByText('Approved', { exact: true }).waitFor()
    },
  },
  {
    name: 'inbox-tasks-narrow',
    async show(page) {
      await page.setViewportSize(SMALLEST_WINDOW)
      await openInbox(page)
      await page.getByRole('radio', { name: 'My tasks' }).click()
      await page
        .getByRole('button', { name: /^Mark done/ })
        .first()
        .press('Enter') // A click would be dropped: the tasks have just moved up to where other rows stood.
      // The task's button changes from "Mark done" to "Reopen" once it is done. The wait accepts a
      // single match, so no other finished task may be in view.
      await page.getByRole('button', { name: /^Reopen/ }).waitFor()
      await page.getByRole('button', { name: 'My tasks options' }).click()
    },
  },
  {
    name: 'inbox-question-narrow',
    async show(page, _app, platform) {
      await page.setViewportSize(SMALLEST_WINDOW)
      await openInbox(page)
      // Has to come before the answer is sent, since the picture is of what the sending leads to.
      runCommand('inbox no-credits', platform)
      // A key press goes to the row by focus, so it doesn't depend on the row standing still as a
      // click does.
      await openerOf(page, QUESTION).press('Enter')
      await page.getByRole('button', { name: 'The auditorium' }).click()
      await page.getByRole('button', { name: 'Send answer' }).click()
      // Looked for in the side panel only, so the same words elsewhere on the page don't count.
      await page.getByRole('complementary').getByText('out of credits').waitFor()
    },
  },
  {
    name: 'inbox-decision',
    async show(page) {
      await openInbox(page)
      await openerOf(page, 'Send the revised fee to Sunniva').click()
    },
  },
  {
    name: 'inbox-column-hidden',
    async show(page) {
      await page.setViewportSize(SMALLEST_WINDOW)
      await openInbox(page)
      // Hiding the sidebar makes room first; the inbox's own views are then opened from their
      // button.
      await page.getByRole('button', { name: 'Hide sidebar' }).click()
      await page.getByRole('button', { name: 'Show inbox views' }).click()
    },
  },
  {
    name: 'inbox-sent',
    async show(page) {
      await openInbox(page)
      await viewEntry(page, 'Sent').click()
      await page.getByRole('list', { name: 'Sent' }).waitFor()
    },
  },
]
