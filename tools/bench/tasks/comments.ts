/*
 * Times typing in the comment composer of a running app, and parsing a long body by calling
 * `commentParts` directly in this process, with no app involved. For typing, each number of
 * comments gets its own launch, and the `TIME_KEY` script runs in the page once per key press.
 * Both kinds of measurement repeat `RUNS` times and keep the median.
 */
import { commentParts } from '../../../src/renderer/tasks/panel/conversation/comment-format'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import { findTask } from '../../../tests/journeys/tasks/task-panel'
import { type Figure, median, timeOf } from '../figure'

const BODY_LENGTH = 100_000
const RUNS = 40

/** A key press in the composer under many comments, and reading a body that is made to slow a scan down. */
export async function measure(): Promise<Figure[]> {
  // The awaits inside this literal run one after another, so no two measurements compete for the
  // machine.
  return [
    {
      name: 'Key press under 1,000 comments',
      unit: 'ms',
      value: await measureKey(1_000),
      baseline: { name: 'under 10', value: await measureKey(10) },
    },
    {
      name: 'Reading 100,000 "["',
      unit: 'ms',
      value: await measureRead('['),
      baseline: { name: 'plain text', value: await measureRead('The echo is here. ') },
    },
  ]
}

async function measureRead(piece: string) {
  // `padEnd` repeats the piece and cuts the last copy, so both bodies have exactly the same
  // length. The plain sentence has 18 characters: 5,555 copies make 99,990, and "The echo i" fills
  // the rest.
  const body = ''.padEnd(BODY_LENGTH, piece)
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) times.push(await timeOf(() => commentParts(body, 'task')))
  return median(times)
}

async function measureKey(comments: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { comments } })
  try {
    await signInAsMaren(page, platform)
    await openTasks(page, 'Harbour Hall', 'Main hall')
    const panel = await findTask(page, 'Ask whether the organ stays where it is')
    await panel.getByRole('tab', { name: 'Conversation' }).click()
    await page.locator('[data-comment]').first().waitFor()
    // `TIME_KEY` inserts its letter wherever the focus is, so the composer has to keep it for the
    // whole loop. Nothing clears the text between runs.
    await page.locator('textarea[aria-label=Comment]').focus()
    const times: number[] = []
    for (let run = 0; run < RUNS; run++) times.push(await page.evaluate(TIME_KEY))
    return median(times)
  } finally {
    await stop()
  }
}

/** The page's work from the key to the end of the frame that shows it, without the wait for that frame. */
const TIME_KEY = `(async () => {
  await new Promise(requestAnimationFrame)
  const pressedAt = performance.now()
  document.execCommand('insertText', false, 'a')
  await new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = resolve
    port2.postMessage(null)
  })
  return performance.now() - pressedAt
})()`
