/*
 * Pictures the parts of one task's panel: its conversation, a mention being typed, its history
 * with attachments, and sharing. Every entry opens the same task and searches inside the panel it
 * gets back, so that equal names elsewhere on the page don't match.
 */
import type { Page } from 'playwright-core'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import { findTask } from '../../../tests/journeys/tasks/task-panel'
import type { Picture } from '../picture'

async function openPanel(page: Page) {
  await openTasks(page, 'Harbour Hall', 'Main hall')
  return findTask(page, 'Find the late echo under the balcony')
}

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-conversation-stream',
    async show(page) {
      const panel = await openPanel(page)
      await panel.getByRole('tab', { name: 'Conversation' }).click()
      await panel.getByRole('button', { name: 'Show 2 updates' }).first().click()
      await panel.locator('img[alt=image]').hover()
    },
  },
  {
    name: 'task-conversation-mention',
    async show(page) {
      const panel = await openPanel(page)
      await panel.getByRole('tab', { name: 'Conversation' }).click()
      await panel.getByRole('button', { name: '2 replies' }).click()
      await panel.getByRole('article').last().scrollIntoViewIfNeeded()
      await panel.getByRole('textbox', { name: 'Comment' }).pressSequentially('Thanks @su')
    },
  },
  {
    name: 'task-conversation-sections',
    async show(page) {
      const panel = await openPanel(page)
      await panel.getByRole('button', { name: 'History' }).click()
      // `nth` counts from zero, so this waits until at least two changes can be undone.
      await panel.getByRole('button', { name: 'Undo' }).nth(1).waitFor()
      await panel.getByRole('region', { name: 'Attachments' }).evaluate((section) => section.scrollIntoView())
    },
  },
  {
    name: 'task-conversation-share',
    async show(page) {
      const panel = await openPanel(page)
      await panel.getByRole('button', { name: 'Share' }).click()
      // The line break presses Enter. The keys go to whatever has focus, so the share field must
      // have it by now.
      await page.keyboard.type('odd@harbour-hall.example.com\n')
      await page.getByRole('button', { name: 'Stop sharing with' }).waitFor()
    },
  },
]
