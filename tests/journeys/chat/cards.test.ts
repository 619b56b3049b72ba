/*
 * Answers the cards that a chat puts before somebody, in the three places where they appear: the
 * conversation, the draft panel beside it, and a floating window. Questions are answered one after
 * another and read again after a restart. Proposals are edited, posted, rejected or created, with
 * the platform's proposal store as proof of what was saved. The last steps open the gallery of
 * cards for a check of its accessibility.
 */
import { expect, test } from 'vitest'
import { proposalStore } from '../../../stand_in/platform/chat/cards/proposal-store'
import { runCommand } from '../../../stand_in/platform/commands'
import { stableId } from '../../../stand_in/platform/company/stable-id'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { conversation, draftPanel, floatChat, openChat, openChatArea, sendMessage } from './chat-screen'

const CARD_CHAT = 'Next steps for the hall'

test('each kind of question is answered by keyboard, and is still answered after a restart', async () => {
  const { page, relaunch } = await signedInApp({ platform: { wordMs: 0 } })
  await openChatArea(page)
  await openChat(page, CARD_CHAT)
  const chat = conversation(page)
  await draftPanel(page).getByRole('button', { name: 'Approve' }).waitFor()
  await expectAccessible(page)
  // The count is of all thanks in the conversation so far, so it grows by one with each question.
  // Waiting for “Stop” to go keeps the next answer from being given while a reply is still
  // running.
  async function answered(count: number) {
    await expect.poll(() => chat.getByText('Thanks, noted.').count()).toBe(count)
    await chat.getByRole('button', { name: 'Stop' }).waitFor({ state: 'detached' })
  }

  await chat.getByRole('button', { name: 'Book it' }).press('Enter')
  await answered(1)
  // The arrow moves from “Slatted oak” to the choice above it and the space bar takes that one, so
  // the answer read after the restart is “Stretched fabric”.
  await chat.getByRole('radio', { name: 'Slatted oak' }).press('ArrowUp')
  await page.keyboard.press('Space')
  await answered(2)
  // Only “Stalls” is pressed and “Choir loft” typed, yet the answer expected below also holds
  // “Balcony”, which the test never touches.
  await chat.getByRole('button', { name: 'Stalls' }).press('Space')
  await chat.getByRole('textbox', { name: 'Add your own' }).fill('Choir loft')
  await page.keyboard.press('Enter')
  await chat.getByRole('button', { name: 'Confirm' }).press('Enter')
  await answered(3)
  await chat.getByRole('textbox', { name: 'What should the report be called?' }).fill('A quieter balcony')
  await page.keyboard.press('Enter')
  await answered(4)

  // From here on the new page is used, as the locators made above belong to the app before the
  // restart.
  const restarted = (await relaunch()).page
  await openChatArea(restarted)
  await openChat(restarted, CARD_CHAT)
  // The texts are compared in the order of the cards, so an answer that landed on another card
  // fails as well.
  expect(await restarted.locator('[data-ask-card=done] p').allTextContents()).toEqual(
    ['Book it', 'Stretched fabric', 'Stalls, Balcony, Choir loft', 'A quieter balcony'].map(
      (text) => `Your answer: ${text}`,
    ),
  )
})

test('in the panel, a recap gets its recipient, and a Slack draft is posted after a colleague changed it', async () => {
  const { page, platform } = await signedInApp({ platform: { wordMs: 0 } })
  await openChatArea(page)
  await openChat(page, 'Minutes')
  const chat = conversation(page)
  const panel = draftPanel(page)
  await sendMessage(chat, 'Propose a recap')
  // A recap can't be approved while it has no recipient. The button must be usable once the email
  // is filled in.
  await panel.getByRole('button', { name: 'Approve', disabled: true }).waitFor()
  await panel.getByRole('button', { name: 'Edit' }).click()
  await panel.getByRole('textbox', { name: 'Client email' }).fill('sunniva@example.com')
  await expectAccessible(page)
  await page.keyboard.press('Enter')
  await panel.getByRole('button', { name: 'Approve' }).click()
  await chat.getByText('Created · Recap of Monday’s call').waitFor()

  await sendMessage(chat, 'Propose a slack message')
  await chat.getByRole('button', { name: 'View draft: A message for Slack' }).click()
  await panel.getByRole('button', { name: 'Approve' }).click()
  const message = panel.getByRole('textbox', { name: 'Message' })
  await message.fill('My own words')
  // The colleague's change comes after the own words were typed and before they are posted, so the
  // post is based on an outdated version and the panel offers the latest one.
  runCommand('proposal edit', platform)
  await panel.getByRole('button', { name: 'Post to #harbour-hall' }).click()
  await panel.getByRole('button', { name: 'Load the latest version' }).click()
  // Loading the latest version replaces the own words with the colleague's text, recognised by how
  // it ends.
  expect(await message.inputValue()).toMatch(/Noor will join too\.$/)
  await message.fill('The samples come on Friday.')
  await panel.getByRole('button', { name: 'Post to #harbour-hall' }).click()
  await panel.getByText('Created').waitFor()
  // The store gives its proposals in the order they were added, so the last is the Slack message,
  // with the text of the second post.
  expect([...proposalStore(platform).values()].at(-1)?.action.payload.text).toBe('The samples come on Friday.')

  await panel.getByRole('button', { name: 'Close the draft panel' }).click()
  // Finds the button only while it has the focus, which closing the panel must have moved there.
  await chat.locator('[aria-label="Show the draft"]:focus').press('Enter')
  await panel.waitFor()
})

test('in a floating window, a proposal is rejected with a reason, a task assigned and a deck’s folder chosen', async () => {
  const { page, platform } = await signedInApp()
  const window = await floatChat(page, CARD_CHAT)
  const reportName = window.getByRole('textbox', { name: 'What should the report be called?' })
  await reportName.fill('Half a title')
  await reportName.press('Escape')
  await window.waitFor({ state: 'detached' })
  // The window is opened anew and the locators from before find their parts in it, since they are
  // looked up at each use. The unsent text must have outlived the closed window.
  await floatChat(page, CARD_CHAT)
  expect(await reportName.inputValue()).toBe('Half a title')

  const email = window.getByRole('article', { name: 'Send an email' })
  await email.getByRole('button', { name: 'Reject' }).click()
  // Pressed once without a reason, which must not reject anything: the field then asks for one,
  // and the second press goes through.
  await email.getByRole('button', { name: 'Reject proposal' }).click()
  await email.getByRole('textbox', { name: 'Say why you are rejecting it.' }).fill('I will call her')
  await email.getByRole('button', { name: 'Reject proposal' }).click()
  await email.getByText('Rejected').waitFor()
  expect(proposalStore(platform).get(stableId('proposal', 'email'))?.rejectionReason).toBe('I will call her')

  const task = window.getByRole('article', { name: 'New Task' })
  await task.getByRole('combobox').selectOption('Assign to me')
  await task.getByText('will be assigned to Maren Solberg').waitFor()

  const deck = window.getByRole('article', { name: 'Generate slide deck' }).first()
  await deck.getByRole('button', { name: /^Use this one.*June/ }).click()
  await deck.getByRole('button', { name: 'Generate deck' }).click()
  await deck.getByText('Created', { exact: true }).waitFor()
  // The difference is what sticks out sideways, so 0 means that no card is wider than the
  // conversation.
  expect(await window.getByRole('log').evaluate((log) => log.scrollWidth - log.clientWidth)).toBe(0)
  await expectAccessible(page)

  // Changes the address without loading anything. The reload after it is what starts the app at
  // the gallery.
  await page.evaluate(() => history.replaceState(null, '', '#gallery/chat/cards'))
  await page.reload()
  await page.getByRole('button', { name: 'Close draft' }).waitFor()
  await expectAccessible(page)
})
