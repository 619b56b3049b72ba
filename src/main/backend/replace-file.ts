// On Windows a virus scanner, a backup or a cloud folder may hold one of the app's files for a moment. Whoever opens or
// deletes it then gets EBUSY, and whoever renames it EPERM.
import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { mkdir, rename, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

const PAUSE_MS = 20
/** After four seconds the sign-in client takes a session that is still being saved for "offline". */
const LIMIT_MS = 3_000
/** Main stands still meanwhile. */
const SYNC_LIMIT_MS = 1_000
/** For what the app reads at its start, when no window is open yet. */
export const START_LIMIT_MS = 5_000

/** Replaces a file atomically, also across a crash or a power failure. */
export function replaceFile(filePath: string, text: string) {
  mkdirSync(dirname(filePath), { recursive: true })
  whenFreeSync(() => writeFileSync(`${filePath}.tmp`, text, { flush: true }))
  whenFreeSync(() => renameSync(`${filePath}.tmp`, filePath))
}

/** The same for callers that can wait for a promise: main goes on meanwhile. */
export async function replaceFileAsync(filePath: string, content: Uint8Array, { mode }: { readonly mode: number }) {
  await mkdir(dirname(filePath), { recursive: true })
  await whenFree(() => writeFile(`${filePath}.tmp`, content, { mode, flush: true }))
  await whenFree(() => rename(`${filePath}.tmp`, filePath))
}

/** Runs `act` again while another program holds its file. After the limit it throws the error. */
export async function whenFree<Result>(act: () => Promise<Result>, { limitMs = LIMIT_MS } = {}): Promise<Result> {
  const givenUpAt = performance.now() + limitMs
  for (;;) {
    try {
      return await act()
    } catch (error) {
      if (!isHeld(error) || performance.now() > givenUpAt) throw error
      await sleep(PAUSE_MS)
    }
  }
}

/** The same for callers that can't wait for a promise. */
export function whenFreeSync<Result>(act: () => Result, { limitMs = SYNC_LIMIT_MS } = {}): Result {
  const givenUpAt = performance.now() + limitMs
  for (;;) {
    try {
      return act()
    } catch (error) {
      if (!isHeld(error) || performance.now() > givenUpAt) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, PAUSE_MS)
    }
  }
}

/** For want of rights, opening a file or making a folder fails with EPERM, too. That doesn't pass. */
export function isHeld(error: unknown): boolean {
  const { code, syscall = '' } = error as NodeJS.ErrnoException
  return code === 'EBUSY' || (code === 'EPERM' && !['open', 'mkdir'].includes(syscall))
}
