/*
 * Pictures dashboards fed by connected tools: a long gallery section, and two real dashboards in a
 * narrow window. The narrow ones differ only in name and dashboard, so one function makes them.
 */
import { openDashboard } from '../../../tests/journeys/dashboards/open-dashboard'
import { galleryPicture, type Picture } from '../picture'

/** In the smallest window that people work in. */
const narrow = (name: string, dashboard: string): Picture => ({
  name,
  async show(page) {
    await page.setViewportSize({ width: 960, height: 2400 })
    await openDashboard(page, dashboard)
  },
})

export const PICTURES: readonly Picture[] = [
  galleryPicture('connected-tools', 'views.gallery', [], 'Funnels, findings, marks', { width: 1280, height: 9000 }),
  narrow('narrow-tiktok', 'TikTok'),
  narrow('narrow-shop', 'Shop and customers'),
]
