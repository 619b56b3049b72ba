import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { BOARD as TEAM } from '../../../stand_in/platform/dashboards/boards/clients-and-team'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import { openInbox } from '../inbox/open-inbox'
import { signedInApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

const TASK = 'Send Sunniva the revised cost estimate'
const card = (page: Page, title: string) => page.locator(`[data-card-anchor="${title}"]`)
/**
 * Removes everything but digits before converting, so "1,204" gives 1204. It suits whole figures
 * only: "1.5" would give 15, and a minus sign would be lost.
 */
const countIn = async (page: Page, title: string) =>
  Number((await card(page, title).getByTestId('genui-stat-value').textContent())?.replace(/\D/g, ''))

test('figures follow the tasks and the decisions of their reader', async () => {
  const { page, platform } = await signedInApp()
  const waiting = () => countIn(page, 'Waiting for you')
  const openTasks = async () => {
    const own = card(page, 'Tasks by person').getByRole('row', { name: /^Maren/ })
    return Number(await own.getByRole('cell').nth(1).textContent())
  }
  await openDashboard(page, TEAM.name)
  await openPage(page, TEAM, 'Clients')
  const waitingBefore = await waiting()
  await openPage(page, TEAM, 'Team')
  const tasksBefore = await openTasks()

  await openInbox(page)
  await page.getByRole('button', { name: `Mark done: ${TASK}` }).press('Enter')
  // Asks the platform itself, so the dashboard isn't opened again until the task is done there.
  await expect.poll(() => taskTitled(platform, TASK).status).toBe('done')
  await openDashboard(page, TEAM.name)
  await openPage(page, TEAM, 'Team')
  // Polls, because the page may show its earlier figure until the fresh one comes.
  await expect.poll(openTasks).toBe(tasksBefore - 1)

  await openInbox(page)
  await page.getByRole('button', { name: 'Approve: Order oak panel samples' }).click()
  await openDashboard(page, TEAM.name)
  await openPage(page, TEAM, 'Clients')
  await expect.poll(waiting).toBe(waitingBefore - 1)
})

test('a lost connection leads to the browser, and comes back from there', async () => {
  const { page, platform, app } = await signedInApp()
  // Set before the dashboard is opened, so the card's first answer already reports the expired
  // sign-in.
  runCommand('source tiktok_ads.gmv_max needs_reconnect', platform)
  await openDashboard(page, 'TikTok')
  const adverts = card(page, 'Adverts')
  await adverts.getByText('The TikTok Ads sign-in has expired or was revoked.').waitFor()
  await adverts.getByRole('link', { name: 'Reconnect TikTok Ads' }).press('Enter')
  const browser = await app.window(`${platform.apiUrl}/settings/integrations`)
  await browser.getByRole('heading', { name: 'your tools are connected' }).waitFor()
  // Going to another dashboard and back opens TikTok anew after the visit to the browser.
  await openDashboard(page, 'Web shop')
  await openDashboard(page, 'TikTok')
  await adverts.getByText('GMV Max sales').waitFor()

  const shop = card(page, 'TikTok Shop')
  const creator = shop.getByRole('button', { name: 'Creator' })
  await creator.press('Enter')
  await shop.getByRole('button', { name: 'By content type' }).press('Enter')
  await shop.getByText('last content type before order').waitFor()
  await shop.getByRole('button', { name: 'By channel' }).press('Enter')
  // The locator is resolved again here, so it reads the button as it stands after both switches of
  // breakdown, and it has to be collapsed.
  expect(await creator.getAttribute('aria-expanded')).toBe('false')
})
