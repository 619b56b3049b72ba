import { expect, test } from 'vitest'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { transitionsEnded } from '../controls'
import { signedInApp } from '../signed-in-app'
import { openList, taskRow } from './list-rows'
import { boxOf } from './timeline-bars'

test('the options of an open picker stay under the mouse, and scroll for the keyboard', async () => {
  const { page, platform } = await signedInApp()
  await openList(page, 'Harbour Hall', 'Main hall')
  const row = taskRow(page, 'Design review with the architects')
  await row.getByRole('button', { name: /^Assignee: / }).click()
  const options = page.getByRole('option')
  await options.first().waitFor()
  await transitionsEnded(page)
  const { y: top, middleX } = await boxOf(page.getByRole('dialog'))

  await page.keyboard.press('End')
  await expect.poll(async () => (await boxOf(options.first())).y).toBeLessThan(top)
  const scrolled = await boxOf(options.first())
  await page.mouse.move(middleX, top + 10)
  await page.locator('[role=option][data-active=true]:hover').waitFor()
  expect(await boxOf(options.first())).toEqual(scrolled)

  const rowBefore = await boxOf(row)
  taskStore(platform).tasks.delete(taskTitled(platform, 'Order fabric samples for the seats').id)
  await expect.poll(() => boxOf(row), { timeout: 30_000 }).not.toEqual(rowBefore)
  expect(await boxOf(options.first())).toEqual(scrolled)

  await page.keyboard.press('Home')
  await expect.poll(async () => (await boxOf(options.first())).y).toBeGreaterThanOrEqual(top)
})
