/*
 * Pictures cockpit boards, two of them from the gallery and one from the app itself. The gallery
 * ones start from the same base picture and press on from there, each from its own fresh start.
 */
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { galleryPicture, type Picture } from '../picture'

const cockpits = galleryPicture('cockpits', 'cockpits.gallery', [], 'Harbour Hall', { width: 1280, height: 3600 })

/** What is read while a board is open, which only the gallery answers. */
export const PICTURES: readonly Picture[] = [
  {
    ...cockpits,
    // Replaces the show that the spread brought in, while the name "cockpits" and the signed-out
    // start stay. The base is called through the constant, so this doesn't call itself.
    async show(page, app, platform) {
      await cockpits.show(page, app, platform)
      await page.getByRole('radio', { name: 'Person', exact: true }).click()
      await page.getByRole('button', { name: 'Bram Visser' }).first().click()
      await page.getByRole('tab', { name: 'People' }).click()
      await page.getByRole('button', { name: 'Open Aurelie Blanc' }).waitFor()
    },
  },
  {
    ...cockpits,
    name: 'cockpits-review',
    async show(page, app, platform) {
      await cockpits.show(page, app, platform)
      await page.getByRole('tab', { name: 'People' }).click()
      // The same button whose appearance ends the picture above; here it is pressed to get one
      // level deeper.
      await page.getByRole('button', { name: 'Open Aurelie Blanc' }).click()
      await page.getByRole('button', { name: 'Open the review' }).click()
      await page.getByRole('heading', { name: 'KPIs month by month' }).waitFor()
    },
  },
  {
    name: 'pod-assumptions',
    async show(page) {
      await page.setViewportSize({ width: 1280, height: 1000 })
      await openDashboard(page, 'Pod cockpit')
      await page.getByRole('button', { name: 'Assumptions' }).click()
      // Replaces the whole value, whatever the field held before, and leaves the change unsaved on
      // screen.
      await page.getByRole('textbox', { name: 'Software and tools' }).fill('2000')
    },
  },
]
