/*
 * Pictures the task table and the overview of a folder or space, some of them in a narrow window.
 * Entries open the page through a helper, and those that edit a cell search inside the table it
 * returns. Cell editors and menus are left open, with nothing chosen.
 */
import { openOverview, openTable } from '../../../tests/journeys/tasks/task-table'
import { galleryPicture, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-table',
    async show(page) {
      const table = await openTable(page, 'Harbour Hall', 'Main hall')
      await table.getByRole('button', { name: /^Estimate for Sketch two/ }).click()
    },
  },
  {
    name: 'task-table-cut',
    async show(page) {
      await openTable(page, 'Harbour Hall')
    },
  },
  {
    name: 'task-table-status',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      const table = await openTable(page, 'Harbour Hall', 'Main hall')
      // Goes through the cell's group, whose name begins with the column and the task, to the
      // button in it. The group must have exactly one button, or the click throws.
      await table
        .getByRole('group', { name: /^Status, Sketch two/ })
        .getByRole('button')
        .click()
      await page.getByRole('option', { name: 'Done' }).waitFor()
    },
  },
  {
    name: 'task-overview-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      await openOverview(page, 'Harbour Hall')
      await page.getByRole('button', { name: 'New List' }).click()
    },
  },
  {
    name: 'task-overview',
    async show(page) {
      await openOverview(page, 'Projects')
    },
  },
  {
    name: 'task-overview-menu',
    async show(page) {
      await openOverview(page, 'Harbour Hall')
      await page.getByRole('button', { name: 'At a glance options' }).click()
    },
  },
  {
    name: 'task-list-icon',
    async show(page) {
      await openTable(page, 'Harbour Hall', 'Main hall')
      await page.getByRole('button', { name: 'Add an icon to Main hall' }).click()
      // `first()` is needed where the heading's text occurs more than once, since a wait on
      // several matches throws.
      await page.getByText('Smileys and people').first().waitFor()
    },
  },
  galleryPicture('task-saves', 'tasks/saves', ['Complete the task'], 'Complete anyway?'),
]
