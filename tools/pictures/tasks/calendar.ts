/*
 * Pictures the task calendar by week and by month, both reached through one helper that returns
 * once a task is visible in the calendar.
 */
import type { Page } from 'playwright-core'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import type { Picture } from '../picture'

/**
 * Matches nothing while the calendar is marked busy, so waiting for a chip also waits for the
 * loading to end.
 */
const CHIP = '[aria-busy="false"] [data-calendar-day] [data-task-id]'

async function openCalendar(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await page.getByRole('button', { name: 'Calendar', exact: true }).click()
  await page.locator(CHIP).first().waitFor()
}

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-calendar-week',
    async show(page) {
      await openCalendar(page, 'Harbour Hall', 'Main hall')
      await page.locator(CHIP).first().click()
      await page.getByRole('button', { name: 'Open task' }).waitFor()
    },
  },
  {
    name: 'task-calendar-month',
    async show(page) {
      await openCalendar(page, 'Harbour Hall')
      await page.getByRole('radio', { name: 'Month' }).click()
      await page.locator(CHIP).first().waitFor()
    },
  },
]
