/*
 * Plays calls, reminders and recordings on an app that takes itself for a Mac with a notch, with a
 * controllable helper process beside it. Each test starts the helper first, because its `env` has
 * to be handed to the app at launch. From then on `helper.view` tells what the helper was last
 * given to show, and the `#notch` window is what the app draws itself. `helper.say` plays an
 * action taken in the notch. The views follow with a delay, so they are polled.
 */
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { controlHelper, isRunning } from '../../../stand_in/notch_helper/control-helper'
import { button } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { addMeeting, inMinutes } from '../meetings/add-meeting'
import { signInAsMaren } from '../sign-in-as'
import { signedOutApp } from '../signed-in-app'
import { NOTCHED_SCREEN, onMac, smallWindows, windowState } from './small-windows'

/**
 * The notched display is in place before anybody signs in, so the signed-in app doesn't begin on
 * another screen.
 */
async function macWithNotch(...setUp: Parameters<typeof onMac>) {
  const launched = await signedOutApp(onMac(...setUp))
  await launched.app.press('displays', NOTCHED_SCREEN)
  await signInAsMaren(launched.page, launched.platform)
  return launched
}

/**
 * `onTestFinished` also runs after a failed assertion, so no helper process outlives its test.
 */
async function helperWith(fault?: Parameters<typeof controlHelper>[0]) {
  const helper = await controlHelper(fault)
  onTestFinished(helper.stop)
  return helper
}

/**
 * An element without a label counts as an empty string, which lets the poll go on until the focus
 * has moved.
 */
const expectFocus = (page: Page, name: RegExp) =>
  expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel ?? '')).toMatch(name)

test('with a helper that never gets ready: record in the drawn notch by keyboard, pause, see the transcript and stop', async () => {
  const helper = await helperWith('silent')
  const { page, app } = await macWithNotch({ UNSCHEDULED: '1' }, helper.env)
  const notch = await app.window('#notch')
  await button(notch, 'Record').waitFor()
  // `runs` keeps helpers that have ended, so this waits until none of them is alive.
  await expect.poll(() => helper.runs.some(({ pid }) => isRunning(pid))).toBe(false)
  await expect.poll(() => windowState(app, '#notch')).toMatchObject({ y: 0, visible: true, focused: false })
  await expectAccessible(notch)
  // Escape has nothing to close yet, and must leave the Record button working for the next line.
  await notch.keyboard.press('Escape')
  await button(notch, 'Record').press('Enter')

  await button(notch, /Show the controls$/).press('Enter')
  await expectFocus(notch, /^Pause$/)
  await notch.getByRole('log').getByText('Sunniva Lie').first().waitFor()
  // Enter goes to whatever has the focus, so each of these steps relies on the focus check before
  // it.
  await notch.keyboard.press('Enter')
  await expectFocus(notch, /^Resume$/)
  await notch.keyboard.press('Escape')
  await expectFocus(notch, /^Recording paused/)
  await notch.keyboard.press('Enter')
  await expectFocus(notch, /^Resume$/)
  await notch.keyboard.press('Tab')
  await notch.keyboard.press('Enter')
  await page.getByRole('log', { name: 'Live transcript' }).waitFor()
  await button(notch, 'Stop recording').press('Enter')
  await page.getByText('Ready to record').waitFor()
})

test('a reminder loses the notch to a call, and its card keeps clear of the full window', async () => {
  const helper = await helperWith()
  const { page, app, platform } = await macWithNotch({ UNSCHEDULED: '1' }, helper.env)
  // A newly noticed call would end the reminder, and a recent one would count as its meeting.
  await expect.poll(helper.view).toMatchObject({ kind: 'detected' })
  helper.say({ type: 'action', action: 'not-now' })
  await expect.poll(helper.view).toEqual({ kind: 'hidden' })
  // 720,000 ms, or twelve minutes, which makes the declined call old enough.
  await app.press('moveClock', 12 * 60_000)
  await addMeeting(app, platform, { title: 'Review', startsAt: inMinutes(16), guests: ['Rui Matos'] })
  await expect.poll(helper.view).toMatchObject({ kind: 'reminder', title: 'Review' })

  await button(page, 'Record').click()
  await expect.poll(helper.view).toMatchObject({ kind: 'recording' })
  const card = await app.window('#meeting-card')
  await card.getByRole('heading', { name: 'Review' }).waitFor()

  await page.evaluate(() => vemra.floating.expand())
  await app.window('#floating')
  const full = await windowState(app, '#floating')
  // The card has to begin below the lower edge: with a full window at y 40 and 300 high, 340 would
  // fail and 341 pass.
  expect((await windowState(app, '#meeting-card')).y).toBeGreaterThan(full.y + full.height)
})

test('a helper that dies during a call is restarted, gives way to a screen reader, and ends with the app', async () => {
  const helper = await helperWith('ignores-quit')
  const { app } = await macWithNotch({ UNSCHEDULED: '1' }, helper.env)
  await expect.poll(helper.view).toMatchObject({ kind: 'detected' })
  helper.say({ type: 'action', action: 'record' })
  await expect.poll(helper.view).toMatchObject({ kind: 'recording', note: 'lines' })
  helper.say({ type: 'action', action: 'pause' })
  await expect.poll(helper.view).toMatchObject({ paused: true })

  helper.die()
  // The dead run stays in the list, so two means one restart. The new process can know of the
  // pause only from the app.
  await expect.poll(() => helper.runs.length).toBe(2)
  await expect.poll(helper.view).toMatchObject({ kind: 'recording', paused: true })
  expect(smallWindows(app)).toEqual([])

  // With assistive technology on, the app's own window takes over and the helper hides. Turning it
  // off reverses both.
  await app.press('assistiveTech', true)
  await button(await app.window('#notch'), /^Recording paused/).waitFor()
  await expect.poll(helper.view).toEqual({ kind: 'hidden' })
  await app.press('assistiveTech', false)
  await expect.poll(helper.view).toMatchObject({ kind: 'recording' })
  await expect.poll(() => smallWindows(app)).toEqual([])

  await app.quit()
  // Filtering all runs covers the first helper as well as its successor, and a failure lists the
  // survivors.
  expect(helper.runs.filter(({ pid }) => isRunning(pid))).toEqual([])
})
