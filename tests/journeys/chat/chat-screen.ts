import type { Locator, Page } from 'playwright-core'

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

export async function sendMessage(chat: Locator, text: string) {
  await messageBox(chat).fill(text)
  await messageBox(chat).press('Enter')
}
