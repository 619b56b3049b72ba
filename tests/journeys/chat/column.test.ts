/*
 * Drives the chat column of the signed-in app through keyboard menus, a narrowed list and a delete
 * by mouse. The tests find rows with the shared chat-screen helpers, and the first also reads the
 * platform's chat store, so that a change is checked on the page and where the platform keeps it.
 * Each test starts an app for itself, but the steps inside a test build on one another: a chat
 * that has been renamed is looked up by its new name from then on.
 */
import { expect, test } from 'vitest'
import { chatStore } from '../../../stand_in/platform/chat/chat-store'
import { stableId } from '../../../stand_in/platform/company/stable-id'
import { lookAtSearch } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { chatEntry, chatList, conversation, messageBox, openChat, openChatArea } from './chat-screen'

test('a chat is pinned, moved, renamed, deleted and brought back by keyboard alone', async () => {
  const { page, platform } = await signedInApp()
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  // Matches only a focused element with this text inside the named list. A row that moved but lost
  // the focus times out here, and the next Shift+F10 needs that focus.
  const focusedIn = (group: string, name: string) =>
    chatList(page).getByRole('list', { name: group }).locator(':focus', { hasText: name }).waitFor()
  // Looked up anew at each call. The id comes from the first title, so it still finds the chat
  // once it is called Thursdays.
  const thread = () => chatStore(platform).get(stableId('chat', 'Studio day'))
  await openChatArea(page)
  await chatEntry(page, 'Studio day').focus()

  await press('Shift+F10', 'Enter')
  await focusedIn('Pinned', 'Studio day')

  await press('Shift+F10', 'ArrowDown', 'ArrowRight', 'End', 'Enter')
  await page.keyboard.type('harbour hall')
  await press('Enter')
  await page.getByText('Choose a name that isn’t in use.').waitFor()
  await expectAccessible(page)
  await press('Escape', 'Enter')
  await page.keyboard.type('Office')
  await press('Enter')
  await focusedIn('Office', 'Studio day')

  await press('Shift+F10', 'ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter')
  // The name is typed in two halves around lookAtSearch, so the title comes out whole only if the
  // field keeps its text and still takes the keys.
  await page.keyboard.type('Thurs')
  await lookAtSearch(page)
  await page.keyboard.type('days')
  await press('Enter')
  await focusedIn('Office', 'Thursdays')
  expect(thread()?.title).toBe('Thursdays')

  await press('Shift+F10', 'End', 'Enter')
  await chatEntry(page, 'Thursdays').waitFor({ state: 'detached' })
  await press('Control+z')
  await chatEntry(page, 'Thursdays').waitFor()
  expect(thread()).toBeDefined()

  await chatEntry(page, 'Minutes').focus()
  await press('Shift+F10', 'Enter')
  await focusedIn('Agents', 'Minutes')
  await press('Tab', 'Enter')
  await focusedIn('Your agents', 'Minutes')

  await page.reload()
  // openChatArea would wait here for a row named Studio day, which is now Thursdays.
  await page.getByRole('navigation').getByRole('button', { name: 'Chat', exact: true }).click()
  await chatList(page).getByRole('list', { name: 'Office' }).waitFor()
  await chatEntry(page, 'Thursdays').focus()
  await press('Shift+F10', 'End', 'Enter')
  await expect.poll(thread, { timeout: 30_000 }).toBeUndefined() // When the toast has gone.
})

test('the list shrinks to a strip, and takes turns with the conversation on a narrow page', async () => {
  const { page, app } = await signedInApp()
  await openChatArea(page)
  for (let step = 0; step < 8; step += 1)
    await page.getByRole('separator', { name: 'Resize sidebar' }).press('ArrowLeft')
  await openChat(page, 'Practice rooms')
  await expectAccessible(page)

  await page.getByRole('button', { name: 'Show sidebar' }).click()
  await page.getByRole('button', { name: 'Hide sidebar' }).click()
  // Zooming into a window 960 wide leaves the page fewer CSS pixels, until the list and the
  // conversation no longer fit side by side.
  await app.press('resizeWindow', 960, 600)
  for (let step = 0; step < 5; step += 1) await app.press('zoom', 'in')
  await conversation(page).getByRole('button', { name: 'Back to the chats' }).press('Enter')
  // The focus has to land on the chat that was just left, because the Enter below goes to whatever
  // is focused.
  await chatEntry(page, 'Practice rooms').and(page.locator(':focus')).waitFor()
  await expectAccessible(page)
  await page.keyboard.press('Enter')
  await conversation(page).getByText('which meets the target').waitFor()
})

test('the offer to bring a deleted chat back stands above a tall message box', async () => {
  const { page } = await signedInApp()
  await openChatArea(page)
  await openChat(page, 'Practice rooms')
  const box = messageBox(conversation(page))
  await box.fill('A long message.\n'.repeat(14))
  await chatEntry(page, 'Studio day').click({ button: 'right' })
  await page.getByRole('menuitem', { name: /^Delete/ }).click()
  const offer = await page.getByText('Deleted “Studio day”').boundingBox()
  // A box without a place counts as 0, the top of the page, so the comparison then fails instead
  // of passing by accident.
  const { y: boxTop } = (await box.boundingBox()) ?? { y: 0 }
  expect(offer && offer.y + offer.height).toBeLessThan(boxTop)
  await page.getByRole('button', { name: 'Undo' }).click()
  await chatEntry(page, 'Studio day').waitFor()
})
