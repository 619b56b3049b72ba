/*
 * Drives the sign-in screen through a wrong password, a second factor, Google in a browser page, a
 * session that ends and a start without a connection. Each test gets a fresh signed-out app and
 * platform in `beforeEach`, and some swap the app for a relaunched one. The helpers read that
 * shared `app` when they are called, and they take the account button as proof that somebody is
 * signed in. Faults added to the platform play the backend's refusals and lost connections.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { LOCAL_PASSWORD, PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { oneTimeCode } from '../../../stand_in/platform/sign_in/one-time-code'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { expectAccessible } from '../expect-accessible'
import type { RunningApp } from '../launch-app'
import type { AppWithPlatform } from '../launch-with-platform'
import { signInAs } from '../sign-in-as'
import { signedOutApp } from '../signed-in-app'

const { maren, noor } = PEOPLE

let platform: Platform
let app: RunningApp
let relaunch: AppWithPlatform['relaunch']
beforeEach(async () => {
  ;({ platform, app, relaunch } = await signedOutApp())
})

/**
 * These are functions because `app` is replaced before each test and by a relaunch; a locator
 * stored once would still point at the closed app's page.
 */
const button = (name: string) => app.page.getByRole('button', { name })
const heading = (name: string) => app.page.getByRole('heading', { name })
const focused = () => app.page.locator(':focus')
/** Opens the account menu, which only a signed-in person has. */
const accountOf = ({ name }: Person) => button(name)

/**
 * "Sign out" names both the menu item and the button that confirms it, so the second click is
 * scoped to the dialog. The wait at the end makes sure that the sign-out has gone through before
 * the test goes on.
 */
async function signOut(person: Person) {
  await accountOf(person).click()
  await app.page.getByRole('menuitem', { name: 'Sign out' }).click()
  await app.page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click()
  await heading('Welcome back').waitFor()
}

async function submitCredentials(page: Page, { email }: Person, password = LOCAL_PASSWORD) {
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Password').fill(password)
  await page.keyboard.press('Enter')
}

test('by keyboard alone: a wrong password, then the right one, still signed in after a restart, signed out', async () => {
  const { keyboard } = app.page
  await heading('Welcome back').waitFor()
  await expectAccessible(app.page)
  // No field is clicked first: the typing lands in Email only if the screen puts the focus there
  // by itself.
  await keyboard.type(maren.email)
  await keyboard.press('Tab')
  await keyboard.type('loud-room')
  await keyboard.press('Enter')
  await app.page.getByRole('alert').waitFor()
  expect(await app.page.getByLabel('Email').inputValue()).toBe(maren.email)
  await expectAccessible(app.page)

  await keyboard.type(LOCAL_PASSWORD) // Replaces the wrong one, which is selected.
  await keyboard.press('Enter')
  await accountOf(maren).waitFor()

  await app.quit()
  app = await relaunch()
  await accountOf(maren).waitFor()
  await signOut(maren)
})

test('a second factor: a wrong code, then the right one', async () => {
  await submitCredentials(app.page, noor)
  await heading('Two-step verification').waitFor()
  await app.page.keyboard.type('12345')
  await app.page.keyboard.press('Enter') // Not sent: the code is incomplete.
  // With five digits in place, a letter must not count as the sixth. Had either Enter sent
  // something, a refusal could have raised the alert that is ruled out below.
  await app.page.keyboard.type('x')
  await app.page.keyboard.press('Enter')
  expect(await app.page.getByRole('alert').count()).toBe(0)

  // `fill` replaces whatever is left in the field, so the five digits typed before don't mix with
  // this code.
  await focused().fill('000000')
  await app.page.keyboard.press('Enter')
  await app.page.getByRole('alert').waitFor()
  await expectAccessible(app.page)
  // The code depends on the time, so it is computed right before it is typed.
  await app.page.keyboard.type(oneTimeCode(noor, Date.now()))
  await app.page.keyboard.press('Enter')
  await accountOf(noor).waitFor()
  await signOut(noor)
})

test('Google in the browser: cancelled, refused, allowed', async () => {
  // An unfinished address shows two things: Google doesn't need the field, and cancelling leaves
  // its text alone.
  await app.page.getByLabel('Email').fill('half an addr')
  async function goToBrowser() {
    await button('Continue with Google').click()
    // The app's request to open a browser is recorded, and the address in it leads to the page on
    // which the test then plays the person.
    const [address] = await app.takeRecorded('shell.openExternal')
    return app.window(String(address))
  }

  const abandoned = await goToBrowser()
  await expectAccessible(app.page)
  await button('Cancel').click()
  expect(await app.page.getByLabel('Email').inputValue()).toBe('half an addr')
  expect(await focused().textContent()).toBe('Continue with Google')
  // Cancelling is the person's own choice and must not be reported as an error, unlike the refusal
  // below.
  expect(await app.page.getByRole('alert').count()).toBe(0)
  await abandoned.close()

  const refusing = await goToBrowser()
  await refusing.getByRole('button', { name: 'Refuse' }).click()
  await refusing.getByRole('heading', { name: "Sign-in didn't finish" }).waitFor()
  await app.page.getByRole('alert').waitFor()

  // This attempt starts while the alert of the refused one is still showing, so a failure must not
  // block another try.
  const allowing = await goToBrowser()
  await allowing.getByRole('button', { name: 'Allow' }).click()
  await allowing.getByRole('heading', { name: 'Back to Vemra' }).waitFor()
  await expectAccessible(allowing)
  await accountOf(maren).waitFor()
  await app.takeRecorded('app.focus') // The app comes in front of the browser.
})

test('a session that the backend ends while the app runs leads back to the sign-in screen', async () => {
  await signInAs(app.page, maren)
  await accountOf(maren).waitFor()
  // Expired tokens alone could be renewed, so the renewal is refused as well. The profile call
  // then makes the app find out.
  platform.tokens.expireAll()
  platform.faults.add({ kind: 'refuse', status: 400, code: 'refresh_token_not_found', path: '/auth/v1/token' })
  await app.page.evaluate(() => vemra.account.profile())
  await heading('Welcome back').waitFor()
})

test('starting without a connection, the app says so, recovers by itself, and logs no secrets', async () => {
  // Set before signing in, so that the short life applies to the tokens handed out there.
  platform.tokens.lifeSeconds = 1 // As if the night had passed.
  await submitCredentials(app.page, maren)
  await accountOf(maren).waitFor()
  await app.quit()
  // Kept now because `app` is about to be replaced, and the search for secrets has to cover both
  // runs.
  const firstOutput = app.output()

  platform.faults.add({ kind: 'drop' })
  app = await relaunch({ theme: 'dark' })
  await heading("Can't reach Vemra").waitFor()
  await expectAccessible(app.page)
  platform.faults.clear()
  await accountOf(maren).waitFor()

  const output = firstOutput + app.output()
  // This also proves that output was captured at all; an empty string would pass the checks for
  // secrets.
  expect(output).toContain('auth.offline')
  for (const secret of [maren.email, LOCAL_PASSWORD, 'eyJ']) expect(output).not.toContain(secret)
})
