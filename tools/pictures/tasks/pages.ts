/*
 * Pictures the pages around the task lists: saved views, forms and recurring tasks. Two helpers
 * open the forms and the recurring tasks and wait for a known link or table, so entries that build
 * on them start from a loaded page. Narrow entries set the window size before they open anything.
 */
import type { Page } from 'playwright-core'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import { galleryPicture, type Picture } from '../picture'

/**
 * Takes the first match in document order, since a page can have several buttons of one name.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click()

async function openForms(page: Page) {
  await openTasks(page, 'Harbour Hall', 'Main hall')
  await press(page, 'Forms')
  await page.getByRole('link', { name: /^Visitor survey/ }).waitFor()
}

async function openRecurring(page: Page) {
  await openTasks(page)
  await press(page, 'Recurring tasks')
  await page.getByRole('table', { name: 'Agent schedules' }).waitFor()
}

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-saved-view',
    async show(page) {
      await openTasks(page, 'Projects')
      await page.getByRole('link', { name: 'Late with Idris' }).click()
      // A task from the view's contents, so this passes only once the view has filled, not as soon
      // as its link is pressed.
      await page.getByText('Measure row 1, seat 17').waitFor()
    },
  },
  {
    name: 'task-view-picker',
    async show(page) {
      await openTasks(page, 'Projects')
      await press(page, 'New view')
      await page.getByRole('option', { name: 'Board' }).waitFor()
    },
  },
  { name: 'task-forms', show: openForms },
  {
    name: 'task-new-form',
    async show(page) {
      await openForms(page)
      await press(page, 'New form')
      await page.getByRole('button', { name: /^Work request/ }).waitFor()
    },
  },
  galleryPicture(
    'task-form-list',
    'tasks/forms',
    ['Given lists', 'Ideas Gathers ideas from everybody in one list.'],
    'Main hall',
  ),
  { name: 'task-recurring', show: openRecurring },
  {
    name: 'task-recurring-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      await openRecurring(page)
    },
  },
  {
    name: 'task-tabs-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      await openForms(page)
      // The right click opens the tab's menu without following the link, so the forms page stays
      // behind it.
      await page.getByRole('link', { name: 'Late with Idris' }).click({ button: 'right' })
      await page.getByRole('menuitem', { name: 'Duplicate' }).waitFor()
    },
  },
  {
    name: 'task-recurring-cadence',
    async show(page) {
      await openRecurring(page)
      await page.getByRole('combobox', { name: 'Change cadence for Survey' }).click()
      // The choices are shown but none is taken, so the schedule keeps its cadence.
      await page.getByRole('option', { name: 'Weekly' }).waitFor()
    },
  },
]
