import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** The new content stands whole or not at all, whenever the process ends or the power fails. */
export function replaceFile(filePath: string, content: string | Uint8Array, { mode }: { mode?: number } = {}) {
  mkdirSync(dirname(filePath), { recursive: true })
  writeFileSync(`${filePath}.tmp`, content, { mode, flush: true })
  renameSync(`${filePath}.tmp`, filePath)
}
