/*
 * Measures the main-thread time that one streamed piece costs the page, late in an answer of about
 * 10,000 characters and in one of about 500. Each run launches the app, scripts the agent's answer
 * as a head, the marker START and a tail, and asks a question. Once the marker shows, the time
 * spent over the next 80 pieces is divided by 80.
 */
import type { Page } from 'playwright-core'
import { agentRuns } from '../../../stand_in/platform/agents/agent-run'
import { askQuestion, openAsk, openFullReviewCall } from '../../../tests/journeys/calls/open-call'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import type { Figure } from '../figure'
import { mainThreadMs } from '../main-thread-ms'

const PARAGRAPH = `The edge of the **balcony** throws the sound back late [0:21], and the audience hears an echo. Panels would
take it away, as [the guide](https://guides.example.com/panels) explains.

- About forty square metres [0:40]
- Samples in four colours

`
/** Long enough for every piece to get a frame of its own. */
const WORD_MS = 25
const MEASURED_PIECES = 80

/** What the page spends on one more word of a streamed answer, when the answer is short and when it is long. */
export async function measure(): Promise<Figure[]> {
  return [
    {
      name: 'A piece of an answer, at 10,000 characters',
      unit: 'ms',
      value: await pieceCostMs(10_000),
      baseline: { name: 'at 500', value: await pieceCostMs(500) },
    },
  ]
}

async function pieceCostMs(chars: number): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform({ platform: { wordMs: WORD_MS } })
  try {
    await signInAsMaren(page, platform)
    await openFullReviewCall(page)
    await openAsk(page)
    // A paragraph has about 245 characters, so 500 gives 2 paragraphs and 10,000 gives 41.
    const head = `${PARAGRAPH.repeat(Math.round(chars / PARAGRAPH.length))}START\n\n`
    // Four paragraphs, about 148 words: at a word a piece, the stream is still running when the
    // 80th measured piece arrives.
    const tail = PARAGRAPH.repeat(MEASURED_PIECES / 20)
    agentRuns(platform).script = { steps: [{ text: head + tail }] }
    await askQuestion(page, 'Tell me everything')
    // The long head has some 1,500 words, which take about 38 s at 25 ms each.
    await page.getByRole('log').getByText('START').waitFor({ timeout: 120_000 })
    return await costPerPieceMs(page)
  } finally {
    await stop()
  }
}

async function costPerPieceMs(page: Page): Promise<number> {
  // Counts from the moment it subscribes. If fewer pieces were left in the stream, the promise
  // would stay pending.
  const piecesArrived = `new Promise((resolve) => {
    let pieces = 0
    vemra.ask.onPiece(() => ++pieces === ${MEASURED_PIECES} && resolve())
  })`
  return (await mainThreadMs(page, () => page.evaluate(piecesArrived))) / MEASURED_PIECES
}
