import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { expectAccessible } from '../expect-accessible'
import { smallWindows, windowState } from '../floating/small-windows'
import type { RunningApp } from '../launch-app'
import { signedInApp } from '../signed-in-app'
import { colorsAt, moreIsRecorded, newestClip, probe, toneLevel } from './clip-files'
import {
  openPanel,
  PLAN_WINDOW,
  panelFits,
  pickArea,
  pickSource,
  pickWindow,
  setupReady,
  startRecording,
} from './clip-panel'
import { button, videoReady } from './clips-screen'

/** One track can start or end this much before the other. */
const TRACK_SLACK_SECONDS = 2
const FRAME_RATE = 30

async function pauseAndResume(app: RunningApp, panel: Page) {
  await moreIsRecorded(app)
  await button(panel, 'Pause').press('Enter')
  await button(panel, 'Resume').press('Enter')
  await button(panel, 'Pause').waitFor()
  await moreIsRecorded(app)
}

/** Opens the saved clip in the main window, closes the panel, and returns the clip's file. */
async function openSaved(app: RunningApp, panel: Page, { size, facts }: { size: string; facts: string }) {
  await button(panel, 'Open clip').waitFor()
  await panelFits(panel)
  await panel.keyboard.press('Enter')
  await app.page.getByText(`· ${facts}`).waitFor()
  await videoReady(app.page)

  const { path, durationMs } = newestClip(app)
  const file = await probe(path)
  expect(file).toMatchObject({ size, tracks: ['audio', 'video'] })
  // A busy machine drops frames, and the tracks can differ by as much as it has lost.
  const lostSeconds = Math.max(0, Number(durationMs) / 1000 - file.frames / FRAME_RATE)
  expect(Math.abs(file.soundSeconds - file.pictureSeconds)).toBeLessThan(TRACK_SLACK_SECONDS + lostSeconds)

  await panel.keyboard.press('Escape')
  await expect.poll(() => windowState(app, '#clip-panel')).toMatchObject({ visible: false })
  await expect.poll(() => smallWindows(app)).toEqual(['#clip-panel'])
  await app.takeRecorded('powerSaveBlocker.stop')
  return path
}

test('records the screen with the computer’s sound, and then a part of it', async () => {
  const { app, page } = await signedInApp({ app: { env: { VEMRA_COMPUTER_SOUND: '1' } } })
  const panel = await openPanel(app)
  await panel.getByRole('switch', { name: 'Computer sound' }).check()
  await expectAccessible(panel)
  await startRecording(panel)

  // Only the capture page gets the screen, and only while a clip starts.
  const askForScreen = () => navigator.mediaDevices.getDisplayMedia().then(String, (error) => error.name)
  expect(await page.evaluate(askForScreen)).toBe('NotAllowedError')
  expect(await (await app.window('#clip-capture')).evaluate(askForScreen)).toBe('NotAllowedError')

  await pauseAndResume(app, panel)
  await app.press('menuItem', 'Stop clip')
  const mixed = await openSaved(app, panel, { size: '800 × 500', facts: 'Whole screen' })
  // The computer's tone is at half its level of 0.4, under the microphone's beeps.
  const computerLevel = await toneLevel(mixed, 3000)
  expect(computerLevel).toBeGreaterThan(0.1)
  expect(computerLevel).toBeLessThan(0.35)
  expect(await toneLevel(mixed, 400)).toBeGreaterThan(0.02)

  await page.getByRole('button', { name: 'New clip' }).click()
  await setupReady(panel)
  // The dimmed screen gives way to the system's settings, which this system then turns out not to have.
  await pickArea(app, panel)
  await panel.evaluate(() => vemra.clips.openPermissionSettings('screen').catch(() => {}))
  await expect.poll(() => smallWindows(app)).toEqual(['#clip-panel'])
  const area = await pickArea(app, panel)
  await area.mouse.click(100, 100, { button: 'right' }) // It begins no other part.
  await startRecording(panel)
  await area.getByText('Recording this part').waitFor()
  await pauseAndResume(app, panel)
  await button(panel, 'Done').click()
  const path = await openSaved(app, panel, { size: '400 × 200', facts: 'Part of the screen' })
  // The screen's four colours meet at 300, 150 of the part.
  const aroundTheMiddle = [
    [290, 140],
    [310, 140],
    [290, 160],
    [310, 160],
  ] as const
  expect(await colorsAt(path, aroundTheMiddle)).toEqual(['r', 'b', 'rg', 'rb'])
})

test('the buttons of a saved clip stay where they are while its link is made', async () => {
  const { app, platform } = await signedInApp()
  const panel = await openPanel(app)
  await startRecording(panel)
  await moreIsRecorded(app)
  await button(panel, 'Done').click()
  async function newClipTop() {
    await panelFits(panel)
    return (await button(panel, 'New clip').boundingBox())?.y
  }
  await button(panel, 'New clip').waitFor()
  const top = await newClipTop()
  platform.faults.add({ kind: 'drop', path: '/api/desktop/clips' })
  await button(panel, 'Copy link').click()
  await button(panel, 'Cancel').waitFor()
  expect(await newClipTop()).toBe(top)
  platform.faults.clear()
  await button(panel, 'Link copied').waitFor()
  expect(await newClipTop()).toBe(top)
})

test('records a window with the bubble until it closes, and then the camera', async () => {
  const { app } = await signedInApp()
  const panel = await openPanel(app)
  await pickWindow(panel)
  await panel.getByRole('switch', { name: 'Camera bubble' }).check()
  await startRecording(panel)
  const bubble = await app.window('#clip-bubble')
  await bubble.waitForFunction(() => document.querySelector('video')?.currentTime)
  await app.press('dragWindow', new URL(bubble.url()).hash, 1300, 100)
  await pauseAndResume(app, panel)
  await app.press('closeOtherWindow', PLAN_WINDOW)
  await panel.getByText('The window closed').waitFor()
  const path = await openSaved(app, panel, { size: '640 × 400', facts: PLAN_WINDOW })
  // The green camera has moved from the bottom left of the blue window to its top right.
  expect(
    await colorsAt(path, [
      [70, 360],
      [570, 100],
    ]),
  ).toEqual(['b', 'g'])

  await openPanel(app)
  await pickSource(panel, 'Camera only')
  await app.press('device', 'camera', 'unplugged')
  await button(panel, 'Start recording').click()
  await panel.getByText('That camera isn’t connected.').waitFor()
  await app.press('device', 'camera', 'connected')
  await button(panel, 'Try again').press('Enter')
  await setupReady(panel)
  await pickSource(panel, 'Camera only')
  await startRecording(panel)
  await pauseAndResume(app, panel)
  await button(panel, 'Done').click()
  await openSaved(app, panel, { size: '1280 × 720', facts: 'Camera' })
})
