/*
 * Pictures of the way into the app, from the empty form to a start without a connection. Every
 * entry is `signedOut`, so the picture run doesn't sign in beforehand, and `show` does as much of
 * it as the picture needs. Each `show` ends by waiting for the element that marks its state,
 * because the screenshot follows straight after.
 */
import type { Page } from 'playwright-core'
import { LOCAL_PASSWORD, PEOPLE } from '../../stand_in/platform/company/people'
import { signInAs } from '../../tests/journeys/sign-in-as'
import type { Picture } from './picture'

export const PICTURES: readonly Picture[] = [
  { name: 'sign-in', signedOut: true, show: (page) => page.getByLabel('Email').waitFor() },
  {
    name: 'sign-in-refused',
    signedOut: true,
    async show(page) {
      await submit(page, PEOPLE.maren.email, 'forgotten')
      await page.getByRole('alert').waitFor()
    },
  },
  {
    name: 'sign-in-second-factor',
    signedOut: true,
    async show(page) {
      await submit(page, PEOPLE.noor.email, LOCAL_PASSWORD)
      await page.getByLabel('Authentication code').waitFor()
    },
  },
  {
    name: 'sign-in-in-browser',
    signedOut: true,
    async show(page) {
      await page.getByRole('button', { name: 'Continue with Google' }).click()
      await page.getByRole('button', { name: 'Cancel' }).waitFor()
    },
  },
  {
    name: 'choose-a-workspace',
    signedOut: true,
    async show(page) {
      await signInAs(page, PEOPLE.maren)
      await page.getByRole('list', { name: 'Your workspaces' }).getByRole('button').first().waitFor()
    },
  },
  {
    name: 'offline',
    signedOut: true,
    async show(page, _app, { tokens, faults }) {
      tokens.lifeSeconds = 1 // The token expires at once, so the app has to refresh it.
      await signInAs(page, PEOPLE.maren)
      // Added only after the sign-in, which needs the connection itself; the reload then starts
      // the app without one.
      faults.add({ kind: 'drop' })
      await page.reload()
      await page.getByRole('heading', { name: "Can't reach Vemra" }).waitFor()
    },
  },
]

async function submit(page: Page, email: string, password: string) {
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Password').fill(password)
  // Filling leaves the focus in the password field, so Enter submits the form.
  await page.keyboard.press('Enter')
}
