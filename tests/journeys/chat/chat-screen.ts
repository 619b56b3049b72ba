import type { Locator, Page } from 'playwright-core'
import { paintPng } from '../../../stand_in/platform/storage/paint-png'

export const chatList = (page: Page) => page.getByRole('region', { name: 'Chats' })
export const conversation = (page: Page) => page.getByRole('region', { name: 'Conversation' })
export const draftPanel = (page: Page) => page.getByRole('region', { name: 'Draft', exact: true })
export const chatBar = (page: Page) => page.getByRole('group', { name: 'Open chats' })
export const messageBox = (chat: Locator) => chat.getByRole('textbox', { name: 'Message' })

/** A row or a tile of the column, by the start of its name. */
export const chatEntry = (page: Page, name: string) =>
  chatList(page).getByRole('button', { name: new RegExp(`^${name}(,|$)`) })

export function goToArea(page: Page, name: string) {
  return page.getByRole('navigation').getByRole('button', { name, exact: true }).click()
}

export async function openChatArea(page: Page) {
  await goToArea(page, 'Chat')
  await chatEntry(page, 'Studio day').waitFor()
  await chatList(page).getByRole('list', { name: 'Your agents' }).waitFor()
}

/** Shows a chat of the column on the chat page, with its history read. */
export async function openChat(page: Page, name: string) {
  await chatEntry(page, name).click()
  await conversation(page).locator('[role=log][aria-busy=false]').waitFor()
}

/** Opens a chat of the history in a floating window, and returns the window. */
export async function floatChat(page: Page, title: string) {
  await page.getByRole('button', { name: 'Chat history' }).click()
  await page.getByRole('dialog').getByRole('button', { name: title }).click()
  const window = page.getByRole('region', { name: title })
  await window.locator('[role=log][aria-busy=false]').waitFor()
  return window
}

export const stagedFiles = (chat: Locator) => chat.getByRole('list', { name: 'Files to send' }).getByRole('listitem')

export const SAMPLE_FILES = {
  picture: {
    name: 'stage.png',
    mimeType: 'image/png',
    buffer: paintPng(240, 160, (x, y) => [90 + 120 * x, 150, 200 - 90 * y]),
  },
  pdf: {
    name: 'Seating plan.pdf',
    mimeType: 'application/pdf',
    buffer: Buffer.concat([Buffer.from('%PDF-1.7'), Buffer.alloc(300_000, 'plan\xff', 'latin1')]),
  },
  csv: { name: 'measurements.csv', mimeType: 'text/csv', buffer: Buffer.from('seat,seconds\n1,1.9\n') },
}

/** Through the add menu and the system's file picker. */
export async function pickFiles(chat: Locator, ...files: (typeof SAMPLE_FILES)['csv' | 'picture'][]) {
  const page = chat.page()
  const picker = page.waitForEvent('filechooser')
  await chat.getByRole('button', { name: 'Add files or documents' }).click()
  await page.getByRole('menuitem', { name: 'Upload files' }).click()
  await (await picker).setFiles(files)
}

/** Picks an agent for the next message by keyboard. */
export async function handOffTo(chat: Locator, name: string) {
  await messageBox(chat).pressSequentially(`@${name}`)
  await chat.getByRole('option', { name, selected: true }).waitFor()
  await messageBox(chat).press('Enter')
}

export async function sendMessage(chat: Locator, text: string) {
  await messageBox(chat).fill(text)
  await messageBox(chat).press('Enter')
}
