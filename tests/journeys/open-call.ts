import type { Page } from 'playwright-core'
import { LOCAL_PASSWORD, PEOPLE } from '../../stand_in/platform/company/people'
import type { Platform } from '../../stand_in/platform/start-platform'

/** Past the sign-in screens, at Tidewell. */
export async function signInAsMaren(page: Page, { company }: Platform) {
  const credentials = { email: PEOPLE.maren.email, password: LOCAL_PASSWORD }
  await page.evaluate((typed) => vemra.auth.signInWithPassword(typed), credentials)
  await page.evaluate(() => vemra.calls.list()) // Tells which workspaces there are.
  await page.evaluate((id) => vemra.workspace.choose(id), company.workspaces.tidewell.id)
}

/** The newest call of that name, however far down the list it stands today. */
export async function openCall(page: Page, title: string) {
  await page.getByRole('button', { name: 'Calls', exact: true }).click()
  const card = page.getByRole('article').getByRole('button', { name: title, exact: true }).first()
  await page.getByRole('article').first().hover()
  for (let step = 0; step < 20 && (await card.count()) === 0; step += 1) {
    await page.mouse.wheel(0, 400)
    await page.waitForTimeout(50)
  }
  await card.click()
  await page.getByRole('heading', { name: 'Recording', exact: true }).waitFor()
}
