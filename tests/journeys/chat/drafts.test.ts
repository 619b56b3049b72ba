/*
 * Runs the app three times on the same data to follow two drafts. The first run leaves both
 * unsent, the second sends one, and the third has to show the other and an empty box.
 */
import { expect, test } from 'vitest'
import { chatStore } from '../../../stand_in/platform/chat/chat-store'
import { signedInApp } from '../signed-in-app'
import { conversation, messageBox, openChat, openChatArea } from './chat-screen'

test('a half-written message outlives a quit, and one that was sent isn’t back', async () => {
  const { page, app, platform, relaunch } = await signedInApp()
  await openChatArea(page)
  await openChat(page, 'Studio day')
  await messageBox(conversation(page)).fill('Aiko, could you')
  await openChat(page, 'Tender review')
  await messageBox(conversation(page)).fill('Lot 2 is ready')
  await app.quit()

  const { page: second, quit } = await relaunch()
  await openChatArea(second)
  await openChat(second, 'Tender review')
  const box = messageBox(conversation(second))
  // Polled, because the kept draft may be filled in a moment after the history has been read.
  await expect.poll(() => box.inputValue()).toBe('Lot 2 is ready')
  await box.press('Enter')
  const messages = () => [...chatStore(platform).values()].flatMap((thread) => thread.messages)
  // The message has to be on the platform before the app quits, or the third run would prove
  // nothing about sent drafts.
  await expect.poll(() => messages().map(({ content }) => content)).toContain('Lot 2 is ready')
  await quit()

  const { page: third } = await relaunch()
  await openChatArea(third)
  await openChat(third, 'Tender review')
  await openChat(third, 'Studio day')
  const last = messageBox(conversation(third))
  await expect.poll(() => last.inputValue()).toBe('Aiko, could you')
  await openChat(third, 'Tender review')
  expect(await last.inputValue()).toBe('')
})
