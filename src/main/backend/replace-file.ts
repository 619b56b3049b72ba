import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** On Windows a virus scanner briefly locks a file that was just written. */
const LOCKED_CODES = ['EPERM', 'EACCES', 'EBUSY']
const LOCKED_LIMIT_MS = 300

/** Replaces a file atomically, also across a crash or a power failure. */
export function replaceFile(filePath: string, content: string | Uint8Array, { mode }: { mode?: number } = {}) {
  mkdirSync(dirname(filePath), { recursive: true })
  writeFileSync(`${filePath}.tmp`, content, { mode, flush: true })
  renameOver(`${filePath}.tmp`, filePath)
}

/** A rename that waits for a briefly locked file. */
export function renameOver(from: string, to: string) {
  const givenUpAt = performance.now() + LOCKED_LIMIT_MS
  for (;;) {
    try {
      return renameSync(from, to)
    } catch (error) {
      const isLocked = LOCKED_CODES.includes((error as NodeJS.ErrnoException).code ?? '')
      if (!isLocked || performance.now() > givenUpAt) throw error
    }
  }
}
