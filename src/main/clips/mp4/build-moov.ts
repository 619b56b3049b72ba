/*
 * Turns the old `moov` and the joined runs into the index of a plain file. `buildMoov` pairs each
 * old `trak` with its joined track, and `buildTrak` walks down through `mdia` and `minf` to
 * `stbl`, keeping boxes it has no new content for. Each track reports its duration in the movie's
 * timescale, so that the longest can go into `mvhd`. No state is kept between calls, so a caller
 * can build once to measure and again with the real offsets.
 */
import { durationOf, type JoinedTrack } from './join-fragments'
import { type Box, boxesIn, childrenOfType, requiredChild } from './read-boxes'
import { fieldAfterTimes, type Run, trackIdOf } from './read-fragment'
import { fullBox, plainBox, U32_MAX, wide, words } from './write-boxes'

const SAMPLE_TABLES = new Set(['stts', 'ctts', 'stsc', 'stsz', 'stz2', 'stco', 'co64', 'stss'])
const REBUILT_IN_MOOV = new Set(['mvhd', 'trak', 'mvex'])
const NORMAL_RATE = 0x10000

/** Where the new file keeps each run's data. Every run is one chunk. */
export type Layout = { readonly offsetOf: (run: Run) => number; readonly isWide: boolean }

/** The old `moov` with true durations and whole sample tables. Its length depends only on `isWide`. */
export function buildMoov(moov: Box, tracks: readonly JoinedTrack[], layout: Layout) {
  const mvhd = requiredChild(moov, 'mvhd')
  // A timescale of 0 would make `durationMs` NaN, so the arithmetic falls back on 1000.
  const movieTimescale = fieldAfterTimes(mvhd) || 1000
  const traks = childrenOfType(moov, 'trak').map((trak) => {
    const joined = tracks.find(({ track }) => track.id === trackIdOf(trak))
    if (!joined) throw new Error('A track went missing')
    return buildTrak(trak, joined, movieTimescale, layout)
  })
  // The 0 covers a `moov` without tracks, where `Math.max` would give -Infinity.
  const duration = Math.max(0, ...traks.map((trak) => trak.duration))
  // `mvex` has to go: its presence is what marks a file as fragmented.
  const others = boxesIn(moov).filter(({ type }) => !REBUILT_IN_MOOV.has(type))
  return {
    bytes: plainBox('moov', [withDuration(mvhd, duration), ...[...traks, ...others].map(({ bytes }) => bytes)]),
    durationMs: Math.round((duration * 1000) / movieTimescale),
  }
}

function buildTrak(trak: Box, { track, start, runs }: JoinedTrack, movieTimescale: number, layout: Layout) {
  // `mdhd` counts in the track's timescale, but `tkhd` and the edit list count in the movie's.
  // With 30,000 and 1000 units per second, 90,000 becomes 3000.
  const inMovieTime = (time: number) => Math.round((time * movieTimescale) / track.timescale)
  const mediaDuration = durationOf(runs)
  const shownFor = inMovieTime(mediaDuration)
  // An edit list that the track already has is copied as it is, so no delay is added on top of it.
  const startsAt = childrenOfType(trak, 'edts').length > 0 ? 0 : inMovieTime(start)
  const duration = startsAt + shownFor

  function rebuild(box: Box): Buffer {
    if (box.type === 'tkhd') return withDuration(box, duration)
    if (box.type === 'mdhd') return withDuration(box, mediaDuration)
    if (box.type === 'mdia' || box.type === 'minf') return plainBox(box.type, boxesIn(box).map(rebuild))
    if (box.type !== 'stbl') return box.bytes
    const descriptions = boxesIn(box).filter(({ type }) => !SAMPLE_TABLES.has(type))
    return plainBox('stbl', [...descriptions.map(({ bytes }) => bytes), ...sampleTables(runs, layout)])
  }

  const children = boxesIn(trak).map(rebuild)
  // Index 1 is just after the first child, normally `tkhd`.
  if (startsAt > 0) children.splice(1, 0, editList(startsAt, shownFor))
  return { bytes: plainBox('trak', children), duration }
}

/** A copy of an `mvhd`, `tkhd` or `mdhd` with another duration. */
function withDuration({ type, bytes, content }: Box, duration: number): Buffer {
  const isWide = content[0] === 1
  const times = isWide ? 16 : 8
  const idOrTimescale = type === 'tkhd' ? 8 : 4 // The track's id is followed by a reserved word.
  const copy = Buffer.from(bytes)
  const field = words(isWide ? wide(duration) : [Math.min(duration, U32_MAX)])
  // Skips the box header, four bytes of version and flags, both times and the id or timescale. In
  // a version 0 `mvhd` that is 4 + 8 + 4 = 16 bytes into the content.
  field.copy(copy, bytes.length - content.length + 4 + times + idOrTimescale)
  return copy
}

/** An empty edit delays a track that starts late. */
function editList(startsAt: number, shownFor: number): Buffer {
  const isWide = Math.max(startsAt, shownFor) > U32_MAX
  // Each edit is a duration, a media time and a rate; a media time of -1 shows nothing. A start at
  // 40 with 1000 to show gives 40, -1, then 1000, 0.
  const edits = isWide
    ? [...wide(startsAt), -1, -1, NORMAL_RATE, ...wide(shownFor), 0, 0, NORMAL_RATE]
    : [startsAt, -1, NORMAL_RATE, shownFor, 0, NORMAL_RATE]
  return plainBox('edts', [fullBox('elst', [2, ...edits], { version: isWide ? 1 : 0 })])
}

function sampleTables(runs: readonly Run[], { offsetOf, isWide }: Layout): Buffer[] {
  const samples = runs.flatMap((run) => run.samples)
  const offsets = samples.map(({ offset }) => offset)
  // Only version 1 of `ctts` has signed offsets.
  const cttsVersion = offsets.some((offset) => offset < 0) ? 1 : 0
  const syncNumbers = samples.flatMap(({ sync }, index) => (sync ? index + 1 : []))
  // `stsc` lists a chunk only where the sample count or description changes. Runs of 30, 30 and 12
  // samples give [1, 30, 1] and [3, 12, 1], as chunks count from 1.
  const chunkChanges = runs.flatMap(({ samples: { length }, description }, index) => {
    const before = runs[index - 1]
    const isSame = before?.samples.length === length && before.description === description
    return isSame ? [] : [[index + 1, length, description]]
  })
  const chunkOffsets = runs.map((run) => (isWide ? wide(offsetOf(run)) : offsetOf(run)))
  // Without `stss` every sample counts as a sync sample, so it is left out only when that is true.
  return [
    table('stts', countRepeats(samples.map(({ duration }) => duration))),
    offsets.some((offset) => offset !== 0) ? table('ctts', countRepeats(offsets), cttsVersion) : null,
    table('stsc', chunkChanges),
    fullBox('stsz', [0, samples.length, ...samples.map(({ size }) => size)]),
    table(isWide ? 'co64' : 'stco', chunkOffsets),
    syncNumbers.length < samples.length ? table('stss', syncNumbers) : null,
  ].filter((box) => box !== null)
}

function table(type: string, entries: readonly (number | readonly number[])[], version = 0): Buffer {
  return fullBox(type, [entries.length, ...entries.flat()], { version })
}

/** 5, 5, 7 becomes [2, 5], [1, 7]. */
function countRepeats(values: readonly number[]) {
  const entries: [count: number, value: number][] = []
  for (const value of values) {
    const last = entries.at(-1)
    // `last` is the pair inside `entries`, so this changes the list itself.
    if (last?.[1] === value) last[0] += 1
    else entries.push([1, value])
  }
  return entries
}
