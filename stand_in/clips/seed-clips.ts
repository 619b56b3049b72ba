import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Clip } from '../../src/bridge/clips/clip'
import { DAY_MS } from '../../src/bridge/time/time-units'
import { type ClipRecord, titleFor } from '../../src/main/clips/library/clip-record'
import { CLIP_INDEX_FILE } from '../../src/main/clips/library/load-clip-index'
import { stableId } from '../platform/company/stable-id'

export const SAMPLE_FILES = {
  /** 14 s, as a clip is after finishing. */
  plain: join(import.meta.dirname, 'plain.mp4'),
  /** 8 s, as Chromium recorded it. The picture stands still from 2 s to 6 s. */
  fragmented: join(import.meta.dirname, 'fragmented.mp4'),
  /** 12 s, as Chromium recorded it: the file doesn't say how long it is. */
  webm: join(import.meta.dirname, 'recorded.webm'),
}

export type ClipSeed = Partial<Pick<Clip, 'title' | 'durationMs' | 'source'>> & {
  /** The file to copy. Null leaves the clip without one. */
  readonly from: string | null
  readonly daysAgo?: number
}

const SAMPLE_CLIPS: readonly ClipSeed[] = [
  {
    from: SAMPLE_FILES.plain,
    title: 'Harbour Hall: what the reflectors change',
    durationMs: 14_057,
    source: { kind: 'window', name: 'Harbour Hall model' },
  },
  {
    from: SAMPLE_FILES.webm,
    title: 'Ceiling panels for Quiet Schools',
    daysAgo: 1,
    durationMs: 12_000,
    source: { kind: 'area', name: null },
  },
  { from: SAMPLE_FILES.fragmented, daysAgo: 1, source: { kind: 'screen', name: null } },
  { from: SAMPLE_FILES.plain, title: 'Reading the decay chart', daysAgo: 6, durationMs: 14_057 },
]

/** Fills the clips folder of an app that isn't running, as if the clips had been recorded there. */
export function seedClips(userData: string, seeds = SAMPLE_CLIPS): ClipRecord[] {
  const dir = join(userData, 'clips')
  mkdirSync(dir, { recursive: true })
  const now = Date.now()
  const clips = seeds.map(({ from, daysAgo = 0, title, durationMs = null, source = null }, place): ClipRecord => {
    const id = stableId('clip', String(place))
    const container = from?.endsWith('.webm') ? 'webm' : 'mp4'
    const file = `${id}.${container}`
    const madeAt = new Date(now - daysAgo * DAY_MS - place) // Clips of one day are listed in the order given.
    if (from) copyFileSync(from, join(dir, file))
    const createdAt = madeAt.toISOString()
    return { id, file, title: title ?? titleFor(madeAt), durationMs, source, createdAt, container, status: 'saved' }
  })
  writeFileSync(join(dir, CLIP_INDEX_FILE), JSON.stringify({ version: 1, clips }, null, 2))
  return clips
}
