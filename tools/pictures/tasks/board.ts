/*
 * Sets up pictures of the task board and of the task list's drag and status editing. Each entry
 * opens a board or a list through the journey helpers, then works the controls up to the state
 * wanted. The two drag entries tick the same two tasks and then hold one of them over a target, so
 * the selection has to exist before the drag starts.
 */
import type { Page } from 'playwright-core'
import { column, holdOver, openBoard } from '../../../tests/journeys/tasks/board-cards'
import { openList, taskRow } from '../../../tests/journeys/tasks/list-rows'
import type { Picture } from '../picture'

const ORCHESTRA = 'Book the orchestra for a listening test'
const FABRIC = 'Order fabric samples for the seats'
/**
 * Playwright heeds `exact` for a string only and ignores it for a regular expression. Without
 * `first()` a name that matches two buttons would throw.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first().click()

async function tick(page: Page, ...titles: string[]) {
  for (const title of titles) await page.getByRole('checkbox', { name: `Select ${title}` }).click()
}

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-board-drag',
    async show(page) {
      await openBoard(page, 'Harbour Hall', 'Main hall')
      await tick(page, ORCHESTRA, FABRIC)
      await holdOver(taskRow(page, FABRIC), column(page, 'needs_revision'), { x: 0.4, y: 0.5 })
    },
  },
  {
    name: 'task-board-folder',
    async show(page) {
      await openBoard(page, 'Harbour Hall')
      await press(page, 'Quick filter')
      await page.getByRole('menuitemradio', { name: 'This month' }).click()
      await press(page, 'Saved filters')
      await page.getByText('No saved filters here yet.').waitFor()
    },
  },
  {
    name: 'task-board-by-list',
    async show(page) {
      await openBoard(page, 'Ostrava Conservatory')
      await page.getByRole('radio', { name: 'Columns by list' }).click()
      await press(page, 'Board settings')
      await press(page, 'Make Assignee stand out')
      await taskRow(page, 'Build the room model').hover()
    },
  },
  {
    name: 'task-board-row-drag',
    async show(page) {
      await openList(page, 'Harbour Hall', 'Main hall')
      await tick(page, ORCHESTRA, FABRIC)
      // Here the drag starts from the row's own move button, whereas the board entry above takes
      // hold of the whole row.
      const grip = page.getByRole('button', { name: `Move ${FABRIC}` })
      await holdOver(grip, taskRow(page, 'Design review with the architects'), { x: 0.1, y: 0.8 })
    },
  },
  {
    name: 'task-board-statuses',
    async show(page) {
      await openList(page, 'Harbour Hall', 'Main hall')
      await press(page, 'Options for To do')
      await page.getByRole('menuitem', { name: 'Edit statuses' }).click()
      await press(page, 'Delete In progress')
      await press(page, 'Save')
      // The alert follows the save. It has to be up before the color button is pressed, or the
      // picture could be taken without it.
      await page.getByRole('alert').waitFor()
      await press(page, /^Status color/)
    },
  },
]
