import { readFile, rename, rm } from 'node:fs/promises'
import { z } from 'zod'
import { isHeld, replaceFileAsync, whenFree } from '../replace-file'

/** The window waits as it does for the keychain. Not for ever, or a file that stays held would keep the app from starting. */
const READ_LIMIT_MS = 30_000

/** Encrypts with the system's keychain, which may first have to ask the person. */
export type Cipher = {
  readonly encrypt: (text: string) => Promise<Uint8Array>
  readonly decrypt: (bytes: Buffer) => Promise<string>
}
type Deps = {
  readonly filePath: string
  /** Null: nothing is written, and the entries live as long as the process. */
  readonly cipher: Promise<Cipher | null>
  readonly onUnreadable: (error: unknown) => void
  /**
   * Keeps an unreadable file, which the next write would replace. One of another keychain is renamed. If that fails,
   * another program holds the file, or the right keychain is only closed, because the person refused it, the file stays
   * as it is and the entries last until the app quits. Without this option such a file is lost, as the session's may be.
   */
  readonly setUnreadableAside?: { readonly onFailed: (error: unknown) => void }
}

/** Electron's message when the keychain is there but gives no key now. */
const isKeychainClosed = (error: unknown) => error instanceof Error && /temporarily unavailable/.test(error.message)

const Entries = z.record(z.string(), z.string())

/** A key-value store in one encrypted file. A failed write rejects, and the next change writes again. */
export function createSessionStore({ filePath, cipher, onUnreadable, setUnreadableAside }: Deps) {
  let loading: Promise<Map<string, string>> | null = null
  let lastWrite = Promise.resolve()
  /** The last write failed, so the file may still hold what was removed. */
  let fileIsBehind = false
  /** What the file holds can't be read in this run, so it must not be replaced. */
  let leavesFile = false
  /** The last write found the keychain closed. */
  let isInMemory = false

  async function unreadable(error: unknown) {
    onUnreadable(error)
    if (!setUnreadableAside) return
    leavesFile = isKeychainClosed(error) || isHeld(error)
    if (leavesFile) return
    try {
      await whenFree(() => rename(filePath, `${filePath}.unreadable-${Date.now()}`))
    } catch (renameError) {
      leavesFile = true
      setUnreadableAside.onFailed(renameError)
    }
  }

  function entries(): Promise<Map<string, string>> {
    loading ??= readEntries(filePath, cipher, unreadable).then((found) => new Map(Object.entries(found)))
    return loading
  }

  /** Writes are serialised, each with a snapshot of the entries. */
  function save(changed: ReadonlyMap<string, string>): Promise<void> {
    const text = changed.size > 0 ? JSON.stringify(Object.fromEntries(changed)) : null
    const write = lastWrite.then(async () => {
      if (leavesFile) return
      try {
        await writeEntries(filePath, cipher, text)
        isInMemory = false
      } catch (error) {
        if (!setUnreadableAside || !isKeychainClosed(error)) throw error
        isInMemory = true
      }
    })
    lastWrite = write.then(
      () => {
        fileIsBehind = false
      },
      () => {
        fileIsBehind = true // The caller gets the error.
      },
    )
    return write
  }

  return {
    async getItem(key: string) {
      return (await entries()).get(key) ?? null
    },
    async setItem(key: string, value: string) {
      await save((await entries()).set(key, value))
    },
    /** False: what was set lasts until the app quits. */
    async isOnDisk() {
      await entries()
      return (await cipher) !== null && !leavesFile && !isInMemory
    },
    async removeItem(key: string) {
      const kept = await entries()
      if (kept.delete(key) || fileIsBehind) await save(kept)
    },
  }
}

async function writeEntries(filePath: string, cipher: Deps['cipher'], text: string | null) {
  const keychain = await cipher
  if (!keychain) return
  if (text === null) await whenFree(() => rm(filePath, { force: true }))
  else await replaceFileAsync(filePath, await keychain.encrypt(text), { mode: 0o600 })
}

async function readEntries(filePath: string, cipher: Deps['cipher'], onUnreadable: (error: unknown) => Promise<void>) {
  const keychain = await cipher
  if (!keychain) return {}
  try {
    return parseEntries(await keychain.decrypt(await whenFree(() => readFile(filePath), { limitMs: READ_LIMIT_MS })))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') await onUnreadable(error)
    return {}
  }
}

function parseEntries(text: string): z.infer<typeof Entries> {
  try {
    return Entries.parse(JSON.parse(text))
  } catch {
    throw new Error('The file holds something else than entries') // The parser's message would quote the session.
  }
}
