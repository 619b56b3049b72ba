/*
 * Puts questions about a call to the ask panel and follows the answers, both in the log on screen
 * and in the platform's count of running agents. Commands to the platform switch how the next
 * answers behave: silent, refused for lack of credits, or broken off. `askPanel` opens the panel
 * on the same call for both tests.
 */
import { expect, test } from 'vitest'
import { agentRuns } from '../../../stand_in/platform/agents/agent-run'
import { runCommand } from '../../../stand_in/platform/commands'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { askQuestion, openAsk, openFullReviewCall } from './open-call'

const QUESTION = 'What would the panels cost?'

async function askPanel() {
  const { page, platform } = await signedInApp({ platform: { wordMs: 1 } })
  await openFullReviewCall(page)
  await openAsk(page)
  return { page, platform, log: page.getByRole('log'), box: page.getByRole('textbox', { name: 'Your question' }) }
}

test('an answer cites moments and offers next steps; it can be stopped, and the conversation is kept', async () => {
  const { page, platform, log } = await askPanel()
  await expectAccessible(page)
  await askQuestion(page, QUESTION)
  await log.getByRole('link', { name: /^Choosing acoustic panels/ }).waitFor()
  await expectAccessible(page)

  const quote = log.getByRole('paragraph').filter({ hasText: 'Between eighteen' })
  // The button in a quote leads to its moment in the recording, and the transcript marks the
  // matching line as current.
  await quote.getByRole('button', { name: /in the recording$/ }).click()
  await page.locator('li[aria-current]').filter({ hasText: 'Between eighteen' }).waitFor()

  runCommand('answers silent', platform)
  await log.getByRole('button', { name: 'What was decided?' }).click()
  await log.getByText('The board decides').waitFor()
  await page.getByRole('button', { name: 'Stop', exact: true }).click()
  await log.getByText('You stopped this answer.').waitFor()
  // The message on screen isn't enough: the run must end on the platform too, or it would go on
  // working for nobody.
  await expect.poll(() => agentRuns(platform).running).toBe(0)

  // Leaving the call closes the connection, too.
  await askQuestion(page, 'Who does what next?')
  await log.getByText('Send the board a link').waitFor()
  await page.getByRole('button', { name: 'Back to calls' }).click()
  await expect.poll(() => agentRuns(platform).running).toBe(0)

  await openFullReviewCall(page)
  await openAsk(page)
  // A count of exactly one after reopening catches both a lost entry and one that is shown twice,
  // such as a live and a kept copy.
  for (const text of [QUESTION, 'Between eighteen', 'What was decided?', 'The board decides', 'Who does what next?']) {
    expect(await log.getByText(text).count()).toBe(1)
  }
})

test('a refused question returns to the box, and a broken answer keeps what came', async () => {
  const { page, platform, log, box } = await askPanel()
  runCommand('answers no-credits', platform)
  await askQuestion(page, QUESTION)
  await page.getByRole('alert').getByText('used up its credits').waitFor()
  // The question is back in the box, which is why a bare Enter can send it again below.
  expect(await box.inputValue()).toBe(QUESTION)

  runCommand('answers break', platform)
  await box.press('Enter')
  await page.getByRole('alert').getByText('broke off').waitFor()
  await log.getByText('Not answered').waitFor()
  await log.getByText('About forty square metres').waitFor()
  // The question was sent twice but appears once, so the refused attempt has left no entry behind.
  expect(await log.getByText(QUESTION).count()).toBe(1)
  await expectAccessible(page)
})
