import { expect, test } from 'vitest'
import { BOARD } from '../../../stand_in/platform/dashboards/boards/tables'
import { button } from '../controls'
import { areaEntry } from '../inbox/open-inbox'
import { signedInApp } from '../signed-in-app'
import { openDashboard, openPage } from './open-dashboard'

test('a table is sorted, paged and widened by keyboard, and keeps its width over a restart', async () => {
  const { app, platform, relaunch } = await signedInApp()
  let { page } = app
  const region = () => page.getByRole('region', { name: 'Noise at night' })
  const handle = () => region().getByRole('separator', { name: 'Resize Room' })
  const firstRow = () => region().getByRole('row').nth(1).textContent()
  const widthOf = async () =>
    Math.round((await region().getByRole('columnheader', { name: 'Room' }).boundingBox())?.width ?? 0)
  async function open() {
    await openDashboard(page, BOARD.name)
    await openPage(page, BOARD, 'Sheets and colors')
  }

  await open()
  await areaEntry(page, 'Calls').click()
  platform.faults.add({ kind: 'drop', path: '/api/desktop/dashboards' })
  await open()
  await page.getByText('Couldn’t refresh this dashboard.').waitFor()
  await region().getByRole('button', { name: 'Level (dB)' }).press('Enter')
  await expect.poll(firstRow).toMatch(/Too loud$/)
  await page.getByRole('button', { name: 'Next page' }).first().press('Enter')
  await page.getByText('Rows 26–50 of 1,200').waitFor()
  const [shown, natural] = [await firstRow(), await widthOf()]

  // The page is read again meanwhile.
  platform.faults.clear()
  await button(page, 'Try again').press('Enter')
  await page.getByText('Couldn’t refresh this dashboard.').waitFor({ state: 'detached' })
  await handle().press('ArrowRight')
  await handle().press('ArrowRight')
  await expect.poll(widthOf).toBe(natural + 32)
  expect(await firstRow()).toBe(shown)
  await expect
    .poll(() => page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('column-widths'))))
    .toHaveLength(1)

  await app.quit()
  page = (await relaunch()).page
  await open()
  await expect.poll(widthOf).toBe(natural + 32)
  // As narrow as its content, and not narrower.
  for (let press = 0; press < 30; press += 1) await handle().press('ArrowLeft')
  await expect.poll(() => handle().getAttribute('aria-valuetext')).toMatch(/, narrowest$/)
  expect(await widthOf()).toBe(Number(await handle().getAttribute('aria-valuenow')))
})
