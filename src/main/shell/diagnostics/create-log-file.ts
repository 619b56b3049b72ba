import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'

const LOG_FILE_NAME = 'vemra.log'
const PREVIOUS_LOG_FILE_NAME = 'vemra.previous.log'
const MAX_LOG_BYTES = 5_000_000

type Options = {
  readonly dir: string
  readonly maxBytes?: number
  /** Called once. Nothing is written to the file afterwards. */
  readonly onUnwritable: (error: unknown) => void
}

/** Appends to the log file, and rotates it into one previous file when it is full. */
export function createLogFile({ dir, maxBytes = MAX_LOG_BYTES, onUnwritable }: Options) {
  const file = join(dir, LOG_FILE_NAME)
  let size: number | null = null
  let givenUp = false

  function append(entry: string) {
    if (size === null) {
      mkdirSync(dir, { recursive: true })
      size = statSync(file, { throwIfNoEntry: false })?.size ?? 0
    }
    const bytes = Buffer.byteLength(entry)
    if (size > 0 && size + bytes > maxBytes) {
      renameSync(file, join(dir, PREVIOUS_LOG_FILE_NAME))
      size = 0
    }
    appendFileSync(file, entry)
    size += bytes
  }

  return {
    write(line: string) {
      if (givenUp) return
      try {
        append(`${line}\n`)
      } catch (error) {
        givenUp = true
        onUnwritable(error)
      }
    },
  }
}
