/*
 * Pictures the cards an agent puts into a chat, on the chat page, in a floating window and in the
 * gallery. Most of it plays in one chat, whose draft panel has to be open before anything is
 * clicked.
 */
import type { Page } from 'playwright-core'
import { conversation, draftPanel, floatChat, openChat, openChatArea } from '../../../tests/journeys/chat/chat-screen'
import type { Picture } from '../picture'

const CARD_CHAT = 'Next steps for the hall'

async function showCards(page: Page) {
  await openChatArea(page)
  await openChat(page, CARD_CHAT)
  await draftPanel(page).getByRole('button', { name: 'Approve' }).waitFor()
}

export const PICTURES: readonly Picture[] = [
  { name: 'cards-questions', show: showCards },
  {
    name: 'cards-slack-draft',
    async show(page) {
      await showCards(page)
      await conversation(page).getByRole('button', { name: 'View draft: A message for Slack' }).click()
      // The panel already holds a draft with an Approve button when showCards is done. Waiting for
      // text of the Slack draft makes sure that the next click approves this one and not the draft
      // shown before.
      await draftPanel(page).getByText('Message to').waitFor()
      await draftPanel(page).getByRole('button', { name: 'Approve' }).click()
    },
  },
  {
    name: 'cards-gallery',
    signedOut: true,
    async show(page) {
      await page.evaluate(() => history.replaceState(null, '', '#gallery/chat/cards'))
      await page.reload()
      await page.getByRole('button', { name: 'Close draft' }).waitFor()
    },
  },
  {
    name: 'cards-window',
    async show(page) {
      const window = await floatChat(page, CARD_CHAT)
      // The card can be taller than the window, so the Cc line is scrolled into view.
      await window.getByRole('article', { name: 'Send an email' }).getByText('Cc').scrollIntoViewIfNeeded()
    },
  },
]
