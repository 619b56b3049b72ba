/*
 * Measures how much main-thread work one more line costs a live transcript, once when it is short
 * and once when it is long. `measure` brings the app to a paused call, so that nothing else feeds
 * the log, and then runs `costOfNewLine` three times on the same page. A run first resets the
 * transcript to the wanted length, then pushes lines one by one and reads the page's task counter
 * around each. The median of those differences is the figure.
 */
import { IPC_CHANNELS } from '../../../src/bridge/contract'
import type { LiveCallUpdate, LiveLine } from '../../../src/bridge/recorder/live-call'
import { type AppWithPlatform, launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { simulatedCalls } from '../../../tests/journeys/recorder/simulated-calls'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

/**
 * The transcript grows while it is measured, so a figure covers a short stretch and not one exact
 * length: the run at 100 adds the lines with index 100 to 199.
 */
const NEW_LINES = 100

/** What a new line costs the live view at line 10,000, against line 100. */
export async function measure(): Promise<Figure[]> {
  const launched = await launchWithPlatform(simulatedCalls())
  const { page, platform, stop } = launched
  try {
    await signInAsMaren(page, platform)
    await page.getByRole('button', { name: /^Open live call/ }).click()
    await page.getByRole('button', { name: 'Pause' }).click() // The simulation falls silent.
    await page.getByRole('button', { name: 'Resume' }).waitFor()
    await page.getByText('Vemra told everyone').waitFor() // The last thing that moves the layout.
    await costOfNewLine(launched, 100) // Warms the code up.
    const short = await costOfNewLine(launched, 100)
    const long = await costOfNewLine(launched, 10_000)
    return [
      {
        name: 'A new live line at line 10,000',
        unit: 'ms',
        value: long,
        baseline: { name: 'at line 100', value: short },
      },
    ]
  } finally {
    await stop()
  }
}

/** The page's main thread time from a line's arrival to the end of the frame that shows it. */
async function costOfNewLine({ app, page }: AppWithPlatform, lineCount: number): Promise<number> {
  const session = await page.context().newCDPSession(page)
  // Thread ticks count the time the thread really works, so the frames that `show` waits through
  // don't add idle time to the cost.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  async function busyMs() {
    const { metrics } = await session.send('Performance.getMetrics')
    // The metric comes in seconds. If it is missing the result is NaN, since a zero would pass for
    // a measurement.
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN)
  }
  async function show(update: LiveCallUpdate, lastLine: LiveLine) {
    await app.press('pushToPage', IPC_CHANNELS.recorderLiveChanged, update)
    await page.evaluate(async (text) => {
      const log = document.querySelector('[role=log]')
      // The element may hold more than the line's words, so only the end of its text is compared.
      // While there is no log the answer is undefined and the loop waits on.
      const isShown = () => log?.lastElementChild?.lastElementChild?.textContent?.endsWith(text)
      for (let frame = 0; !isShown(); frame++) {
        if (frame > 1_000) throw new Error('The line never showed')
        await new Promise(requestAnimationFrame)
      }
      await new Promise(requestAnimationFrame)
      // A log that stopped following its end would do different work, so the run fails. One pixel
      // is allowed because scrollTop can be fractional while the two heights are rounded.
      if (log && log.scrollHeight - log.scrollTop - log.clientHeight > 1) throw new Error('The log left its end')
    }, lastLine.text)
  }

  const transcript = Array.from({ length: lineCount }, (_, index) => lineAt(index))
  // The reset ends at index lineCount - 1 and the loop goes on at lineCount, so no id comes twice
  // within a run.
  await show({ type: 'reset', live: { meetingId: 'bench', transcript, raised: [] } }, lineAt(lineCount - 1))
  const costs: number[] = []
  for (let index = lineCount; index < lineCount + NEW_LINES; index++) {
    const before = await busyMs()
    await show({ type: 'line', line: lineAt(index) }, lineAt(index))
    costs.push((await busyMs()) - before)
  }
  await session.detach()
  return median(costs)
}

/**
 * The same index gives the same line, which lets the caller push one copy and wait for the text of
 * another. Index 101 is spoken by Idris Okonjo and starts at 303.
 */
function lineAt(index: number): LiveLine {
  const speaker = index % 2 === 0 ? 'Maren Solberg' : 'Idris Okonjo'
  return { id: `line-${index}`, startedAt: index * 3, speaker, text: `We measured seat number ${index}.`, final: true }
}
