/*
 * Pictures the message box of a chat: files sent and files that failed, mentions, the choice of
 * model, and the dialogs for documents and Slack. Some pictures use the chat page, which showChat
 * opens, others floating windows. Steps are limited to one conversation, because several can be on
 * screen with the same buttons.
 */
import type { Page } from 'playwright-core'
import { CHAT_UPLOADS } from '../../../stand_in/platform/chat/attachment-routes'
import {
  conversation,
  floatChat,
  handOffTo,
  messageBox,
  openChat,
  openChatArea,
  pickFiles,
  SAMPLE_FILES,
  sendMessage,
  stagedFiles,
} from '../../../tests/journeys/chat/chat-screen'
import type { Picture } from '../picture'

const { picture, pdf, csv } = SAMPLE_FILES

/**
 * Returns the conversation rather than the page, so the callers' clicks stay inside it.
 */
async function showChat(page: Page, name: string) {
  await openChatArea(page)
  await openChat(page, name)
  return conversation(page)
}

export const PICTURES: readonly Picture[] = [
  {
    name: 'composer-files',
    platform: { wordMs: 0 },
    async show(page, _app, platform) {
      const chat = await showChat(page, 'Tender')
      await pickFiles(chat, picture, pdf)
      await sendMessage(chat, 'Is there a dashboard in these?')
      // The first message must have arrived with its files before the uploads are made to fail
      // below. Otherwise the fault could hit these files, and the picture would lack its good
      // example.
      await chat.getByRole('button', { name: `Open ${picture.name}` }).waitFor()
      await pickFiles(chat, csv, picture)
      platform.faults.add({ kind: 'drop', path: CHAT_UPLOADS })
      await sendMessage(chat, 'And these')
      // The files of the second message stay staged with an alert, which shows a failed upload
      // beside the successful one.
      await stagedFiles(chat).getByRole('alert').waitFor()
      await chat.getByRole('button', { name: 'Dictate' }).click()
      await chat.getByText('Listening…').waitFor()
      // Hovering comes last because each click moves the pointer, and what shows under the pointer
      // would be gone again.
      await chat.getByRole('button', { name: 'Read aloud' }).last().hover()
    },
  },
  {
    name: 'composer-windows',
    async show(page) {
      const full = await floatChat(page, 'Galway tender')
      await pickFiles(full, pdf, picture, csv)
      await handOffTo(full, 'Survey')
      const mentioning = await floatChat(page, 'Mail to Pavel')
      // The @ is pressed as a key in the box, which opens the list of people and agents to
      // mention; the option awaited next proves that the list is filled.
      await messageBox(mentioning).press('@')
      await mentioning.getByRole('option', { name: 'Noor Haddad' }).waitFor()
      const modelGone = await floatChat(page, 'Stage ceiling')
      await modelGone.getByRole('button', { name: 'Model: alder-classic' }).click()
    },
  },
  {
    name: 'composer-document',
    async show(page) {
      const chat = await showChat(page, 'Tender')
      await chat.getByRole('button', { name: 'Add files or documents' }).click()
      await page.getByRole('menuitem', { name: 'Add from Cortex' }).click()
      await page.getByRole('searchbox', { name: 'Search documents' }).waitFor()
    },
  },
  {
    name: 'composer-slack',
    async show(page) {
      const chat = await showChat(page, 'Balcony echo')
      await chat.getByRole('button', { name: 'Send to Slack' }).click()
      await page.getByRole('dialog').getByText('Idris Okonjo').click()
    },
  },
]
