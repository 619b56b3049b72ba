/*
 * Pictures the workload page: whole, narrow, with a task's card, during a move by keyboard, by
 * people, while adding a task, and in an earlier period. Each entry opens the page for a place and
 * then works its controls; the last is a gallery page.
 */
import { press } from '../../../tests/journeys/controls'
import { bar, openEarlierWorkload, openWorkload } from '../../../tests/journeys/tasks/workload-bars'
import { galleryPicture, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'workload',
    async show(page) {
      await openWorkload(page, 'Projects')
    },
  },
  {
    name: 'workload-narrow',
    async show(page) {
      await page.setViewportSize({ width: 960, height: 640 })
      await openWorkload(page, 'Harbour Hall')
      await page.getByRole('button', { name: /^No date/ }).click()
    },
  },
  {
    name: 'workload-card',
    async show(page) {
      await openWorkload(page, 'Harbour Hall')
      await bar(page, 'Find the late echo under the balcony').click()
      // Searched for in the dialog only, by the arrow in the button's name, so that the dates or
      // words around it don't matter.
      await page.getByRole('dialog').getByRole('button', { name: /→/ }).click()
    },
  },
  {
    name: 'workload-drag',
    async show(page) {
      await openWorkload(page, 'Harbour Hall')
      await bar(page, 'Find the late echo under the balcony').focus()
      // Keys go to the focused element, so the bar needs the focus first. No key follows the two
      // arrows, so the move is still under way in the picture.
      await press(page, 'Space', 'ArrowRight', 'ArrowDown')
    },
  },
  {
    name: 'workload-people',
    async show(page) {
      await openWorkload(page, 'Projects')
      await page.getByRole('radio', { name: 'People' }).click()
      await page.getByRole('region', { name: 'Idris Okonjo' }).waitFor()
    },
  },
  {
    name: 'workload-add',
    async show(page) {
      await openWorkload(page, 'Harbour Hall', 'Main hall')
      await page.getByRole('button', { name: 'Add task' }).click()
      await page.keyboard.type('Measure the foyer')
      await page.getByRole('button', { name: 'Repeat' }).click()
      // `exact` keeps longer names that contain "Weekly" from matching.
      await page.getByRole('button', { name: 'Weekly', exact: true }).click()
    },
  },
  {
    name: 'workload-earlier',
    async show(page, _app, platform) {
      await openEarlierWorkload(page, platform)
      await page.getByRole('button', { name: 'Filters' }).click()
      await page.getByRole('button', { name: 'Select filter' }).click()
    },
  },
  galleryPicture('workload-calendar-copy', 'tasks/workload', [], 'Book the orchestra'),
]
