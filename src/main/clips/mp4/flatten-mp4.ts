/*
 * Moves the index of a fragmented recording to the front and copies the media data behind it.
 * `flattenMp4` reads only box headers, the `moov` and the `moof` boxes at first, has the runs
 * joined per track, and drops data that the file lacks. `buildHead` then works out every offset
 * before a byte is written. One sorted list, `runs`, ties the two halves together: its order gives
 * the offsets in the head and is also the order of copying.
 */
import { buildMoov } from './build-moov'
import { type JoinedTrack, type Jump, joinFragments } from './join-fragments'
import { type Box, childrenOfType, SHORTER_THAN_IT_WAS, type Source, topBoxes, wholeBox } from './read-boxes'
import { type Run, readFragment, type Sample, type TrackFragment, tracksOf } from './read-fragment'
import { U32_MAX, wide, words } from './write-boxes'

const COPY_PIECE = 1024 * 1024

type Sink = { readonly write: (bytes: Buffer) => Promise<unknown> }
export type Flattened = { readonly durationMs: number; readonly jumps: readonly Jump[] }

/**
 * Rewrites a fragmented MP4, which has no length and seeks poorly, as a plain one: `ftyp`, `moov`, one `mdat`. The media
 * data is streamed. Null, with nothing written, for a file that is plain already or holds no whole sample.
 */
export async function flattenMp4(source: Source, sink: Sink): Promise<Flattened | null> {
  const places = await topBoxes(source)
  const ftypPlace = places.find(({ type }) => type === 'ftyp')
  const moovPlace = places.find(({ type }) => type === 'moov')
  if (!ftypPlace || !moovPlace) throw new Error('Not an MP4 file')
  const moov = await wholeBox(source, moovPlace)
  if (childrenOfType(moov, 'mvex').length === 0) return null

  const tracks = tracksOf(moov)
  const fragments: TrackFragment[] = []
  // The last `moof` may reach beyond the file, and `wholeBox` would throw on it; skipping it saves
  // the fragments before it.
  for (const place of places.filter(({ type, end }) => type === 'moof' && end <= source.size)) {
    fragments.push(...readFragment(await wholeBox(source, place), place.start, tracks))
  }
  const { joined, jumps } = joinFragments(tracks, fragments)
  const kept = joined.map((track) => ({ ...track, runs: keepWhatIsThere(track.runs, source.size) }))
  // Sorting by position interleaves the tracks as they were recorded and lets the source be read
  // forwards.
  const runs = kept.flatMap((track) => track.runs).sort((a, b) => a.at - b.at)
  if (runs.length === 0) return null

  const { head, durationMs } = buildHead(await wholeBox(source, ftypPlace), moov, kept, runs)
  await sink.write(head)
  for (const run of runs) await copyRun(run, source, sink)
  return { durationMs, jumps }
}

/** Drops the samples whose data a cut-off recording lacks. */
function keepWhatIsThere(runs: readonly Run[], fileSize: number): Run[] {
  return runs.flatMap((run) => {
    // A data offset is signed, so a damaged one can point before the file.
    if (run.at < 0) return []
    if (run.at + run.bytes <= fileSize) return run
    const samples: Sample[] = []
    let bytes = 0
    for (const sample of run.samples) {
      // For a run at 1000 with three samples of 400 bytes in a file of 2000, the third would end
      // at 2200. Two samples and 800 bytes are kept.
      if (run.at + bytes + sample.size > fileSize) break
      samples.push(sample)
      bytes += sample.size
    }
    return samples.length > 0 ? { ...run, samples, bytes } : []
  })
}

/** All that precedes the media data. The `moov` holds offsets that depend on its own length, so it is measured first. */
function buildHead(ftyp: Box, oldMoov: Box, tracks: readonly JoinedTrack[], runs: readonly Run[]) {
  // Keyed by object identity: `tracks` must hold the very same run objects as `runs`, or the
  // lookup below falls back to 0.
  const offsetsInData = new Map<Run, number>()
  let dataSize = 0
  for (const run of runs) {
    offsetsInData.set(run, dataSize)
    dataSize += run.bytes
  }
  const mdat = mdatHeader(dataSize)
  const headLength = (isWide: boolean) =>
    ftyp.bytes.length + buildMoov(oldMoov, tracks, { isWide, offsetOf: () => 0 }).bytes.length + mdat.length

  const narrowLength = headLength(false)
  // Measured with 32-bit offsets first. If the file would pass their limit, the head is measured
  // again, as wider offsets make it longer and move the data.
  const isWide = narrowLength + dataSize > U32_MAX
  const dataStart = isWide ? headLength(true) : narrowLength
  const moov = buildMoov(oldMoov, tracks, { isWide, offsetOf: (run) => dataStart + (offsetsInData.get(run) ?? 0) })
  return { head: Buffer.concat([ftyp.bytes, moov.bytes, mdat]), durationMs: moov.durationMs }
}

function mdatHeader(dataSize: number): Buffer {
  const type = Buffer.from('mdat')
  // The size includes the header: 8 bytes here, or 16 in the long form, where a 1 stands in the
  // size field and the real size follows the type.
  if (dataSize + 8 <= U32_MAX) return Buffer.concat([words([dataSize + 8]), type])
  return Buffer.concat([words([1]), type, words(wide(dataSize + 16))])
}

async function copyRun({ at, bytes }: Run, source: Source, sink: Sink) {
  for (let copied = 0; copied < bytes; ) {
    const piece = await source.read(at + copied, Math.min(COPY_PIECE, bytes - copied))
    // Without this, an empty read would leave `copied` unchanged and the loop would never end.
    if (piece.length === 0) throw new Error(SHORTER_THAN_IT_WAS)
    await sink.write(piece)
    copied += piece.length
  }
}
