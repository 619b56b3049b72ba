import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { ClipRecord } from './clip-record'
import type { ClipFiles } from './create-clip-files'
import type { ClipIndex } from './load-clip-index'

export type ClipRepair = ReturnType<typeof createClipRepair>

type Deps = { readonly index: ClipIndex; readonly files: ClipFiles; readonly log: Log }

/** Finishes an MP4 clip that a crash left fragmented, when it is first played or shared. Once per clip and run. */
export function createClipRepair({ index, files, log }: Deps) {
  const outcomes = new Map<string, Promise<void>>()

  async function finish({ id, file, container, remote, durationMs }: ClipRecord) {
    // The bytes must not change under an upload that has begun.
    if (container !== 'mp4' || remote?.status === 'uploading') return
    try {
      const flattened = await files.flatten(file)
      if (!flattened) return
      const { durationMs: fileMs, jumps } = flattened
      log.info('clips.flattened', { id, fileMs })
      if (jumps.length > 0) log.warn('clips.timestamps_jumped', { id, fileMs, jumps })
      if (durationMs === null) await index.update(id, { durationMs: fileMs })
    } catch (error) {
      log.warn('clips.flatten_failed', { id, error: errorMessage(error) }) // A fragmented clip still plays.
    }
  }

  return {
    /** Resolves when the clip's file may be read. It never rejects. */
    async ensure(clipId: string) {
      const record = index.record(clipId)
      if (record && !outcomes.has(clipId)) outcomes.set(clipId, finish(record))
      await outcomes.get(clipId)
    },
    /** Waits for a finishing that is running, and starts none. */
    settled: async (clipId: string) => outcomes.get(clipId),
  }
}
