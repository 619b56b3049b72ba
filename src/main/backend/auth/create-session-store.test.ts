/*
 * Runs the session store against real files in a temporary folder, with a cipher that only
 * reverses text. A store reads its file just once, so a second store opened on the same path shows
 * what really reached the disk. A reported read error fails the test unless it passes its own
 * handler. The later tests cover files that can't be decrypted, are held by another program or
 * have to be set aside.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmdirSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeScanner } from '../../../../tests/fake-scanner'
import { type Cipher, createSessionStore } from './create-session-store'

const folder = mkdtempSync(join(tmpdir(), 'vemra-session-'))
afterAll(() => rmSync(folder, { recursive: true }))

/**
 * Its own inverse, so it serves both directions: `token` is stored as `nekot`, which a search for
 * the plain word won't find.
 */
const mirror = (text: string) => [...text].reverse().join('')
const cipher: Cipher = {
  encrypt: async (text) => Buffer.from(mirror(text)),
  decrypt: async (bytes) => mirror(bytes.toString()),
}
const neverUnreadable = (error: unknown) => expect.unreachable(String(error))
let filePath: string
let files = 0
// The subfolder is only named here, not made: a test that places a file by hand has to create it
// first.
beforeEach(() => {
  filePath = join(folder, `${files++}`, 'session')
})
const open = (onUnreadable: (error: unknown) => void = neverUnreadable) =>
  createSessionStore({ filePath, cipher: Promise.resolve(cipher), onUnreadable })

test('entries are saved encrypted and owner-only, and the file goes with the last one', async () => {
  const store = open()
  await Promise.all(['a', 'b', 'c'].map((key) => store.setItem(key, `token-${key}`)))
  await store.removeItem('b')
  expect(readFileSync(filePath, 'utf8')).not.toContain('token')
  expect(statSync(filePath).mode & 0o777).toBe(0o600)

  const next = open()
  expect(await Promise.all(['a', 'b', 'c'].map(next.getItem))).toEqual(['token-a', null, 'token-c'])
  await next.removeItem('a')
  await next.removeItem('c')
  expect(existsSync(filePath)).toBe(false)
})

test('a failed removal is retried by the next one, although the entry is already gone', async () => {
  const store = open()
  await store.setItem('session', 'token')
  rmSync(filePath)
  mkdirSync(filePath) // A folder can't be removed like a file.
  // The first call takes the entry out of memory and then fails on the folder. The second finds
  // nothing to delete and rejects only because the store remembers that its file is behind.
  await expect(store.removeItem('session')).rejects.toThrow()
  await expect(store.removeItem('session')).rejects.toThrow()

  rmdirSync(filePath)
  writeFileSync(filePath, 'the session of before')
  await store.removeItem('session')
  expect(existsSync(filePath)).toBe(false)
})

// This cipher never rejects, so each content fails at parsing: the first comes out as reversed
// words, the second is JSON with a number in place of a string, the third is incomplete JSON.
test.each([
  { name: 'of another computer', content: 'not for this keychain' },
  { name: 'of another shape', content: mirror('{"session":{"token":1}}') },
  { name: 'that was cut off', content: mirror('{"session":token') },
])('a file $name is reported once, and the next write replaces it', async ({ content }) => {
  mkdirSync(join(filePath, '..'))
  writeFileSync(filePath, content)
  const onUnreadable = vi.fn()
  const store = open(onUnreadable)
  expect(await store.getItem('session')).toBeNull()
  await store.setItem('session', 'token')
  // Both calls above share one load, so the file is read, and reported, once.
  expect(onUnreadable).toHaveBeenCalledOnce()
  expect(String(onUnreadable.mock.lastCall)).not.toContain('token')
  expect(await open().getItem('session')).toBe('token')
})

test('without a keychain the disk is never touched', async () => {
  const store = createSessionStore({ filePath, cipher: Promise.resolve(null), onUnreadable: neverUnreadable })
  await store.setItem('session', 'token')
  expect(await store.getItem('session')).toBe('token')
  expect(existsSync(filePath)).toBe(false)
})

test('an unreadable file that is to be kept is set aside before the next write', async () => {
  mkdirSync(join(filePath, '..'))
  writeFileSync(filePath, 'typed under another keychain')
  const setUnreadableAside = { onFailed: neverUnreadable }
  const store = createSessionStore({ filePath, cipher: Promise.resolve(cipher), onUnreadable() {}, setUnreadableAside })
  await store.setItem('a', 'typed now')
  const names = readdirSync(join(filePath, '..'))
  // The name ends in the time of the rename, so only its start is known here.
  const aside = names.find((name) => name.startsWith('session.unreadable-')) ?? expect.unreachable()
  expect(readFileSync(join(filePath, '..', aside), 'utf8')).toBe('typed under another keychain')
  expect(await open().getItem('a')).toBe('typed now')
})

test('another program may hold the file for a moment during each step', async () => {
  const scanner = fakeScanner(filePath)
  await open().setItem('a', 'token')
  scanner.hold(20)
  // A new store has nothing in memory, so it must get the entry from the file.
  const store = open()
  expect(await store.getItem('a')).toBe('token')
  scanner.hold(2)
  await store.setItem('a', 'new token')
  expect(await open().getItem('a')).toBe('new token')
  scanner.hold(2)
  await store.removeItem('a')
  expect(existsSync(filePath)).toBe(false)
})

/**
 * Takes the scanner because the rows are made before a test has one. The moment a row calls `hold`
 * decides which step fails.
 */
type Refusal = (scanner: ReturnType<typeof fakeScanner>) => Cipher['decrypt']
const failing = (message: string) => async () => {
  throw new Error(message)
}
test.each<[string, Refusal]>([
  ['whose keychain is closed for now', () => failing('safeStorage.decryptStringAsync is temporarily unavailable.')],
  [
    'that another program goes on holding',
    (scanner) => {
      // Held while the store is being set up, before the file is read, so the read itself fails.
      scanner.hold()
      return cipher.decrypt
    },
  ],
  [
    'that can be neither read nor set aside',
    (scanner) => async () => {
      // Held only after the file was read: decrypting fails first, then the rename that would set
      // it aside.
      scanner.hold()
      throw new Error('Not for this keychain')
    },
  ],
])('a file %s is left alone, and what is typed lasts for the run', async (_name, refuse) => {
  const first = open()
  await first.setItem('a', 'typed before')
  const openWith = (keychain: Cipher) => {
    const setUnreadableAside = { onFailed() {} }
    return createSessionStore({ filePath, cipher: Promise.resolve(keychain), onUnreadable() {}, setUnreadableAside })
  }
  const scanner = fakeScanner(filePath)
  const refused = openWith({ ...cipher, decrypt: refuse(scanner) })
  await refused.setItem('b', 'typed now')
  // `b` is the only entry in memory here, so this removal would delete the file if the store still
  // wrote to it.
  await refused.removeItem('b')
  await refused.setItem('c', 'typed now')
  expect([await refused.getItem('c'), await refused.isOnDisk()]).toEqual(['typed now', false])
  expect(readdirSync(join(filePath, '..'))).toEqual(['session'])
  scanner.release()
  const next = openWith(cipher)
  expect([await next.getItem('a'), await next.isOnDisk()]).toEqual(['typed before', true])
})
