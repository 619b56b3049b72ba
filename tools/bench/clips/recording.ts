/*
 * Measures what the camera bubble costs while a window is recorded. One launched app records two
 * clips in turn: about 5 s without the bubble, then about 20 s with it. The time between frames is
 * worked out from the finished files, while memory is read from the live processes 5 s and 20 s
 * into the second clip.
 */
import { readFileSync } from 'node:fs'
import { setTimeout as sleep } from 'node:timers/promises'
import { newestClip, probe } from '../../../tests/journeys/clips/clip-files'
import { openPanel, pickWindow, setupReady, startRecording } from '../../../tests/journeys/clips/clip-panel'
import { button } from '../../../tests/journeys/clips/clips-screen'
import type { RunningApp } from '../../../tests/journeys/launch-app'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import type { Figure } from '../figure'

const EARLY_MS = 5000
const LATE_MS = 20_000

/** A window's clip with the bubble drawn in, against one without. */
export async function measure(): Promise<Figure[]> {
  const { app, stop } = await launchWithPlatform()
  try {
    const panel = await openPanel(app)
    // Waits for the "Open clip" button before it looks for the newest file, so that it probes the
    // clip just ended and not an earlier one. 150 frames in 5 s of picture give 33.3 ms.
    async function finishAndMeasureFrameMs() {
      await button(panel, 'Done').click()
      await button(panel, 'Open clip').waitFor()
      const { frames, pictureSeconds } = await probe(newestClip(app).path)
      return (pictureSeconds * 1000) / frames
    }

    await pickWindow(panel)
    await startRecording(panel)
    await sleep(EARLY_MS)
    const plain = { name: 'without it', value: await finishAndMeasureFrameMs() }

    await button(panel, 'New clip').click()
    await setupReady(panel)
    await pickWindow(panel)
    await panel.getByRole('switch', { name: 'Camera bubble' }).check()
    await startRecording(panel)
    await sleep(EARLY_MS)
    // Taken 5 s in rather than at the start, so that what the recording sets up first doesn't
    // count as growth.
    const early = { name: 'after 5 s', value: await residentMb(app) }
    // Sleeps only the remaining 15 s. The clip is finished further down, while the figures are put
    // together, so both readings see it still recording.
    await sleep(LATE_MS - EARLY_MS)
    const lateMb = await residentMb(app)
    return [
      {
        name: 'Time between frames with the bubble',
        unit: 'ms',
        value: await finishAndMeasureFrameMs(),
        baseline: plain,
      },
      { name: 'Memory of main and the pages 20 s into a clip', unit: 'MB', value: lateMb, baseline: early },
    ]
  } finally {
    await stop()
  }
}

/** Of the processes, since video frames lie outside a page's heap. */
async function residentMb({ page, pid }: RunningApp): Promise<number> {
  // Without a browser behind the page, the list of processes stays empty and only main is counted.
  const devtools = await page.context().browser()?.newBrowserCDPSession()
  const { processInfo = [] } = (await devtools?.send('SystemInfo.getProcessInfo')) ?? {}
  // The browser's list supplies the pages' renderers, and main's id comes from the app. Other
  // kinds, such as the GPU process, are left out.
  const pids = [pid, ...processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => id)]
  const kilobytes = pids.map((id) => Number(/VmRSS:\s*(\d+)/.exec(readFileSync(`/proc/${id}/status`, 'utf8'))?.[1]))
  // Adds up kilobytes: 204,800 and 307,200 make 500 MB. Memory that processes share counts once
  // for each of them.
  return kilobytes.reduce((sum, each) => sum + each) / 1024
}
