/*
 * Runs the real library, index and repair over a temporary folder, with sharing that has no
 * platform to talk to. A test lays out files and an index, starts the clips, and checks both the
 * answers and what is left on the disk. Starting again over the same folder stands for a restart
 * of the app, so it shows what was really written. The last tests leave the library aside and
 * check the appender, the shutdown limit and the return after a cancelled quit.
 */
import { copyFileSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type ClipSeed, SAMPLE_FILES, seedClips } from '../../../stand_in/clips/seed-clips'
import { fakeScanner } from '../../../tests/fake-scanner'
import { clipMediaUrl } from '../../bridge/clips/clip'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { fakeQuit } from '../backend/fake-quit'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createClips, shutDownClips } from './create-clips'
import type { ClipRecord } from './library/clip-record'
import { createAppender } from './library/create-clip-files'
import { createClipRemoteRoutes } from './sharing/create-clip-remote-routes'
import { type ClipSharing, createClipSharing } from './sharing/create-clip-sharing'
import { createClipTus } from './sharing/create-clip-tus'

const log = { debug() {}, info() {}, warn() {}, error() {} }

/** A clips folder with one clip, whose record has `change` laid over it, in an app without a platform. */
function folderWith(seed: ClipSeed, change: Partial<ClipRecord> = {}) {
  const userData = mkdtempSync(join(tmpdir(), 'vemra-clips-'))
  onTestFinished(() => rmSync(userData, { recursive: true }))
  const dir = join(userData, 'clips')
  const indexPath = join(dir, 'index.json')
  const [record] = seedClips(userData, [seed]) as [ClipRecord] // One seed, one record.
  // Written past the index's own code, so that the loader meets it as something left by an earlier
  // run.
  writeFileSync(indexPath, JSON.stringify({ version: 1, clips: [{ ...record, ...change }] }))

  // Really deletes the file, so that a listing of the folder shows the effect.
  const trashItem = vi.fn(async (path: string) => rmSync(path))
  const workspace = createWorkspaceChoice({ filePath: null, log })
  const offline = {
    routes: createClipRemoteRoutes(createCallsRequests({ vemra: null, workspace, log })),
    tus: createClipTus({ isStorageAddress: () => false, fetch, log }),
    pageUrl: () => null,
    writeClipboard: async () => {},
    userId: async () => null,
    wait: async () => {},
    log,
  }
  // Each call builds a new instance with nothing in memory, so what it knows comes from the
  // folder.
  const start = () =>
    createClips({
      dir,
      createSharing: (folder) => createClipSharing({ ...folder, ...offline }),
      trashItem,
      showItemInFolder() {},
      ...fakeQuit().hooks,
      log,
    })
  const request = (range?: string) => new Request(clipMediaUrl(record.id), { headers: range ? { range } : {} })
  return { id: record.id, path: join(dir, record.file), dir, indexPath, start, request, trashItem }
}

test('a recording cut off by a crash is kept, and gets its length when it is first played', async () => {
  const { start, request, path, dir } = folderWith({ from: SAMPLE_FILES.fragmented }, { status: 'recording' })
  const clips = start()
  // Loading only marks the record as saved, because its file has bytes. The length stays unknown
  // until the file is finished.
  expect(await clips.library()).toMatchObject([{ durationMs: null, fileMissing: false }])

  // Two requests at once must share one finishing. A second one would write to the same side file.
  const replies = await Promise.all([clips.media(request()), clips.media(request())])
  for (const reply of replies) expect(Buffer.from(await reply.arrayBuffer()).equals(readFileSync(path))).toBe(true)
  // A fragmented MP4 has a 'moof' box for each fragment, so a plain one has none.
  expect(readFileSync(path).includes('moof')).toBe(false)
  // A new instance reads the length from the index, so it was stored and not just kept in memory.
  expect(await start().library()).toMatchObject([{ durationMs: 7940 }])
  // The index and the clip: the side file was renamed over the clip and is gone.
  expect(readdirSync(dir)).toHaveLength(2)
})

test('a recording that never got a byte is dropped with its file', async () => {
  const { start, path, dir } = folderWith({ from: null }, { status: 'recording' })
  // An empty file counts like a missing one here, since a size of 0 and a size of null both drop
  // the record.
  writeFileSync(path, '')
  expect(await start().library()).toEqual([])
  expect(readdirSync(dir)).toEqual(['index.json'])
})

test('a file that can’t be finished, or whose upload has begun, is served as it is', async () => {
  const remote = { clipId: 'r', url: 'u', status: 'uploading', workspaceId: null, uploadUrl: null } as const
  // The bytes already sent must match the rest, so the repair returns before it opens a file whose
  // upload has begun.
  const uploading = folderWith({ from: SAMPLE_FILES.fragmented }, { remote })
  const damaged = folderWith({ from: null })
  // WebM bytes take the place of the clip's file, so there is no MP4 in it to finish.
  copyFileSync(SAMPLE_FILES.webm, damaged.path)

  for (const { start, request, path, dir } of [uploading, damaged]) {
    const before = readFileSync(path)
    const reply = await start().media(request())
    expect(Buffer.from(await reply.arrayBuffer()).equals(before)).toBe(true)
    // The index and the clip. A side file would make three, and must not stay behind after a
    // failure.
    expect(readdirSync(dir)).toHaveLength(2)
  }
})

test('an index that makes no sense is set aside, and the clips are found again', async () => {
  const { start, id, dir, indexPath } = folderWith({ from: SAMPLE_FILES.webm, title: 'Lost' })
  // Valid JSON whose only record is empty, so it is the schema that refuses it and not the parser.
  writeFileSync(indexPath, '{"version":1,"clips":[{}]}')
  // The id survives because it is part of the file's name. The title 'Lost' stood only in the
  // index, so the clip gets one made from the file's time.
  expect(await start().library()).toMatchObject([{ id, title: expect.stringMatching(/^Clip from /), source: null }])
  expect(readdirSync(dir).filter((name) => name.startsWith('index.unreadable-'))).toHaveLength(1)
})

test('an index that can’t be read fails the operations, until it can', async () => {
  const { start, indexPath } = folderWith({ from: SAMPLE_FILES.plain })
  rmSync(indexPath)
  // A folder in place of the index gives a read error other than "missing". A missing index would
  // count as an empty one and fail nothing.
  mkdirSync(indexPath)
  const clips = start()
  await expect(clips.library()).rejects.toThrow()
  rmSync(indexPath, { recursive: true })
  // The same instance tries again. There is no index now, so the one clip comes back as a stray
  // file.
  expect(await clips.library()).toHaveLength(1)
})

test('a record that names a file outside the folder reaches nothing', async () => {
  const { start, id, dir, request, trashItem } = folderWith({ from: null }, { file: '../secret.mp4' })
  // The file exists, so it is the check of the name that keeps it out of reach, not a failed
  // lookup.
  writeFileSync(join(dir, '../secret.mp4'), 'secret')
  const clips = start()
  expect(await clips.library()).toMatchObject([{ fileMissing: true }])
  expect((await clips.media(request())).status).toBe(404)
  expect(await clips.remove({ clipId: id, fromVemra: false })).toEqual({ status: 'not-found' })
  await expect(clips.showInFolder(id)).rejects.toThrow('No such clip')
  expect(trashItem).not.toHaveBeenCalled()
})

test('a title is trimmed, cut and never empty', async () => {
  const { start, id } = folderWith({ from: SAMPLE_FILES.plain })
  const clips = start()
  await expect(clips.rename(id, '  ')).rejects.toThrow('A clip needs a title')
  await expect(clips.rename('other', 'Title')).rejects.toThrow('No such clip')
  // The space is trimmed before the cut. The other way round, the cut would keep the space and 199
  // letters, and the trim would leave 199.
  await clips.rename(id, ` ${'a'.repeat(300)}`)
  expect(await start().library()).toMatchObject([{ title: 'a'.repeat(200) }])
})

test('a clip stays when the trash or the product refuses, and one without a file just leaves the list', async () => {
  const remote = { clipId: 'r', url: 'u', status: 'ready', workspaceId: null, uploadUrl: null } as const
  const { start, id, path, trashItem } = folderWith({ from: SAMPLE_FILES.plain }, { remote })
  const clips = start()
  // Without a platform the shared copy can't be removed, and the method returns before it touches
  // the file or the record.
  expect(await clips.remove({ clipId: id, fromVemra: true })).toMatchObject({ status: 'failed-in-vemra' })
  trashItem.mockRejectedValueOnce(new Error('No trash'))
  // The trash comes before the index, so its failure leaves the record in place.
  await expect(clips.remove({ clipId: id, fromVemra: false })).rejects.toThrow('No trash')
  expect(await clips.library()).toMatchObject([{ fileMissing: false, share: { status: 'shared' } }])

  rmSync(path)
  // With no file there is nothing to trash, and only the record goes.
  expect(await clips.remove({ clipId: id, fromVemra: false })).toEqual({ status: 'removed' })
  expect(await start().library()).toEqual([])
})

test('a clip that is deleted takes along a side file that another program held', async () => {
  const { start, id, path, dir } = folderWith({ from: SAMPLE_FILES.plain })
  // The name under which `flatten` writes. It doesn't fit the pattern of clip names, so a restart
  // wouldn't adopt it as a clip.
  writeFileSync(`${path}.flat`, 'the whole recording')
  const scanner = fakeScanner(`${path}.flat`)
  scanner.hold()
  const clips = start()
  // The side file is deleted before the clip is trashed, so this failure comes while the clip is
  // still whole and listed.
  await expect(clips.remove({ clipId: id, fromVemra: false })).rejects.toThrow('Another program')
  expect(await clips.library()).toMatchObject([{ fileMissing: false }])
  // Held for one attempt only, which the retry gets past.
  scanner.hold(1)
  expect(await clips.remove({ clipId: id, fromVemra: false })).toEqual({ status: 'removed' })
  expect(readdirSync(dir)).toEqual(['index.json'])
})

test('another program may hold the index for a moment', async () => {
  const { start, indexPath } = folderWith({ from: SAMPLE_FILES.plain })
  fakeScanner(indexPath).hold(1)
  expect(await start().library()).toHaveLength(1)
})

test('another program may hold a clip for a moment as it is played', async () => {
  const { start, path, request } = folderWith({ from: SAMPLE_FILES.webm })
  fakeScanner(path).hold(1)
  expect((await start().media(request())).ok).toBe(true)
})

// Both ends of a range count, and the file has ten bytes, so its last place is 9. An end beyond
// that is cut: 8-2000 becomes 8-9. A lone suffix counts from the end: -3 is 7-9. Ranges that
// select nothing, run backwards or come in several parts are refused.
test.each([
  [undefined, '0-9', '0123456789'],
  ['bytes=2-4', '2-4', '234'],
  ['bytes=7-', '7-9', '789'],
  ['bytes=8-2000', '8-9', '89'],
  ['bytes=-3', '7-9', '789'],
  ['bytes=-5000', '0-9', '0123456789'],
  ['bytes=-0', '*', ''],
  ['bytes=10-', '*', ''],
  ['bytes=5-2', '*', ''],
  ['bytes=0-1,5-6', '*', ''],
])('the range %s is served as %s', async (range, served, body) => {
  const { start, path, request } = folderWith({ from: SAMPLE_FILES.webm })
  writeFileSync(path, '0123456789')
  const reply = await start().media(request(range))
  // An empty body marks the refused rows, as a served range has at least one byte. A request
  // without a range also gets 206.
  expect(reply.status).toBe(body ? 206 : 416)
  expect(reply.headers.get('content-range')).toBe(`bytes ${served}/10`)
  expect(await reply.text()).toBe(body)
})

test('a block that the system takes in parts is written whole', async () => {
  const disk = Buffer.alloc(8)
  const appender = createAppender({
    write: async (bytes, from, length, at) => ({
      bytesWritten: Buffer.from(bytes).copy(disk, at, from, from + Math.min(length, 2)),
    }),
  })
  await appender.write(Buffer.from('abcde'))
  // Starts at place 5, where the first block ended. If the appender counted its calls' places from
  // 0, this would overwrite 'abc'.
  await appender.write(Buffer.from('fgh'))
  expect([`${disk}`, appender.size]).toEqual(['abcdefgh', 8])
})

test('shutting down ends at its limit, whatever fails or hangs', async () => {
  let reachLimit = () => {}
  // One task fails at once and the other never settles, so only the limit can end the wait.
  const tasks = [() => Promise.reject(new Error('Failed')), () => new Promise(() => {})]
  const ended = shutDownClips(tasks, log, (_ms, onTimeout) => {
    // Keeps the callback, so that the test reaches the limit by hand. It is set before
    // `shutDownClips` returns, since a promise's executor runs at once.
    reachLimit = onTimeout
    return () => {}
  })
  reachLimit()
  await expect(ended).resolves.toBeUndefined()
})

test('an upload goes on when the app stays open after a shutdown', async () => {
  const { dir } = folderWith({ from: SAMPLE_FILES.fragmented })
  const steps: unknown[] = []
  const sharing = {
    onChanged() {},
    setActive: (signedIn: boolean) => steps.push(signedIn),
    shutDown: () => steps.push('shut down'),
  } as unknown as ClipSharing // Nothing else of it is used here.
  const quit = fakeQuit()
  const system = { async trashItem() {}, showItemInFolder() {} }
  const clips = createClips({ dir, createSharing: () => sharing, ...system, ...quit.hooks, log })
  // Comes while the index is still loading. The value is remembered, and the sharing gets it once
  // it exists.
  clips.setActive(true)
  await expect.poll(() => steps).toEqual([true])
  await quit.shutDown()
  quit.stayOpen()
  // The last `true` comes from staying open, which repeats the remembered sign-in without a new
  // call to `setActive`.
  expect(steps).toEqual([true, 'shut down', true])
})
