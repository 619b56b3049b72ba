/*
 * Measures the main-thread time per typed key and per streamed piece in three chats: a new one,
 * one with 200 messages and one with every card. Each chat gets a freshly launched app, where a
 * sentence is typed twice, the second time measured, and a sent message then brings a scripted
 * answer. The totals are divided by the number of keys and pieces, and the new chat's costs are
 * the baseline for the others.
 */
import type { Page } from 'playwright-core'
import { agentRuns } from '../../../stand_in/platform/agents/agent-run'
import { conversation, messageBox, openChat, openChatArea, sendMessage } from '../../../tests/journeys/chat/chat-screen'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import type { Figure } from '../figure'
import { mainThreadMs } from '../main-thread-ms'

/** Long enough for every piece and every key to get a frame of its own. */
const PAUSE_MS = 25
const MEASURED_PIECES = 120
const SENTENCE = 'The edge of the balcony throws the sound back late, and the audience hears an echo.'

/** What a keystroke and a streamed piece cost in the chat of 200 messages, in the one with every card, and in an empty one. */
export async function measure(): Promise<Figure[]> {
  const empty = await costsIn((page) =>
    page.getByRole('complementary').getByRole('button', { name: 'New chat' }).click(),
  )
  const long = await costsIn((page) => openChat(page, 'Survey'))
  const cards = await costsIn((page) => openChat(page, 'Next steps for the hall'))
  const figure = (name: string, costs: typeof empty, cost: keyof typeof empty): Figure => ({
    name,
    unit: 'ms',
    value: costs[cost],
    baseline: { name: 'in an empty chat', value: empty[cost] },
  })
  return [
    figure('A keystroke, in a chat of 200 messages', long, 'keyMs'),
    figure('A streamed piece, in a chat of 200 messages', long, 'pieceMs'),
    figure('A keystroke, in a chat with every card', cards, 'keyMs'),
    figure('A streamed piece, in a chat with every card', cards, 'pieceMs'),
  ]
}

/**
 * `open` has to leave the page in the chat to be measured; everything after it is the same for all
 * three.
 */
async function costsIn(open: (page: Page) => Promise<void>) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { wordMs: PAUSE_MS } })
  try {
    await signInAsMaren(page, platform)
    await openChatArea(page)
    await open(page)
    const chat = conversation(page)
    await messageBox(chat).pressSequentially(SENTENCE) // Warms up.
    // These keys go to whatever has the focus, which is the message box since the warm-up. The
    // second sentence lands behind the first.
    const typingMs = await mainThreadMs(page, () => page.keyboard.type(SENTENCE, { delay: PAUSE_MS }))

    // Set before the message is sent, since that starts the answer. Fifteen sentences of 16 words
    // make 240 words, enough at a word a piece for the 20 skipped and the 120 measured.
    agentRuns(platform).script = { steps: [{ text: `${SENTENCE}\n\n`.repeat(15) }] }
    await sendMessage(chat, 'Tell me everything')
    // Waits out the first pieces, so that sending the message and starting the answer stay out of
    // the measured time.
    await page.evaluate(piecesArrived(20))
    const streamingMs = await mainThreadMs(page, () => page.evaluate(piecesArrived(MEASURED_PIECES)))
    // The sentence has 83 characters, so 166 ms of typing would be 2 ms a key.
    return { keyMs: typingMs / SENTENCE.length, pieceMs: streamingMs / MEASURED_PIECES }
  } finally {
    await stop()
  }
}

/**
 * Builds a script whose promise resolves at the given piece, counted from when it subscribes. A
 * stream that ends sooner would leave it pending.
 */
const piecesArrived = (count: number) => `new Promise((resolve) => {
  let pieces = 0
  vemra.chat.onPiece(() => ++pieces === ${count} && resolve())
})`
