import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { expectAccessible } from '../expect-accessible'
import { signInAs, signInAsMaren } from '../sign-in-as'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { NO_CALL, simulatedCalls } from './simulated-calls'

/**
 * With a string, `exact` asks for the whole name, so 'Record' doesn't also find 'Record by hand'.
 * Playwright ignores it for a regular expression.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const noticeOf = (page: Page) => page.getByRole('region', { name: 'Call recording' })
const openLiveOf = (page: Page) => button(page, /^Open live call/)
const focusedText = (page: Page) => page.evaluate(() => document.activeElement?.textContent)

test('decline an offered call, record it after all past a lost connection, read along, pause and stop', async () => {
  const { page, platform } = await signedInApp(simulatedCalls({ UNSCHEDULED: '1' }))
  const notice = noticeOf(page)
  await notice.getByRole('heading', { name: 'Call started: Google Meet call' }).waitFor()
  await expectAccessible(page)
  await button(page, 'Not now').press('Enter')
  await notice.getByRole('heading', { name: 'Not recording this call' }).waitFor()
  // The pressed button goes away with the offer, so the focus has to move to the page's main
  // heading instead of getting lost.
  expect(await focusedText(page)).toBe(await page.getByRole('heading', { level: 1 }).textContent())

  // The first attempt to record fails and must leave the Record button usable, as the second
  // attempt is made with it once the fault is gone.
  platform.faults.add({ kind: 'drop', path: '/api/desktop/recordings' })
  await button(page, 'Record').click()
  await notice.getByRole('alert').getByText("Vemra can't be reached").waitFor()
  platform.faults.clear()
  await button(page, 'Record').click()

  // The recording has to survive the double click: the transcript, the pause and the stop below
  // all need it running.
  await openLiveOf(page).dblclick() // The second click lands on the stop button.
  await page.getByRole('log').getByText('How was the rehearsal?').waitFor()
  await page.getByRole('complementary', { name: 'Raised in this call' }).getByText('Risk').waitFor()
  await expectAccessible(page)
  await button(page, 'Pause').press('Enter')
  // Only visible matches count, as a hidden copy of the word would make the locator ambiguous.
  await page.getByText('Paused', { exact: true }).locator('visible=true').waitFor()
  expect(await focusedText(page)).toBe('Resume')

  await button(page, 'Stop recording').press('Enter')
  await page.getByText('Ready to record').waitFor()
  await page.getByRole('article').filter({ hasText: 'Google Meet ·' }).waitFor()
})

test('record by hand: the warning once, a check-in that is answered, and one that is not', async () => {
  // These switches are spread over the defaults, so CALL_AFTER_SECONDS goes from 0.1 to 3600 and
  // no call begins by itself during the test.
  const { page, platform } = await signedInApp(simulatedCalls({ ...NO_CALL, CHECK_IN_SECONDS: '4' }))
  // Pressed from inside the page, so that a slow test runner can't miss the time to answer.
  const pressWhenShown = (name: string) =>
    page.waitForFunction((text) => {
      // This runs again until it returns true, so the button is clicked once, in the same moment
      // in which it is found.
      const found = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === text)
      found?.click()
      return Boolean(found)
    }, name)

  // The recorder's notice comes by itself and moves the page, so clicks that were on their way must hit nothing.
  const noticeHoldsClicks = () =>
    page.waitForFunction(() => {
      const notice = document.querySelector('[aria-label="Call recording"]')
      // Without a notice the result is null, which keeps the wait going.
      return notice && getComputedStyle(notice).pointerEvents === 'none'
    })

  await button(page, 'Send notetaker').press('Enter')
  await page.getByRole('dialog', { name: 'Send notetaker' }).waitFor()
  await button(page, 'Record by hand').press('Enter')
  await page.getByRole('dialog', { name: 'Record by hand' }).getByText('Microphone: Automatic').waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1)
  await expectAccessible(page)
  // The waits are started before Enter begins the recording, since what they look for can be gone
  // again soon. The key goes to whatever has the focus in the dialog.
  await Promise.all([
    noticeHoldsClicks(),
    pressWhenShown('Open live call'),
    pressWhenShown('Keep recording'),
    page.keyboard.press('Enter'),
  ])
  // 'Keep recording' above answered the first check-in. The next one is left alone until the
  // notice says so.
  await noticeOf(page).getByText('got no answer').waitFor()

  runCommand('already-recording colleague', platform)
  await button(page, 'Record by hand').last().click()
  await noticeOf(page).getByText('Idris Okonjo is already recording it.').waitFor()
})

test('somebody with several workspaces picks one, and finds the call recorded there', async () => {
  const { page } = await signedOutApp(simulatedCalls())
  await signInAs(page, PEOPLE.maren)
  const notice = noticeOf(page)
  await notice.getByRole('heading', { name: 'Which workspace are your calls for?' }).waitFor()
  await page.getByRole('heading', { name: 'Choose a workspace' }).waitFor()
  // The notice asks already, so the page must not offer a list as well. count() doesn't wait, so
  // the heading has to be there first, or zero could just mean that nothing is drawn yet.
  expect(await page.getByRole('list', { name: 'Your workspaces' }).count()).toBe(0)
  await expectAccessible(page)

  await notice.getByRole('button', { name: 'Quiet Schools' }).click()
  await page.getByRole('article').filter({ hasText: 'Harbour Hall: reflector review' }).waitFor()

  await openLiveOf(page).waitFor()
  // Leaves for another page, so that showLiveCall has to bring the transcript back.
  await button(page, 'Clips').click()
  await page.evaluate(() => vemra.app.showLiveCall())
  await page.getByRole('log', { name: 'Live transcript' }).waitFor()
})

test('a lost sign-in keeps the recording, and signing out stops it', async () => {
  const { page, app, platform } = await signedInApp(simulatedCalls({ UNSCHEDULED: '1' }))
  await button(page, 'Record').click()
  await openLiveOf(page).waitFor()

  // Expired tokens call for a refresh, the refusal makes it fail, and asking for the profile makes
  // the app notice. Asked any earlier, the profile would still be answered.
  platform.tokens.expireAll()
  platform.faults.add({ kind: 'refuse', status: 400, code: 'refresh_token_not_found', path: '/auth/v1/token' })
  await page.evaluate(() => vemra.account.profile())
  await page.getByText('This call keeps recording.').waitFor()
  expect(JSON.stringify(await app.takeRecorded('notification.shown'))).toContain('This call keeps recording.')

  platform.faults.clear()
  // The same person comes back, so the recording must still be there to open.
  await signInAsMaren(page, platform)
  await openLiveOf(page).waitFor()
  await button(page, /Maren Solberg/)
    .first()
    .click()
  await page.getByRole('menuitem', { name: 'Sign out' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click()
  await page.getByText('You signed out, so Vemra stopped recording this call.').waitFor()
  expect(JSON.stringify(await app.takeRecorded('notification.shown'))).toContain('stopped recording')
})

test('another person neither sees nor keeps a recording whose sign-in was lost', async () => {
  const { page, app, platform } = await signedInApp(simulatedCalls({ UNSCHEDULED: '1' }))
  await button(page, 'Record').click()
  await openLiveOf(page).click()
  // The transcript has to be on the screen once, or finding none of it at the end would prove
  // nothing.
  await page.getByRole('log').getByText('How was the rehearsal?').waitFor()

  platform.tokens.expireAll()
  platform.faults.add({ kind: 'refuse', status: 400, code: 'refresh_token_not_found', path: '/auth/v1/token' })
  await page.evaluate(() => vemra.account.profile())
  await page.getByText('This call keeps recording.').waitFor()
  platform.faults.clear()
  await signInAs(page, PEOPLE.priya)
  await page.getByText('Ready to record').waitFor()
  // The window may close a little later than the page changes, so its absence is polled before the
  // rest is asked once.
  await expect.poll(() => app.windows().filter((open) => open.url().includes('floating')).length).toBe(0)
  expect(await page.evaluate(() => vemra.recorder.getLive())).toBeNull()
  expect(await page.getByText('How was the rehearsal?').count()).toBe(0)
})
