/*
 * Exercises the message box and what surrounds it: attachments, the "@" list, dictation, links to
 * documents and sending an answer to Slack. Files reach the composer through the file picker or
 * through events made inside the page, and a draft is read back with inputValue after each step
 * that could disturb it. Faults added to the platform make an upload or a transcription fail or
 * take long, and they have to be in place before the action that meets them. Most tests set wordMs
 * to 0, while the one about typing during dictation leaves it alone.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { get } from 'node:https'
import { buffer } from 'node:stream/consumers'
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { CHAT_UPLOADS } from '../../../stand_in/platform/chat/attachment-routes'
import { chatStore } from '../../../stand_in/platform/chat/chat-store'
import { button } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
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
} from './chat-screen'

const { picture, pdf, csv } = SAMPLE_FILES
/**
 * Comparing digests keeps a failure readable: two short strings differ, not two buffers of 300 kB.
 */
const checksum = (bytes: Buffer) => createHash('sha256').update(bytes).digest('hex')

/**
 * Dispatches the event inside the page, where File and DataTransfer exist. The bytes cross over as
 * a plain array of numbers, since evaluate serialises its arguments, and become a Uint8Array again
 * on the other side.
 */
function giveFile(chat: Locator, how: 'drop' | 'paste', { name, mimeType, buffer }: typeof picture) {
  return messageBox(chat).evaluate(
    (box, { how, name, type, bytes }) => {
      const data = new DataTransfer()
      data.items.add(new File([new Uint8Array(bytes)], name, { type }))
      // One init serves both events, as each constructor reads the member it knows and ignores the
      // other. Without bubbles, a handler on an element around the box would not hear the event.
      const init = { bubbles: true, cancelable: true, dataTransfer: data, clipboardData: data }
      box.dispatchEvent(how === 'drop' ? new DragEvent(how, init) : new ClipboardEvent(how, init))
    },
    { how, name, type: mimeType, bytes: [...buffer] },
  )
}

test('a first message with a model and three files survives a failed upload, and its files come back whole', async () => {
  const { page, app, platform } = await signedInApp({ platform: { wordMs: 0 } })
  const chat = conversation(page)
  await openChatArea(page)
  // Counted before the new chat, so that one more at the end proves that the failed attempt and
  // the retry share a single chat.
  const threadCount = chatStore(platform).size
  await page.getByRole('complementary').getByRole('button', { name: 'New chat' }).click()
  await chat.getByRole('button', { name: 'Model: Default' }).click()
  await expectAccessible(page)
  await page.getByRole('menuitemradio', { name: 'Alder Deep', exact: true }).click()

  await pickFiles(chat, pdf)
  await stagedFiles(chat).waitFor()
  await giveFile(chat, 'drop', csv)
  await giveFile(chat, 'paste', picture)
  await stagedFiles(chat).getByRole('img', { name: picture.name }).waitFor()
  // Only one upload request is dropped. The first Enter therefore fails and leaves the text and
  // files in place, and the second sends them without anything being added again.
  platform.faults.add({ kind: 'drop', path: CHAT_UPLOADS, times: 1 })
  await sendMessage(chat, 'Three files')
  await stagedFiles(chat).filter({ hasText: pdf.name }).getByText('Not attached').waitFor()
  expect(await messageBox(chat).inputValue()).toBe('Three files')

  await messageBox(chat).press('Enter')
  await chat.getByText(`Answering with Alder Deep. I have read ${pdf.name}, ${csv.name} and ${picture.name}.`).waitFor()
  expect(chatStore(platform).size).toBe(threadCount + 1)

  await page.reload()
  await openChatArea(page)
  await openChat(page, 'Vemra')
  await chat
    .getByRole('button', { name: `Open ${picture.name}` })
    .locator('img')
    .waitFor()
  await expectAccessible(page)
  await chat.getByRole('button', { name: `Open ${pdf.name}` }).click()
  const opened: unknown[] = []
  // push returns the new length of the array, so each round collects the recorded calls and the
  // poll ends when there is exactly one.
  await expect.poll(async () => opened.push(...(await app.takeRecorded('shell.openExternal')))).toBe(1)
  // Node reads NODE_EXTRA_CA_CERTS only when a process starts, so the test process has to be given
  // the certificate for this request.
  const ca = readFileSync(platform.env.NODE_EXTRA_CA_CERTS)
  const stored = await new Promise<Buffer>((resolve, reject) =>
    get(String(opened[0]), { ca }, (reply) => resolve(buffer(reply))).on('error', reject),
  )
  expect(checksum(stored)).toBe(checksum(pdf.buffer))
})

test('in a floating window beside another, "@" names a colleague and hands off, and a full composer fits', async () => {
  const { page } = await signedInApp({ platform: { wordMs: 0 } })
  const other = await floatChat(page, 'Studio day')
  const window = await floatChat(page, 'Galway tender')
  expect(await other.isVisible()).toBe(true)
  const box = messageBox(window)
  await pickFiles(window, pdf, csv, picture, pdf, csv)
  await box.press('@')
  await window.getByRole('option', { name: 'Noor Haddad' }).waitFor()
  // count doesn't wait, so the zero means something only because Noor Haddad's option has already
  // appeared.
  expect(await window.getByRole('option', { name: /^(Maren Solberg|Tender|Vemra)$/ }).count()).toBe(0)
  await expectAccessible(page)
  await page.keyboard.press('Escape')
  await page.keyboard.type('i')
  expect(await window.getByRole('listbox').count()).toBe(0)

  await box.fill('')
  await page.keyboard.type('@idr')
  await page.keyboard.press('Tab')
  await handOffTo(window, 'Survey')
  await page.keyboard.type('asks for this')
  expect(await box.inputValue()).toBe('@Idris Okonjo asks for this')
  await window.getByText('Remove the files to send this to Survey.').waitFor()

  await box.fill(`${'A long draft.\n'.repeat(12)}@`)
  await window.getByRole('listbox').waitFor()
  // Zero means that nothing in the window has to scroll, even with five files, a long draft and
  // the open list at once.
  const overflow = await window.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)
  expect(overflow).toBe(0)

  await box.fill('Yours now')
  // The list shrinks with each removal, so the first button is looked up anew every time. Five
  // files take five presses.
  for (let left = 5; left > 0; left -= 1) await stagedFiles(window).getByRole('button').first().press('Enter')
  // This key goes to whatever has the focus after the last removal, not to the box by name.
  await page.keyboard.press('Enter')
  await window.getByText('Survey here, taking over.').waitFor()
})

test('whoever types on is left in peace by dictated words, and by a note that they didn’t come', async () => {
  const { page, platform } = await signedInApp()
  const chat = conversation(page)
  const box = messageBox(chat)
  const path = '/api/desktop/chat/transcribe'
  // Returns while the transcription is still under way, which leaves the caller time to type or
  // change chats before the words arrive.
  async function dictate() {
    await chat.getByRole('button', { name: 'Dictate' }).click()
    await chat.getByRole('button', { name: 'Stop dictating' }).click()
    await chat.getByText('Transcribing…').waitFor()
  }
  await openChatArea(page)
  await openChat(page, 'Tender')

  platform.faults.add({ kind: 'slow', ms: 2_000, path, times: 1 })
  await dictate()
  await box.fill('Ask ')
  // The box held "Ask " and the words came in behind the caret with a space of their own, hence
  // two spaces. The caret stayed after the first, so "Tomasz." lands between them.
  await expect.poll(() => box.inputValue()).toBe('Ask  Book the hall for Friday.')
  await page.keyboard.type('Tomasz.')
  expect(await box.inputValue()).toBe('Ask Tomasz. Book the hall for Friday.')

  // The request fails only after two seconds, by which time another chat is open. The note has to
  // appear there without taking the focus.
  platform.faults.add({ kind: 'drop', path, afterMs: 2_000 })
  await dictate()
  await openChat(page, 'Practice rooms')
  await page.getByText('to transcribe it').waitFor()
  await box.click()
  // force skips Playwright's check that the button is enabled. The click must leave the focus in
  // the box, or the "Hello" typed next would be lost.
  await button(chat, 'Send').click({ force: true }) // The box is empty.
  await page.keyboard.type('Hello')
  expect(await box.inputValue()).toBe('Hello')
})

test('dictation and a document join the draft, which stays while an answer is sent to Slack', async () => {
  const { page } = await signedInApp({ platform: { wordMs: 0 } })
  const chat = conversation(page)
  const box = messageBox(chat)
  await openChatArea(page)
  await openChat(page, 'Tender')

  await chat.getByRole('button', { name: 'Dictate' }).click()
  await box.pressSequentially('Hello.')
  await chat
    .getByRole('status')
    .filter({ hasText: /Listening…\d+:(?!00)/ })
    .waitFor()
  // The pattern above refuses a clock that ends in 00, so 0:00 keeps waiting and 0:01 goes on. At
  // least a second has thus been recorded.
  await chat.getByRole('button', { name: 'Stop dictating' }).click()
  await expect.poll(() => box.inputValue()).toMatch(/^Hello\. Book the hall for Friday\./)
  // Enter then sends. Whoever has pressed the button with the keyboard can go on recording.
  const focused = () => page.locator(':focus').getAttribute('aria-label')
  expect(await focused()).toBe('Message')
  await chat.getByRole('button', { name: 'Dictate' }).press('Enter')
  await chat.getByRole('button', { name: 'Stop dictating' }).press('Enter')
  await expect.poll(() => box.inputValue()).toMatch(/Friday\..+Friday\./)
  expect(await focused()).toBe('Dictate')

  await chat.getByRole('button', { name: 'Add files or documents' }).click()
  await page.getByRole('menuitem', { name: 'Add from Cortex' }).click()
  await page.getByRole('searchbox', { name: 'Search documents' }).waitFor()
  await expectAccessible(page)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // The document joins as a Markdown link with a space after it, ready for more typing. The whole
  // draft is kept to compare once the answer has been sent.
  await expect.poll(() => box.inputValue()).toMatch(/\. \[.+\]\(https:.+\/cortex\/.+\) $/)
  const draft = await box.inputValue()

  await chat.getByRole('button', { name: 'Send to Slack' }).last().click()
  const dialog = page.getByRole('dialog', { name: 'Send to Slack' })
  await dialog.locator('img').first().waitFor()
  await expectAccessible(page)
  await dialog.getByRole('button', { name: 'tenders' }).click()
  await chat.getByRole('status').getByText('Asked the agent to send it to #tenders.').waitFor()
  await chat.getByText('Send this to Slack, to #tenders, word for word:').waitFor()
  expect(await box.inputValue()).toBe(draft)
  await expect.poll(focused).toBe('Send to Slack')
})
