/*
 * Pictures the timeline of one space with its tasks without a date opened.
 */
import { openTimeline } from '../../../tests/journeys/tasks/timeline-bars'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'task-timeline',
    async show(page) {
      await openTimeline(page, 'Leadership')
      await page.getByRole('button', { name: /^No date/ }).click()
    },
  },
]
