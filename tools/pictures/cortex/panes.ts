/*
 * Opens Cortex or one of its panes and presses on to the state to be pictured. Where a picture
 * ends with a click, that click waits for its own button, so the earlier steps are known to have
 * worked.
 */
import { openCortex } from '../../../tests/journeys/cortex/open-cortex'
import { openPane } from '../../../tests/journeys/panes/open-pane'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'panes-answer',
    async show(page) {
      await openCortex(page)
      await page.getByRole('searchbox').fill('calibration')
      // Only the start is fixed, so the label may go on after the number. "Source 10" would match
      // as well, and Playwright refuses to click when two buttons match.
      await page.getByRole('button', { name: /^Source 1/ }).click()
    },
  },
  {
    name: 'panes-share',
    async show(page) {
      await openCortex(page, 'Company', 'Leadership')
      await page.getByRole('button', { name: 'Share', exact: true }).click()
      await page.getByRole('searchbox', { name: 'Add people' }).fill('el')
      await page.getByRole('list', { name: 'People you can add' }).waitFor()
    },
  },
  {
    name: 'panes-brand-kit',
    async show(page) {
      await page.setViewportSize({ width: 1280, height: 2900 })
      await openPane(page, 'Brand Kit')
      await page.getByRole('heading', { name: 'Preferences' }).waitFor()
    },
  },
  {
    name: 'panes-brand-edit',
    async show(page) {
      await openPane(page, 'Brand Kit')
      // Without exact, any button with "edit" somewhere in its name would match too.
      await page.getByRole('button', { name: 'Edit', exact: true }).click()
      await page.getByRole('button', { name: /^Accent colour/ }).click()
    },
  },
  {
    name: 'panes-memory',
    async show(page) {
      await openPane(page, 'Agent memory')
      await page.getByRole('list', { name: 'Pending' }).waitFor()
    },
  },
]
