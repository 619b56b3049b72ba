// Before a restart at night the app notes which area the main window shows, and opens on it again afterwards.
import { readFileSync, rmSync } from 'node:fs'
import { z } from 'zod'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { replaceFile } from '../../backend/replace-file'

/** A slow install is still the same restart. */
const REOPEN_NOTE_FRESH_MS = 15 * 60_000

const noteSchema = z.object({ at: z.number(), area: z.string().nullable() })
type ReopenNote = z.infer<typeof noteSchema>

export function writeReopenNote(filePath: string, note: ReopenNote) {
  replaceFile(filePath, JSON.stringify(note))
}

/** Reads the note and removes it, so that it counts for one start only. */
export function takeReopenNote(filePath: string, now: number, log: Log): ReopenNote | null {
  try {
    const text = readFileSync(filePath, 'utf8')
    removeNote(filePath, log)
    const note = noteSchema.parse(JSON.parse(text))
    const ageMs = now - note.at
    if (ageMs >= 0 && ageMs <= REOPEN_NOTE_FRESH_MS) return note
    log.warn('updates.reopen_note_stale', { minutes: Math.round(ageMs / 60_000) })
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      log.warn('updates.reopen_note_unreadable', { error: errorMessage(error) })
    }
  }
  return null
}

function removeNote(filePath: string, log: Log) {
  try {
    rmSync(filePath)
  } catch (error) {
    log.warn('updates.reopen_note_not_removed', { error: errorMessage(error) })
  }
}
