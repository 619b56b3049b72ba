/*
 * Two journeys in which a recording is interrupted and its clip must still be there afterwards.
 * The first makes three clips, interrupted by a crashed capture page, a resize and a quit, and a
 * relaunch in mid-recording, and probes the three files at the end. The second steers a recording
 * with messages from a helper, pauses it, and lets the helper report a failure so that the app's
 * own windows take over.
 */
import { expect, onTestFinished, test } from 'vitest'
import { controlHelper } from '../../../stand_in/notch_helper/control-helper'
import { smallWindows } from '../floating/small-windows'
import { signedInApp, signedOutApp } from '../signed-in-app'
import { decodingErrors, moreIsRecorded, newestClip, probe } from './clip-files'
import { openPanel, PLAN_WINDOW, pickWindow, setupReady, startRecording } from './clip-panel'
import { button, videoReady } from './clips-screen'

test('what was recorded outlasts a lost capture page, a resized window, a quit and a kill', async () => {
  const { app, relaunch } = await signedOutApp()
  const panel = await openPanel(app)
  await startRecording(panel)
  await moreIsRecorded(app)
  const capture = await app.window('#clip-capture')
  const devtools = await capture.context().newCDPSession(capture)
  // Awaiting this would hang the test. The catch keeps a late rejection, once the page's session
  // is gone, from counting as an unhandled error.
  devtools.send('Page.crash').catch(() => {}) // It never answers.
  await panel.getByText('stopped unexpectedly').waitFor()
  await expect.poll(() => smallWindows(app)).toEqual(['#clip-panel'])
  // Taken now, because the next recording becomes the newest clip.
  const afterCrash = newestClip(app)

  await button(panel, 'Try again').press('Enter')
  await setupReady(panel)
  await pickWindow(panel)
  await startRecording(panel)
  await moreIsRecorded(app)
  // The window takes another shape in mid-clip, yet the probe below expects 640 × 400: the file
  // keeps the size that it began with.
  await app.press('resizeOtherWindow', PLAN_WINDOW, { width: 900, height: 300 })
  await moreIsRecorded(app)
  await app.quit()
  const afterQuit = newestClip(app)
  expect(await decodingErrors(afterQuit.path)).toBe('')

  const second = await relaunch({ env: { VEMRA_HOST_RECORDS: 'webm' } })
  await startRecording(await openPanel(second))
  await moreIsRecorded(second)
  // The second app is still recording here, with neither a stop nor a quit before it. The third
  // has to bring that clip to "saved", which may take a while after its start, hence the poll.
  const third = await relaunch()
  await expect.poll(() => newestClip(third)).toMatchObject({ status: 'saved', container: 'webm' })

  for (const clip of [afterCrash, afterQuit, newestClip(third)]) {
    expect(clip.status).toBe('saved')
    const file = await probe(clip.path)
    expect(file).toMatchObject({ size: clip === afterQuit ? '640 × 400' : '800 × 500', tracks: ['audio', 'video'] })
    expect(file.frames).toBeGreaterThan(0)
  }
})

test('a clip begun in the notch goes on in windows when its helper fails', async () => {
  const helper = await controlHelper()
  // Registered before the app starts, so the helper is stopped even if the launch fails.
  onTestFinished(helper.stop)
  const { app, page } = await signedInApp({ app: { env: { VEMRA_NOTCH_AS_MAC: '1', ...helper.env } } })
  const shown = () => JSON.stringify(helper.view())
  await page.getByRole('navigation', { name: 'Main' }).waitFor()

  await app.press('menuItem', 'New clip')
  await expect.poll(shown).toContain('Default microphone')
  helper.say({ type: 'clip-source', source: 'window' })
  await expect.poll(shown).toContain(PLAN_WINDOW)
  helper.say({ type: 'clip-pick', row: 'window', option: 'window:101:0' })
  helper.say({ type: 'clip-switch', row: 'bubble', on: true })
  helper.say({ type: 'clip-action', action: 'start' })
  await expect.poll(helper.view).toMatchObject({ kind: 'clip-recording' })
  await moreIsRecorded(app)
  helper.say({ type: 'clip-action', action: 'pause' })
  await expect.poll(helper.view).toMatchObject({ paused: true })
  expect(helper.runs[0]?.commands.map(({ type }) => type)).toEqual(
    expect.arrayContaining(['clip-window-picture', 'bubble']),
  )
  await expect.poll(() => smallWindows(app)).toEqual(['#clip-capture'])

  // Until now the capture page was the only small window. This message makes the app open the
  // panel and the bubble itself, with the paused clip still to be finished.
  helper.say({ type: 'placed', ok: false })
  const panel = await app.window('#clip-panel')
  await app.window('#clip-bubble')
  await button(panel, 'Done').press('Enter')
  await button(panel, 'Open clip').press('Enter')
  await page.getByText(`· ${PLAN_WINDOW}`).waitFor()
  await videoReady(page)
})
