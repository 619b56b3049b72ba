import { readFileSync, rmSync } from 'node:fs'
import { z } from 'zod'
import { replaceFile } from './replace-file'

/** Encrypts with the system's keychain. */
export type Cipher = { readonly encrypt: (text: string) => Uint8Array; readonly decrypt: (bytes: Buffer) => string }
type Deps = {
  readonly filePath: string
  /** Null: nothing is written, and the entries live as long as the process. */
  readonly cipher: Cipher | null
  readonly onUnreadable: (error: unknown) => void
}

const Entries = z.record(z.string(), z.string())

/** Texts by key in one file, encrypted as a whole. A failed write rejects, and the next change writes again. */
export function createSessionStore({ filePath, cipher, onUnreadable }: Deps) {
  let loaded: Map<string, string> | null = null
  /** The last write failed, so the file may still hold what was removed. */
  let fileIsBehind = false

  function entries(): Map<string, string> {
    loaded ??= new Map(cipher && Object.entries(readEntries(filePath, cipher, onUnreadable)))
    return loaded
  }

  function save() {
    if (!cipher) return
    fileIsBehind = true
    if (entries().size === 0) rmSync(filePath, { force: true })
    else replaceFile(filePath, cipher.encrypt(JSON.stringify(Object.fromEntries(entries()))), { mode: 0o600 })
    fileIsBehind = false
  }

  return {
    async getItem(key: string) {
      return entries().get(key) ?? null
    },
    async setItem(key: string, value: string) {
      entries().set(key, value)
      save()
    },
    async removeItem(key: string) {
      if (entries().delete(key) || fileIsBehind) save()
    },
  }
}

function readEntries(filePath: string, cipher: Cipher, onUnreadable: Deps['onUnreadable']): z.infer<typeof Entries> {
  try {
    return parseEntries(cipher.decrypt(readFileSync(filePath)))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') onUnreadable(error)
    return {}
  }
}

function parseEntries(text: string): z.infer<typeof Entries> {
  try {
    return Entries.parse(JSON.parse(text))
  } catch {
    throw new Error('The file holds something else than entries') // The parser's own words quote what it read.
  }
}
