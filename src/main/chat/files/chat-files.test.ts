/*
 * Sends, previews and opens chat files against one platform that is started once and shared by the
 * tests here. Each test builds its own chat with chatFor and usually hands it a wrapped fetch, so
 * that transfers can be counted apart from the calls to the chat's API. The log lines are read as
 * well, since signed addresses must not reach them. The last group needs no platform: it runs the
 * argument schema alone.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { CHAT_UPLOADS } from '../../../../stand_in/platform/chat/attachment-routes'
import { chatStore } from '../../../../stand_in/platform/chat/chat-store'
import { type Platform, startPlatform } from '../../../../stand_in/platform/start-platform'
import { chatFor } from '../../../../tests/chat-for'
import { type ChatFile, MAX_ATTACHMENT_BYTES } from '../../../bridge/chat/attachments'
import type { Fetch } from '../../backend/api/create-net-fetch'
import { CHAT_ARGUMENTS } from '../chat-arguments'

/**
 * Three bytes of 255 are 24 one bits, which base64 writes as four groups of 63, or "////". The
 * preview test relies on that text.
 */
const file = (fileName: string, mimeType = '', size = 3): ChatFile => ({
  fileName,
  mimeType,
  bytes: new Uint8Array(size).fill(255),
})
const PICTURE = file('stage.png', 'image/png')
/**
 * One byte past the limit, the smallest size that has to be refused.
 */
const TOO_LARGE = file('big.pdf', '', MAX_ATTACHMENT_BYTES + 1)

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, wordMs: 0 })
})
afterAll(() => platform.stop())
// The platform outlives each test, so a fault left on it would reach the next one.
afterEach(() => platform.faults.clear())

test('files go out without any text, only a picture is downloaded again, and no address is logged', async () => {
  // The spy still performs the real transfer and counts it.
  const transfers = vi.fn(fetch)
  const { chat, sink, ended, logged } = chatFor(platform, { fetch: transfers })
  const started = await chat.start(null, 'r', '', sink, { files: [PICTURE, file('SEATS.CSV')] })
  if (started.status !== 'streaming') throw new Error(started.status)
  await ended('finished')

  const thread = await chat.getThread(started.threadId)
  const [question] = thread.status === 'ok' ? thread.rows : []
  const attachments = (question?.kind === 'question' && question.attachments) || []
  // The CSV was given no type, so "text/csv" has to come from its name, in spite of the capitals.
  expect(attachments).toMatchObject([{ fileName: 'stage.png' }, { mimeType: 'text/csv', sizeBytes: 3 }])
  // No attachment has the id "gone", which leads to the "not-found" answer.
  const ids = [...attachments.map(({ id }) => id), 'gone']
  expect(await Promise.all(ids.map((id) => chat.previewAttachment(started.threadId, id)))).toEqual([
    { status: 'ok', dataUrl: 'data:image/png;base64,////' },
    { status: 'not-shown' },
    { status: 'not-found' },
  ])
  // Two uploads and one download. The CSV's type rules it out before any download, and "gone"
  // never gets an address.
  expect(transfers).toHaveBeenCalledTimes(3)
  expect(logged.join()).not.toMatch(/token|stage/)
})

test.each([
  { second: TOO_LARGE, reason: 'too-large' },
  { second: file('notes.txt', 'text/plain'), reason: 'unsupported' },
  { second: file('empty.pdf', '', 0), reason: 'failed' },
])('the second of three files is refused as $reason, and no message goes out', async ({ second, reason }) => {
  const transfers = vi.fn(fetch)
  const { chat, sink } = chatFor(platform, { fetch: transfers })
  const started = await chat.start(null, 'r', 'Three', sink, { files: [PICTURE, second, PICTURE] })
  if (started.status !== 'not-attached') throw new Error(started.status)
  expect(started).toMatchObject({ fileName: second.fileName, reason })
  // The one transfer is the first picture's: the second file is refused before its bytes leave,
  // and the third isn't tried.
  expect(transfers).toHaveBeenCalledOnce()
  // Uploading needs a thread id, so the thread exists by now, but it must hold no message.
  expect(chatStore(platform).get(started.created?.threadId ?? '')?.messages).toEqual([])
})

test('a storage that drops the file fails it, and a cancel during the upload is no failure', async () => {
  platform.faults.add({ kind: 'drop', path: CHAT_UPLOADS })
  const dropped = chatFor(platform)
  expect(await dropped.chat.start(null, 'r', 'Hello', dropped.sink, { files: [PICTURE] })).toMatchObject({
    status: 'not-attached',
    reason: 'failed',
  })

  // Cancels just as the transfer begins. The function can name `chat` before its declaration
  // because it runs later, once `chat` is set.
  const cancelling: Fetch = (address, init) => {
    chat.cancel('r', 'left')
    return fetch(address, init)
  }
  const { chat, sink, logged } = chatFor(platform, { fetch: cancelling })
  expect(await chat.start(null, 'r', 'Hello', sink, { files: [PICTURE] })).toMatchObject({
    status: 'cancelled',
    neverSent: true,
    created: { threadId: expect.any(String) },
  })
  // The aborted transfer rejects like a broken one, so this proves that the two are told apart.
  expect(logged.join()).not.toContain('upload_failed')
})

test('an address outside the storage is never written, read or opened', async () => {
  const url = 'https://elsewhere.example.com/file?token=secret'
  // One body fits both replies: `uploadUrl` and `storagePath` for an upload, `url` and `mimeType`
  // for a read. The type is a picture's, so the preview can't be turned down for its type instead
  // of its address.
  const body = { url, uploadUrl: url, storagePath: 'path', mimeType: 'image/png' }
  const transfers = vi.fn(fetch)
  const answer = { kind: 'ok', status: 200, body } as const
  const { chat, sink, openExternal, logged } = chatFor(platform, { answer, fetch: transfers })
  expect(await chat.start('t', 'r', 'Hello', sink, { files: [PICTURE] })).toMatchObject({ status: 'not-attached' })
  expect(await chat.previewAttachment('t', 'a')).toEqual({ status: 'not-shown' })
  expect(await chat.openAttachment('t', 'a')).toEqual({ status: 'not-opened' })
  expect(transfers).not.toHaveBeenCalled()
  expect(openExternal).not.toHaveBeenCalled()
  expect(logged.join()).not.toContain('secret')
})

test.each([
  { what: 'one file', files: [PICTURE], isTaken: true },
  { what: 'nothing', files: [], isTaken: false },
  { what: 'six files', files: Array(6).fill(PICTURE), isTaken: false },
  { what: 'a file over the limit', files: [TOO_LARGE], isTaken: false },
  { what: 'an SVG', files: [file('logo.svg', 'image/svg+xml')], isTaken: false },
])('the bridge checks a message without text and with $what', ({ files, isTaken }) => {
  // The text is empty in each case, so the files alone decide whether the message is taken.
  expect(CHAT_ARGUMENTS.start.safeParse([null, 'r', '', { files }]).success).toBe(isTaken)
})
