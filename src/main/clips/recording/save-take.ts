/*
 * Finishes a take in one of two ways: `saveTake` closes its file, flattens an mp4 and marks the
 * index record as saved, while `discardTake` removes both file and record. A take with nothing
 * written goes from the first to the second. Errors become a logged `failed` outcome, not a
 * rejection.
 */
import type { ClipOutcome } from '../../../bridge/clips/clip-recording'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { clipOf } from '../library/clip-record'
import type { ClipFiles } from '../library/create-clip-files'
import type { ClipIndex } from '../library/load-clip-index'
import { CLIP_COPY, writeFailureMessage } from './clip-copy'
import type { ClipWriter, Take } from './take'

/**
 * How far the file's length may lie from the recorded time before it is logged. With 10,000 ms
 * recorded, a file of 12,000 ms passes and one of 12,001 ms is logged.
 */
const LENGTH_MISMATCH_MS = 2000

export type SaveDeps = {
  readonly files: Pick<ClipFiles, 'remove' | 'size' | 'flatten'> & {
    readonly create: (file: string) => Promise<ClipWriter>
  }
  readonly index: Pick<ClipIndex, 'add' | 'update' | 'remove'>
  readonly platform: string
  readonly log: Log
}

/** Turns a take whose writes are done into a clip. After an error its file stays, for the index's next load to settle. */
export async function saveTake(take: Take, deps: SaveDeps): Promise<ClipOutcome> {
  const { files, index, platform, log } = deps
  const { id, file, failure } = take
  if (!file || file.writer.size === 0) {
    log.warn('clips.nothing_recorded', { id })
    await discardTake(take, deps)
    // The take's own failure is told only if a write failed. Otherwise the person reads that
    // nothing was recorded.
    return { status: 'failed', message: (take.hasWriteFailed && failure) || CLIP_COPY.nothingRecorded, clip: null }
  }
  try {
    // Closed before flattening, which works on the file by its name.
    await file.writer.close()
    const durationMs = Math.round(take.elapsedMs)
    const fileMs = take.prepared?.container === 'mp4' ? await flatten(take, file.name, deps) : null
    const clip = clipOf(await index.update(id, { status: 'saved', durationMs }))
    // Flattening can change the size, so it is asked for again then. Without flattening, or
    // without an answer, the writer's count stands.
    const bytes = (fileMs === null ? null : await files.size(file.name)) ?? file.writer.size
    log.info('clips.saved', { id, durationMs, bytes, fileMs, afterFailure: failure !== null })
    // The outcome is `failed` but still carries the clip, as what came before the failure has been
    // saved.
    if (failure) return { status: 'failed', message: failure, clip }
    return { status: 'saved', clip, warnings: warningsOf(take, platform) }
  } catch (error) {
    log.error('clips.save_failed', { id, error: errorMessage(error) })
    return { status: 'failed', message: writeFailureMessage(error), clip: null }
  }
}

/** Returns the file's own length, or null when it stays as it was written. A fragmented clip still plays. */
async function flatten({ id, source, elapsedMs }: Take, file: string, { files, log }: SaveDeps) {
  try {
    const flattened = await files.flatten(file)
    if (!flattened) return null
    const { durationMs: fileMs, jumps } = flattened
    const lengths = { id, recordedMs: Math.round(elapsedMs), fileMs }
    if (jumps.length > 0) log.warn('clips.timestamps_jumped', { ...lengths, kind: source.kind, jumps })
    if (Math.abs(fileMs - elapsedMs) > LENGTH_MISMATCH_MS) {
      log.warn('clips.length_mismatch', { ...lengths, jumps: jumps.length })
    }
    return fileMs
  } catch (error) {
    // Not passed on: the clip is still saved, with the file as it is.
    log.warn('clips.flatten_failed', { id, error: errorMessage(error) })
    return null
  }
}

function warningsOf({ pictureEnded, source, notices }: Take, platform: string): string[] {
  const missing = [...notices].map((notice) =>
    notice === 'computer-sound-unavailable' && platform === 'darwin'
      ? CLIP_COPY.computerSoundOnMac
      : CLIP_COPY.notice[notice],
  )
  return pictureEnded ? [CLIP_COPY.pictureEnded[source.kind], ...missing] : missing
}

/** Leaves nothing of a take, also when its file is still being made. It never rejects. */
export async function discardTake(take: Take, { files, index, log }: SaveDeps) {
  // The file may still be in the making, and `take.file` is read only after that has settled.
  await take.writes
  const { id, file } = take
  if (!file) return
  // A failed close is only logged, so that the removal still goes ahead.
  await file.writer.close().catch((error) => log.warn('clips.close_failed', { id, error: errorMessage(error) }))
  try {
    // The file goes first. If that fails, the record stays in the index and still points to it.
    await files.remove(file.name)
    await index.remove(id)
  } catch (error) {
    log.error('clips.discard_failed', { id, error: errorMessage(error) })
  }
}
