/*
 * Holds what a simulated user does with calls and chats. The acts on calls open one from somewhere
 * down the list and then read it or ask about it, while the acts on chats send messages made by
 * `message` and wait for the answers. New words go into the questions and messages, so the
 * conversations keep differing. Waiting for an answer to end matters, because the next act would
 * otherwise begin in the middle of it.
 */
import { runCommand } from '../../../../stand_in/platform/commands'
import { askQuestion } from '../../../../tests/journeys/calls/open-call'
import { conversation, messageBox } from '../../../../tests/journeys/chat/chat-screen'
import type { Act, User } from './user'

const TOPICS = ['Hello', 'Research', 'An invoice for', 'A task for', 'A dashboard for', 'A report on']
const CARDS = ['yes or no', 'one choice', 'several choices', 'text']
const PROPOSALS = ['email', 'recap', 'slack', 'task', 'scorecard', 'deck', 'import', 'rename', 'folder', 'slides']

async function openNewCall({ page, goTo, pick, clickAny, below }: User) {
  await goTo('Calls')
  await page
    .getByRole('navigation', { name: 'Calls' })
    .getByRole('button', { name: pick([/^My calls/, /^Team calls/]) })
    .click()
  // The wheel scrolls whatever lies under the pointer, so the pointer has to be over the list
  // first.
  await page.getByRole('article').first().hover()
  // Scrolls a varying distance, up to 11 turns or 16,500 pixels, so that different calls get
  // opened. The short pauses give the list time to load more.
  for (let turns = below(12); turns > 0; turns -= 1) {
    await page.mouse.wheel(0, 1_500)
    await page.waitForTimeout(60)
  }
  await clickAny(page.getByRole('article').getByRole('heading').getByRole('button'))
  // The heading shows that the call itself is open, which the acts built on this rely on.
  await page.getByRole('heading', { name: 'Recording', exact: true }).waitFor()
}

async function readCall(user: User) {
  await openNewCall(user)
  await user.clickAny(user.page.getByRole('tablist', { name: 'Notes' }).getByRole('tab'))
  await user.clickAny(user.page.getByRole('button', { name: /^Play from/ }))
  await user.clickAround(4)
}

async function askAboutCall(user: User) {
  const { page } = user
  await openNewCall(user)
  await user.press('Ask about this call')
  await page.getByRole('log', { name: 'Conversation about this call' }).waitFor()
  await askQuestion(page, `What about ${user.newWords()}?`)
  // The button must be seen before its going means anything: right after the question it may not
  // be there yet, and the next wait would pass at once.
  await page.getByRole('button', { name: 'Stop', exact: true }).waitFor()
  await page.getByRole('button', { name: 'Stop', exact: true }).waitFor({ state: 'detached' })
}

async function lookAroundCalls(user: User) {
  await user.goTo('Calls')
  await user.clickAny(
    user.page.getByRole('complementary').getByRole('region', { name: 'Clients' }).getByRole('listitem'),
  )
  await user.clickAround(6)
}

function message({ pick, newWords }: User) {
  // All three texts are built before one is picked, so each message takes three sets of new words
  // from the user and uses one.
  const text = pick([
    `${pick(TOPICS)} ${newWords()}`,
    `Ask me ${pick(CARDS)}: ${newWords()}`,
    `Propose ${pick(PROPOSALS)}: ${newWords()}`,
  ])
  return text
}

async function send(user: User) {
  const box = messageBox(conversation(user.page))
  await box.fill(message(user))
  await box.press('Enter')
  await conversation(user.page).getByRole('button', { name: 'Stop' }).waitFor({ state: 'detached' })
}

async function startChat(user: User) {
  await user.goTo('Chat')
  await user.press('New chat', user.page.getByRole('complementary').first())
  await send(user)
  // About half of the new chats get a second message, so that some have a history to build on.
  if (user.below(2) === 0) await send(user)
  await user.clickAround(2)
}

async function openOldChat(user: User) {
  const { page } = user
  await user.goTo('Chat')
  // The comma and space in the name pick out the chats among the region's other buttons.
  await user.clickAny(page.getByRole('region', { name: 'Chats' }).getByRole('button', { name: /, / }))
  // An old chat loads its messages first. Sending before the log has settled would mix the two.
  await conversation(page).locator('[role=log][aria-busy=false]').waitFor()
  await send(user)
  await user.clickAround(3)
}

async function floatChat(user: User) {
  const { page } = user
  await user.press('Chat history')
  await user.clickAny(page.getByRole('dialog').getByRole('button'))
  await page.waitForTimeout(300)
  await user.clickAround(3)
}

async function hearFromColleague({ page, platform, newWords, press }: User) {
  // The message comes from the platform's side, so the app has to take in something it didn't ask
  // for.
  runCommand(`colleague ${newWords()}`, platform)
  await press('Chat history')
  await page.getByRole('dialog').waitFor()
  // Closes the history again, as it was opened only to have it drawn with the news.
  await page.keyboard.press('Escape')
}

/**
 * Opening and reading a call has two of these four places, and going back to an old chat has two
 * of the five in the next list.
 */
export const CALLS: readonly Act[] = [readCall, readCall, askAboutCall, lookAroundCalls]
export const CHATS: readonly Act[] = [startChat, openOldChat, openOldChat, floatChat, hearFromColleague]
