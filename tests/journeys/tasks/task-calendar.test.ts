/*
 * Moves one task between days of the calendar, by mouse and then by keys, and reads the new due
 * day from the platform. It then goes to the next month to find a repeating task and to start a
 * new one from a day.
 */
import { expect, test } from 'vitest'
import { localDay } from '../../../stand_in/platform/tasks/local-day'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { signedInApp } from '../signed-in-app'
import { openTasks } from './spaces-tree'
import { boxOf } from './timeline-bars'

test('a task moves to another day by mouse and by keyboard, and a day starts a new task', async () => {
  const { page, platform } = await signedInApp()
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  const task = () => taskTitled(platform, 'Design the pages')
  // Set before the page loads the list. Without a start day the task has one chip, on the
  // platform's today.
  Object.assign(task(), { startDay: null, dueDay: localDay(platform.startedAt) })
  await openTasks(page, 'Leadership')
  await button('Calendar').click()
  const chip = page.locator(`[data-calendar-day] [data-task-id="${task().id}"]`)
  const days = page.locator('[data-calendar-day]')
  const dayAt = (index: number) => days.nth(index).getAttribute('data-calendar-day')

  await chip.click()
  await page.getByRole('dialog', { name: task().title }).getByRole('button', { name: 'Close' }).click()

  // The target must differ from the day the task is on, or the drag would change nothing. It is
  // the first or second day shown, so the step to the right below still has a day to land on.
  const column = (await dayAt(0)) === task().dueDay ? 1 : 0
  const target = await boxOf(days.nth(column))
  await chip.hover()
  await page.mouse.down()
  await page.mouse.move(target.middleX, target.middleY, { steps: 4 })
  await page.mouse.up()
  await expect.poll(() => task().dueDay).toBe(await dayAt(column))
  expect(await page.getByRole('dialog', { name: 'Choose a list' }).count()).toBe(0)

  await chip.press('Space')
  await page.locator('[data-drop-target]').waitFor()
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await expect.poll(() => task().dueDay).toBe(await dayAt(column + 1))
  // The chip is drawn on another day now, and must have the focus there.
  await chip.and(page.locator(':focus')).waitFor()

  await page.getByRole('radiogroup', { name: 'Calendar range' }).getByText('Month').click()
  await button('Next month').click()
  await button(/, repeat$/)
    .first()
    .waitFor()
  await button(/^Add task on/)
    .first()
    .click()
  await page.getByRole('dialog', { name: 'Choose a list' }).getByRole('option').first().click()
  await page.getByRole('dialog', { name: 'Add task' }).waitFor()
})
