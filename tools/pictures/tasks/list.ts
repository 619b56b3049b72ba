/*
 * Pictures the task list in its many states: subtasks, menus, view settings, filters, groups,
 * image previews and failed changes. All entries but one open the same list through `openHall`;
 * the other opens the tasks without naming a place. They then act as a user would and mostly stop
 * with something still open, so the order of the steps decides what the picture has in it.
 */
import type { Page } from 'playwright-core'
import { openList, taskRow } from '../../../tests/journeys/tasks/list-rows'
import type { Picture } from '../picture'

const ECHO = 'Find the late echo under the balcony'
/**
 * There is no `first()` here, so a name that matches two buttons throws instead of picking one.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()
const openHall = (page: Page) => openList(page, 'Harbour Hall', 'Main hall')

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-list',
    async show(page) {
      await openHall(page)
      await press(page, `Show subtasks of ${ECHO}`)
      await press(page, 'Show subtasks of Trace the reflection in the model')
      await taskRow(page, 'Add the balcony edge').hover()
    },
  },
  {
    name: 'task-list-space',
    async show(page) {
      await openList(page)
      await page
        .getByRole('button', { name: /^Progress options/ })
        .first()
        .click()
      await page.getByRole('menuitemradio', { name: 'Percentage' }).click()
      // The point is 250 pixels from the left and 20 from the top of the row, where the context
      // menu then opens. Without it the click would land in the row's middle.
      await taskRow(page, ECHO).click({ button: 'right', position: { x: 250, y: 20 } })
    },
  },
  {
    name: 'task-list-view-panel',
    async show(page) {
      await openHall(page)
      await press(page, 'Sort by Due date')
      // The button's name depends on the view's state: after the sort it begins with "View,
      // changed", while in an untouched view it is just "View", as the next entry expects.
      await press(page, /^View, changed/)
      await page.getByRole('switch', { name: 'Show column Assignee' }).click()
      await page.getByRole('radio', { name: 'Compact' }).click()
    },
  },
  {
    name: 'task-list-new-field',
    async show(page) {
      await openHall(page)
      await press(page, 'View')
      await press(page, 'New field')
      await page.keyboard.type('phase\n')
      await page.getByRole('alert').waitFor()
      await press(page, 'Sort by: None')
    },
  },
  {
    name: 'task-list-filter',
    async show(page) {
      await openHall(page)
      await press(page, 'Filter')
      await page.getByRole('menuitem', { name: 'Due date' }).click()
      await page.getByRole('menuitemradio', { name: 'This month' }).click()
      await press(page, 'Add filter')
      await page.getByRole('menuitem', { name: 'Assignee' }).click()
      await page.getByRole('menuitemcheckbox', { name: 'Maren' }).click()
      // This task is one that the two filters leave out. Its row leaving the page shows that they
      // have been applied.
      await taskRow(page, ECHO).waitFor({ state: 'detached' })
    },
  },
  {
    name: 'task-list-groups',
    async show(page) {
      await openHall(page)
      await press(page, 'Hide To do')
      await page.mouse.wheel(420, 0)
      // The wheel call returns before the scrolling is done. The position must reach exactly 420,
      // so the list has to start at 0 and have at least that much hidden width, or the wait times
      // out. While the column is absent the comparison is with undefined, and the polling goes on.
      await page.waitForFunction(
        () => document.querySelector('[data-column-key]')?.closest('.overflow-auto')?.scrollLeft === 420,
      )
      await press(page, 'Options for Needs revision')
    },
  },
  {
    name: 'task-list-preview',
    async show(page) {
      await openHall(page)
      await page.getByRole('button', { name: /^Open the picture of Find the late/ }).hover()
      // The preview is hidden from the accessibility tree, so a search by role wouldn't find it.
      await page.locator('[aria-hidden] > img.object-contain').waitFor()
    },
  },
  {
    name: 'task-list-picture',
    async show(page) {
      await openHall(page)
      await press(page, /^Open the picture of Find the late/)
    },
  },
  {
    name: 'task-list-small-failures',
    async show(page, _app, platform) {
      await page.setViewportSize({ width: 960, height: 600 })
      await openHall(page)
      await press(page, 'Sort by Task')
      // Added only after the list is open, because the list itself is loaded from this path.
      platform.faults.add({ kind: 'drop', path: '/api/desktop/tasks' })
      await page.getByRole('button', { name: 'Add task in To do' }).click()
      await page.keyboard.type('Call the architects\n')
      await page.getByRole('alert').waitFor()
      await taskRow(page, 'Agree on the stage reflector height')
        .getByRole('button', { name: /^Priority/ })
        .click()
      await page.getByRole('option', { name: 'Urgent' }).click()
      await page.getByRole('button', { name: 'Dismiss' }).waitFor()
    },
  },
]
