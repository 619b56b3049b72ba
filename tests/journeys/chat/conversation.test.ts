/*
 * Follows conversations as they move between the chat page, floating windows, projects and
 * workspaces, while answers run, fail or are stopped. Commands given to the platform decide how
 * the next answers behave or make a colleague write, so each has to run before the step that
 * depends on it. The page is checked by what it shows, and the platform's count of running answers
 * confirms that a stop reached it. Within a test, the chat left open by one step is the one the
 * next step works on.
 */
import { expect, test } from 'vitest'
import { agentRuns } from '../../../stand_in/platform/agents/agent-run'
import { runCommand } from '../../../stand_in/platform/commands'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import {
  chatBar,
  chatEntry,
  chatList,
  conversation,
  floatChat,
  goToArea,
  messageBox,
  openChat,
  openChatArea,
  sendMessage,
} from './chat-screen'

test('an answer keeps running through a change of area, in a window and back on the page, until it is stopped', async () => {
  const { page, platform } = await signedInApp({ platform: { wordMs: 0 } })
  const chat = conversation(page)
  await openChatArea(page)
  await page.getByRole('complementary').getByRole('button', { name: 'New chat' }).click()
  // Set before the message goes out. The answer then gets as far as its heading and stays
  // unfinished, so there is still something to stop after the moves below.
  runCommand('answers silent', platform)
  await sendMessage(chat, 'Write the report')
  await chat.getByRole('heading', { name: 'Stalls' }).waitFor()
  await messageBox(chat).fill('And the foyer?')
  await expectAccessible(page)

  await goToArea(page, 'Calls')
  await chatBar(page).locator('[aria-pressed]').click()
  // The window may still carry the name of a new chat or already that of its first message, so
  // either is accepted.
  const window = page.getByRole('region', { name: /^(New chat|Write the report)$/ })
  await window.getByRole('heading', { name: 'Stalls' }).waitFor()
  expect(await messageBox(window).inputValue()).toBe('And the foyer?')
  await expectAccessible(page)

  await window.getByRole('button', { name: 'Open on the chat page' }).click()
  await chat.getByRole('button', { name: 'Stop' }).click()
  await chat.getByText('You stopped this answer.').waitFor()
  // The note on the page could appear while the platform went on answering, so the run itself has
  // to be gone as well.
  await expect.poll(() => agentRuns(platform).running).toBe(0)

  runCommand('answers no-credits', platform)
  // The draft written during the first answer is sent here. It is refused, and its text has to be
  // back in the box.
  await messageBox(chat).press('Enter')
  await chat.getByRole('alert').getByText('used up its credits').waitFor()
  expect(await messageBox(chat).inputValue()).toBe('And the foyer?')

  runCommand('answers normal', platform)
  await sendMessage(chat, 'Research panels')
  await chat.getByRole('button', { name: '5 steps' }).waitFor()
  // The lookahead rejects the row if "unread" follows anywhere, since an answer that arrives in
  // the open chat counts as read.
  await expect.poll(() => chatEntry(page, 'Vemra').textContent()).toMatch(/^Vemra, Three kinds(?!.*unread)/)
  const messages = chat.getByRole('log').getByText(/^(Write the report|Research panels|And the foyer\?)$/)
  // One each for the stopped, the refused and the answered message. The pattern is anchored, so an
  // answer that merely quotes one of them isn't counted.
  await expect.poll(() => messages.count()).toBe(3)
  await chat.getByRole('alert').getByText('used up its credits').waitFor() // The refused message is nowhere else.
})

test('a group chat starts in a project, takes more members, and shows what a colleague writes', async () => {
  const { page, platform } = await signedInApp({ platform: { wordMs: 0 } })
  await chatBar(page).getByRole('button', { name: 'New chat' }).click()
  for (const name of ['Survey', 'Idris Okonjo', 'Chloé Bertrand']) await page.getByRole('checkbox', { name }).check()
  await page.getByRole('button', { name: 'Add to project' }).click()
  await page.getByRole('option').first().waitFor()
  await expectAccessible(page)
  await page.keyboard.type('sundial')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Start chat' }).click()

  const window = page.getByRole('region', { name: 'Survey, Idris' })
  // Three were ticked, but the chat starts without Chloé Bertrand and says so, instead of failing
  // as a whole.
  await window.getByText('Chloé Bertrand wasn’t added.').waitFor()
  await messageBox(window).and(page.locator(':focus')).waitFor()
  await window.getByRole('button', { name: 'Open on the chat page' }).click()
  await chatList(page).getByRole('list', { name: 'Sundial Hotels' }).waitFor()

  const chat = conversation(page)
  await chat.getByRole('button', { name: 'Add agents or people' }).click()
  for (const name of ['Tender', 'Priya Raman']) await page.getByRole('checkbox', { name }).check()
  await expectAccessible(page)
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await page.getByRole('region', { name: 'Members 4' }).getByText('Priya Raman').waitFor()
  // Waits until the picker's checkboxes have left the page, so that the check below sees the
  // members alone.
  await page.getByRole('checkbox').first().waitFor({ state: 'detached' })
  await expectAccessible(page)
  await page.keyboard.press('Escape')

  await sendMessage(chat, 'Hello')
  await chat.getByText('This is Tender.').waitFor()
  await chat.getByRole('button', { name: '5 members' }).waitFor()

  runCommand('colleague See you at three', platform)
  await page.getByRole('button', { name: 'Chat history' }).click() // Reads the list without waiting for the poll.
  await chat.getByText('See you at three').waitFor()
  await chat.getByRole('log').getByText('Idris Okonjo').waitFor()
})

test('the palette finds a chat, which is then read, and goes on working in another workspace', async () => {
  const { page, platform } = await signedInApp({ platform: { wordMs: 0 } })
  const chat = conversation(page)
  await chatBar(page).waitFor()
  await page.keyboard.press('Control+k')
  // The search is typed in two halves with a click on the icon between them. "balcony" is complete
  // only if that click leaves the focus in the field.
  await page.keyboard.type('balc')
  await page.getByRole('dialog').locator('svg').first().click() // The magnifier belongs to the field.
  await page.keyboard.type('ony')
  await page.getByRole('option', { name: /Balcony echo/ }).waitFor()
  await expectAccessible(page)
  await page.keyboard.press('Enter')
  await chat.getByRole('separator', { name: 'New messages' }).waitFor()
  await messageBox(chat).and(page.locator(':focus')).waitFor()
  await expect.poll(() => chatEntry(page, 'Balcony echo').textContent()).not.toContain('unread')
  // Opening one chat must mark that one as read and no other, so Tender still has to be unread.
  expect(await chatEntry(page, 'Tender').textContent()).toContain('unread')

  const window = await floatChat(page, 'Studio day')
  await page.keyboard.press('Escape')
  await window.waitFor({ state: 'detached' })
  await openChat(page, 'Balcony echo')

  await page.evaluate((id) => vemra.workspace.choose(id), platform.company.workspaces.quietSchools.id)
  await chatEntry(page, 'School visits').waitFor()
  // count answers at once, so the row of the other workspace is waited for first. Before that,
  // Tender could still be listed.
  expect(await chatEntry(page, 'Tender').count()).toBe(0)
  // The column now lists another workspace, yet the conversation opened before the switch still
  // sends and gets its answer.
  await sendMessage(chat, 'Still there?')
  await chat.getByText('This is Survey.').waitFor()
})
