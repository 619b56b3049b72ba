import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** On Windows a virus scanner reads what was just written, and nobody may replace it meanwhile. */
const HELD_CODES = ['EPERM', 'EACCES', 'EBUSY']
const HELD_LIMIT_MS = 300

/** The new content stands whole or not at all, whenever the process ends or the power fails. */
export function replaceFile(filePath: string, content: string | Uint8Array, { mode }: { mode?: number } = {}) {
  mkdirSync(dirname(filePath), { recursive: true })
  writeFileSync(`${filePath}.tmp`, content, { mode, flush: true })
  renameOver(`${filePath}.tmp`, filePath)
}

function renameOver(from: string, to: string) {
  const givenUpAt = performance.now() + HELD_LIMIT_MS
  for (;;) {
    try {
      return renameSync(from, to)
    } catch (error) {
      const isHeld = HELD_CODES.includes((error as NodeJS.ErrnoException).code ?? '')
      if (!isHeld || performance.now() > givenUpAt) throw error
    }
  }
}
