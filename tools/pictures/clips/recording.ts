/*
 * Pictures the recording of a clip, from the setup through countdown, recording and saving to the
 * finished upload, with the windows that belong to it. fromSetup opens the panel, lets the entry
 * bring about its state, and waits until the panel fits its content. Short-lived states are held
 * by disabling a method of MediaRecorder in the capture window or by dropping requests.
 */
import { SIGNED_RESUMABLE_PATH } from '../../../src/main/clips/sharing/create-clip-tus'
import { moreIsRecorded } from '../../../tests/journeys/clips/clip-files'
import {
  openPanel,
  PLAN_WINDOW,
  panelFits,
  pickArea,
  pickSource,
  pickWindow,
  startRecording,
} from '../../../tests/journeys/clips/clip-panel'
import { button } from '../../../tests/journeys/clips/clips-screen'
import type { Picture } from '../picture'

/** `bringAbout` starts at the setup. To picture another window than the panel, it returns that window's page. */
function fromSetup(name: string, bringAbout: Picture['show']): Picture {
  // The page that bringAbout receives is the panel, not the app's main page, which is ignored
  // here.
  return {
    name,
    async show(_page, app, platform) {
      const panel = await openPanel(app)
      const other = await bringAbout(panel, app, platform)
      // The panel changes its height with its state, so this check comes after bringAbout. It also
      // runs when another window is pictured.
      await panelFits(panel)
      return other ?? panel
    },
  }
}

export const PICTURES: readonly Picture[] = [
  fromSetup('clip-panel-setup', async () => {}),
  fromSetup('clip-panel-windows', async (panel) => {
    await pickWindow(panel)
    await panel.getByRole('switch', { name: 'Camera bubble' }).check()
  }),
  fromSetup('clip-panel-countdown', async (panel, app) => {
    await button(panel, 'Start recording').click()
    // A recorder that never starts holds the countdown at its end for a while.
    const capture = await app.window('#clip-capture')
    // It affects only calls made after it, so it has to be in place before the countdown runs out.
    await capture.evaluate('MediaRecorder.prototype.start = () => {}')
    await button(panel, 'Cancel').waitFor()
  }),
  fromSetup('clip-panel-recording', (panel) => startRecording(panel)),
  fromSetup('clip-panel-paused', async (panel) => {
    await startRecording(panel)
    await button(panel, 'Pause').click()
    await button(panel, 'Resume').waitFor()
  }),
  fromSetup('clip-panel-saving', async (panel, app) => {
    await startRecording(panel)
    // Disabled once the recording is running and before Done is clicked. The recorder then never
    // reports that it has stopped, and the panel stays at saving.
    await (await app.window('#clip-capture')).evaluate('MediaRecorder.prototype.stop = () => {}')
    await button(panel, 'Done').click()
    await panel.getByText('Saving the clip…').waitFor()
  }),
  fromSetup('clip-panel-ready', async (panel, app) => {
    await pickWindow(panel)
    await startRecording(panel)
    await moreIsRecorded(app)
    // Closing the recorded window ends the recording, so Open clip appears without a click on
    // Done. Something has to be recorded before that, which moreIsRecorded waits for.
    await app.press('closeOtherWindow', PLAN_WINDOW)
    await button(panel, 'Open clip').waitFor()
  }),
  fromSetup('clip-panel-uploading', async (panel, app, platform) => {
    await startRecording(panel)
    await moreIsRecorded(app)
    await button(panel, 'Done').click()
    // Added after the clip is finished and before the link is asked for. Without a slash at the
    // end the path covers the request that creates the upload, so the connection is lost from the
    // first request on.
    platform.faults.add({ kind: 'drop', path: SIGNED_RESUMABLE_PATH })
    await button(panel, 'Copy link').click()
    await panel.getByText('Waiting for a connection…').waitFor()
  }),
  fromSetup('clip-panel-failed', async (panel, app) => {
    await pickSource(panel, 'Camera only')
    // The camera is refused before the start, since it is the start that asks for it; Camera only
    // leaves nothing else to record.
    await app.press('device', 'camera', 'refused')
    await button(panel, 'Start recording').click()
    await button(panel, 'Try again').waitFor()
  }),
  fromSetup('clip-area-picking', (panel, app) => pickArea(app, panel)),
  fromSetup('clip-area-recording', async (panel, app) => {
    const area = await pickArea(app, panel)
    await startRecording(panel)
    // Returned so that the area's window is pictured and not the panel.
    return area
  }),
  fromSetup('clip-bubble', async (panel, app) => {
    await panel.getByRole('switch', { name: 'Camera bubble' }).check()
    await startRecording(panel)
    const bubble = await app.window('#clip-bubble')
    // The time is 0 until the video plays and undefined while there is no video. Both count as
    // false, so the wait ends when the camera's picture is moving.
    await bubble.waitForFunction(() => document.querySelector('video')?.currentTime)
    return bubble
  }),
]
