/*
 * Pictures a task's panel with its fields, menus and a change that couldn't be saved, and the row
 * for adding or searching tasks. Most entries open the panel of one task by its title; the last
 * two start from the tools row instead. Menus are left open for the picture.
 */
import type { Page } from 'playwright-core'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import { findTask } from '../../../tests/journeys/tasks/task-panel'
import type { Picture } from '../picture'

const ECHO = 'Find the late echo under the balcony'

/**
 * Takes the last match in document order, unlike the helper of the same name for the board, which
 * takes the first. With neither, two matches would throw.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click()

async function openPanel(page: Page, title = ECHO) {
  await openTasks(page, 'Harbour Hall', 'Main hall')
  return findTask(page, title)
}

export const PICTURES: readonly Picture[] = [
  { name: 'task-panel-calm', show: async (page) => void (await openPanel(page)) },
  {
    name: 'task-panel-more-fields',
    async show(page) {
      await openPanel(page)
      await press(page, 'More fields')
      await page.getByRole('button', { name: 'Add file' }).scrollIntoViewIfNeeded()
    },
  },
  {
    name: 'task-panel-description-and-time',
    async show(page) {
      await openPanel(page)
      await press(page, 'Description, open to edit')
      await page.getByRole('heading', { name: 'What to try' }).waitFor()
      await press(page, 'Track time')
    },
  },
  {
    name: 'task-panel-dates',
    async show(page) {
      const panel = await openPanel(page)
      await panel
        .getByRole('button', { name: /^Due date: / })
        .first()
        .click()
    },
  },
  {
    name: 'task-panel-subtask-assignee',
    async show(page) {
      await openPanel(page, 'Plot both curves')
      // The parent's title is a button in a subtask's panel. Waiting for it makes sure that the
      // parent is in the picture.
      await page.getByRole('button', { name: ECHO }).last().waitFor()
      await press(page, /^Assignee: /)
      await page.getByRole('option', { name: 'Survey' }).waitFor()
    },
  },
  {
    name: 'task-panel-not-saved',
    async show(page, _app, platform) {
      await openPanel(page, 'Ask whether the organ stays where it is')
      // Comes after the panel has opened and names only PATCH, so it is the change of priority
      // below that fails.
      platform.faults.add({ kind: 'drop', method: 'PATCH' })
      await press(page, /^Priority: /)
      await page.getByRole('option', { name: 'High' }).click()
      await page.getByRole('alert').last().waitFor()
      await press(page, 'More')
    },
  },
  {
    name: 'task-panel-add',
    async show(page) {
      await openTasks(page, 'Harbour Hall', 'Main hall')
      await page.locator('[data-tools-row]').getByRole('button', { name: 'Add task' }).click()
      // No line break follows, so Enter isn't pressed and the task is still being written when its
      // list menu opens.
      await page.keyboard.type('Tune the stage canopy')
      await press(page, /^List: /)
    },
  },
  {
    name: 'task-panel-search',
    async show(page) {
      await openTasks(page)
      await page.locator('[data-tools-row]').getByRole('button', { name: 'Search' }).click()
      await page.keyboard.type('report')
      await page.getByRole('option').first().waitFor()
    },
  },
]
