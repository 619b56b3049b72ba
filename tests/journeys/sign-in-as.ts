import type { Page } from 'playwright-core'
import { LOCAL_PASSWORD, PEOPLE, type Person } from '../../stand_in/platform/company/people'
import type { Platform } from '../../stand_in/platform/start-platform'

/** Past the sign-in screens, which have a journey of their own. */
export async function signInAs(page: Page, { email, name }: Person) {
  const credentials = { email, password: LOCAL_PASSWORD }
  const answer = await page.evaluate((typed) => vemra.auth.signInWithPassword(typed), credentials)
  if (answer.status !== 'ok') throw new Error(`${name} can't sign in: ${answer.message}`)
}

/** At Tidewell, the fuller of her workspaces. */
export async function signInAsMaren(page: Page, { company }: Platform) {
  await signInAs(page, PEOPLE.maren)
  await page.evaluate(() => vemra.account.profile()) // Only a refused question brings the workspaces to choose from.
  await page.evaluate((id) => vemra.workspace.choose(id), company.workspaces.tidewell.id)
}
