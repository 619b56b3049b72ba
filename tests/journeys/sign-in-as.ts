import type { Page } from 'playwright-core'
import { LOCAL_PASSWORD, PEOPLE, type Person } from '../../stand_in/platform/company/people'
import type { Platform } from '../../stand_in/platform/start-platform'

/** Signs in through the bridge. The sign-in screens have their own journey. */
export async function signInAs(page: Page, { email, name }: Person) {
  const credentials = { email, password: LOCAL_PASSWORD }
  const answer = await page.evaluate((typed) => vemra.auth.signInWithPassword(typed), credentials)
  if (answer.status !== 'ok') throw new Error(`${name} can't sign in: ${answer.message}`)
}

/** Signs Maren in and chooses Tidewell, the workspace with the most data. */
export async function signInAsMaren(page: Page, { company }: Platform) {
  await signInAs(page, PEOPLE.maren)
  await page.evaluate(() => vemra.account.profile()) // The workspaces to choose from arrive with a refused request.
  await page.evaluate((id) => vemra.workspace.choose(id), company.workspaces.tidewell.id)
}
