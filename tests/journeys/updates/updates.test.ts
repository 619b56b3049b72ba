/*
 * Follows a simulated update through the real app: found from the menu, held back while a call is
 * recorded, installed, failed or dismissed. Environment variables supply the version and the
 * failing install, and dialogs and notifications are read from what the app recorded.
 * `takeRecorded` hands them over one at a time, so the order of these calls matters.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { NO_CALL, simulatedCalls } from '../recorder/simulated-calls'
import { openSettings } from '../settings/open-settings'
import { signedInApp } from '../signed-in-app'

const NEW_VERSION = { VEMRA_SIMULATE_UPDATE_VERSION: '9.1.0' }

test('check from the menu, wait for a recording to end, and restart', async () => {
  // Adds the update to the environment of the simulated calls. Without the spread, that
  // environment would be replaced.
  const { page, app } = await signedInApp({ app: { env: { ...simulatedCalls(NO_CALL).app?.env, ...NEW_VERSION } } })
  const card = page.getByRole('complementary', { name: 'Update' })
  await app.press('menuItem', 'Check for Updates…')
  expect(await app.takeRecorded('dialog.showMessageBox')).toMatchObject([{ message: expect.stringContaining('9.1.0') }])
  await card.getByText('Vemra 9.1.0 is ready.').waitFor()
  await page.getByText('Ready to record').waitFor()
  await expectAccessible(page)

  await page.setViewportSize({ width: 960, height: 600 }) // Here the card stands in the sidebar.
  await page.evaluate(() => vemra.recorder.recordByHand())
  await card.getByText("once the call you're recording ends").waitFor()
  await page.getByRole('button', { name: 'Hide sidebar' }).click() // Now it stands beside the page.
  await card.getByText("once the call you're recording ends").waitFor()
  // Has to be set before the menu is pressed, as it answers the dialog that opens next.
  await app.press('answerNextDialog', { response: 0 })
  await app.press('menuItem', 'Check for Updates…')
  // Takes the first dialog out of the way. The one about the recording is the second.
  await app.takeRecorded('dialog.showMessageBox')
  expect(await app.takeRecorded('dialog.showMessageBox')).toMatchObject([{ message: 'Vemra is recording a call' }])

  await page.evaluate(() => vemra.recorder.stop())
  // The click ends the app, so Playwright mustn't wait for what follows in the page.
  await card.getByRole('button', { name: 'Restart to update' }).click({ noWaitAfter: true })
  await app.hasQuit()
  expect(app.output()).toContain('updates.simulated_install')
})

test('a failed install leaves the app working; a dismissed version and a reopen note count at the next start', async () => {
  const { page, app, relaunch } = await signedInApp({
    app: { env: { ...simulatedCalls(NO_CALL).app?.env, ...NEW_VERSION, VEMRA_SIMULATE_UPDATE_INSTALL_FAILS: '1' } },
  })
  await page.getByRole('button', { name: 'Restart to update' }).click()
  await page.getByRole('alert').getByText("Couldn't restart.").waitFor()
  // With its window minimized, the app has to tell of the update by a notification.
  await app.press('minimizeWindow')
  expect(JSON.stringify(await app.takeRecorded('notification.shown'))).toContain('9.1.0 is ready')
  await page.evaluate(() => vemra.app.openMainWindow())
  await page.getByRole('button', { name: 'Not now' }).click()
  await page.getByRole('complementary', { name: 'Update' }).waitFor({ state: 'detached' })
  await page.getByText('Ready to record').waitFor()
  await page.evaluate(() => vemra.recorder.recordByHand())
  // The timer in the floating window shows that the recording has begun before the app is quit.
  await (await app.window('#floating')).getByRole('timer').waitFor()
  await app.quit()

  // Written while the app is closed, so that the next start finds a fresh note and opens at the
  // settings.
  writeFileSync(join(app.userData, 'reopen.json'), JSON.stringify({ at: Date.now(), area: 'settings' }))
  const reopened = await relaunch()
  await reopened.page.getByRole('heading', { level: 1, name: 'Profile' }).waitFor()

  // No new note is written for this start, so the last one must have served once only.
  const plain = await relaunch()
  await openSettings(plain, 'Desktop app') // It starts from the section strip, which the settings would hide.
  await plain.page.getByText('9.1.0 is ready', { exact: true }).waitFor()
  // The dismissed version is still named in the settings, but its card stays away.
  expect(await plain.page.getByRole('complementary', { name: 'Update' }).count()).toBe(0)
  await expectAccessible(plain.page)
})
