/*
 * Pictures the tree of spaces, with its menus, dragging, creating, sharing and archive, and how it
 * looks while loading or after a failure. Most entries open the tasks through `openTasks` and then
 * work on a row or a dialog. The last two put a fault on the tasks' path in `prepare` and only
 * then press the way in, because the fault must be there for the first load.
 */
import { dragOver, openTasks, pressRowTool, treeRow } from '../../../tests/journeys/tasks/spaces-tree'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'spaces-tree',
    async show(page) {
      await openTasks(page, 'Studio', 'Harbour Hall', 'Main hall')
      await treeRow(page, 'Seat measurements').hover()
    },
  },
  {
    name: 'spaces-row-menu',
    async show(page) {
      await openTasks(page)
      await pressRowTool(page, 'Projects', 'Space actions')
    },
  },
  {
    name: 'spaces-new-folder',
    async show(page) {
      await openTasks(page)
      await pressRowTool(page, 'Projects', 'Add to Space')
      await page.getByRole('menuitem', { name: 'New folder' }).click()
      // Other entries open a folder of this very name. The picture is of the alert that follows
      // Create, not of a new folder.
      await page.getByRole('textbox').fill('Harbour Hall')
      await page.getByRole('button', { name: 'Create' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'spaces-drag',
    async show(page) {
      await openTasks(page, 'Harbour Hall')
      await dragOver(page, treeRow(page, 'Main hall'), treeRow(page, 'Alameda School'))
    },
  },
  {
    name: 'spaces-create',
    async show(page) {
      await openTasks(page)
      await page.getByRole('button', { name: 'New Space' }).click()
      await page.getByLabel('Name', { exact: true }).fill('Research')
      // The button's name includes the current choice, so this matches only while no color is set.
      await page.getByRole('button', { name: 'Color None' }).click()
    },
  },
  {
    name: 'spaces-share-list',
    async show(page) {
      await openTasks(page, 'Harbour Hall', 'Main hall')
      await page.getByRole('button', { name: 'Share' }).click()
      // Two letters are enough to offer the person chosen next, whose first name contains them.
      await page.getByRole('searchbox').fill('ri')
      await page.getByRole('option', { name: 'Priya Raman' }).click()
    },
  },
  {
    name: 'spaces-share-space',
    async show(page) {
      await openTasks(page)
      await page.getByRole('button', { name: 'Share' }).click()
      await page.getByRole('button', { name: 'Remove Maren Solberg' }).click()
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'spaces-archived',
    async show(page) {
      await openTasks(page)
      await page.getByRole('button', { name: 'Archived spaces' }).click()
      await page.getByRole('button', { name: 'Restore Office move' }).waitFor()
    },
  },
  {
    name: 'spaces-loading',
    // A delay of 60,000 ms is a full minute, which keeps the loading text on screen long enough
    // for the picture.
    prepare: ({ faults }) => faults.add({ kind: 'slow', ms: 60_000, path: '/api/desktop/tasks' }),
    async show(page) {
      // Presses the button itself instead of calling `openTasks`, because there is no tree to work
      // on here, only the loading text.
      await page.getByRole('button', { name: 'Tasks', exact: true }).click()
      await page.getByText('Loading your spaces…').waitFor()
    },
  },
  {
    name: 'spaces-failed',
    prepare: ({ faults }) => faults.add({ kind: 'drop', path: '/api/desktop/tasks' }),
    async show(page) {
      await page.getByRole('button', { name: 'Tasks', exact: true }).click()
      // The apostrophe is the curved one. A straight one would match nothing, and the wait would
      // time out.
      await page.getByText('Tasks couldn’t be loaded').waitFor()
    },
  },
]
