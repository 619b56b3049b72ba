import { mkdir, readdir, readFile, rename, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from 'zod'
import type { Clip } from '../../../bridge/clips/clip'
import type { Log } from '../../backend/logger'
import { replaceFile, whenFree } from '../../backend/replace-file'
import { type ClipRecord, clipOf, clipRecord, parseClipFileName } from './clip-record'
import { type ClipFiles, nullIfMissing } from './create-clip-files'

export const CLIP_INDEX_FILE = 'index.json'
export const NO_SUCH_CLIP = 'No such clip'

const indexFile = z.object({ version: z.literal(1), clips: clipRecord.array() })

export type ClipIndex = Awaited<ReturnType<typeof loadClipIndex>>

type Deps = { readonly files: ClipFiles; readonly titleFor: (createdAt: Date) => string; readonly log: Log }
type Records = Map<string, ClipRecord>

/**
 * Reads the index and reconciles it with the folder. Afterwards every change is made in memory and then written; when
 * the write fails the change stays, and the next write carries it. Only saved clips are visible to the readers.
 */
export async function loadClipIndex(deps: Deps) {
  const { dir } = deps.files
  await mkdir(dir, { recursive: true })
  const records: Records = new Map((await readRecords(deps)).map((record) => [record.id, record]))

  function write() {
    replaceFile(join(dir, CLIP_INDEX_FILE), JSON.stringify({ version: 1, clips: [...records.values()] }, null, 2))
  }
  function record(id: string): ClipRecord | null {
    const found = records.get(id)
    return found?.status === 'saved' ? { ...found } : null
  }

  const changes = (await settleUnfinished(records, deps)) + (await adoptStrayFiles(records, deps))
  if (changes > 0) write()

  return {
    record,
    fileOf: (id: string) => record(id)?.file ?? null,

    /** Newest first. */
    list(): Clip[] {
      const saved = [...records.values()].filter(({ status }) => status === 'saved')
      return saved.map(clipOf).sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt))
    },

    async add(added: ClipRecord) {
      records.set(added.id, added)
      write()
    },

    async update(id: string, change: Partial<ClipRecord>): Promise<ClipRecord> {
      const before = records.get(id)
      if (!before) throw new Error(NO_SUCH_CLIP)
      const after = { ...before, ...change }
      records.set(id, after)
      write()
      return after
    },

    async remove(id: string) {
      if (records.delete(id)) write()
    },
  }
}

/** An index that makes no sense is set aside. Its clips then come back as stray files. */
async function readRecords({ files: { dir }, log }: Deps): Promise<ClipRecord[]> {
  const text = await whenFree(() => readFile(join(dir, CLIP_INDEX_FILE), 'utf8')).catch(nullIfMissing)
  if (text === null) return []
  try {
    return indexFile.parse(JSON.parse(text)).clips
  } catch (error) {
    const keptAs = `index.unreadable-${Date.now()}.json`
    // The message of a syntax error quotes the text, which holds people's titles.
    log.warn('clips.index_unreadable', { error: error instanceof z.ZodError ? error.message : 'Not JSON', keptAs })
    await whenFree(() => rename(join(dir, CLIP_INDEX_FILE), join(dir, keptAs)))
    return []
  }
}

/** Keeps what a crash left of a recording. Returns the number of records changed. */
async function settleUnfinished(records: Records, { files, log }: Deps): Promise<number> {
  const unfinished = [...records.values()].filter(({ status }) => status !== 'saved')
  for (const record of unfinished) {
    const { id, file } = record
    if (await files.size(file)) {
      records.set(id, { ...record, status: 'saved' })
      log.info('clips.unfinished_kept', { id })
    } else {
      await files.remove(file)
      records.delete(id)
      log.info('clips.unfinished_dropped', { id })
    }
  }
  return unfinished.length
}

/** Returns the number of records added. */
async function adoptStrayFiles(records: Records, { files: { dir }, titleFor, log }: Deps): Promise<number> {
  const countBefore = records.size
  for (const file of await readdir(dir)) {
    const name = parseClipFileName(file)
    if (!name || records.has(name.id)) continue
    const stats = await stat(join(dir, file)).catch(nullIfMissing)
    if (!stats?.size) continue
    const { id, container } = name
    const madeAt = stats.birthtimeMs > 0 ? stats.birthtime : stats.mtime
    const unknown = { durationMs: null, source: null }
    const createdAt = madeAt.toISOString()
    records.set(id, { id, file, title: titleFor(madeAt), ...unknown, createdAt, container, status: 'saved' })
    log.info('clips.file_found', { id })
  }
  return records.size - countBefore
}
