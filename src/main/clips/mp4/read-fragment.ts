/*
 * Translates the track and fragment boxes into objects whose runs have absolute positions in the
 * file. `tracksOf` comes first, because `readFragment` needs its tracks to resolve ids and missing
 * values. A value is looked for in the sample's own fields, then in `tfhd`, then in `trex`. The
 * readers from `fieldsOf` move a shared position forward, so the order of the calls must match the
 * order of the fields in the box.
 */
import { type Box, childrenOfType, fieldsOf, requiredChild } from './read-boxes'

/**
 * Set on a sample that is not a sync point. Flags of 0 therefore mean a sync sample.
 */
const NON_SYNC = 0x10000
/** A run without per-sample fields takes no room for its samples, so nothing else bounds its count. */
const BARE_RUN_MAX_SAMPLES = 1_000_000

const TFHD = { baseOffset: 0x1, description: 0x2, duration: 0x8, size: 0x10, flags: 0x20, baseIsMoof: 0x20000 }
const TRUN = { dataOffset: 0x1, firstFlags: 0x4, duration: 0x100, size: 0x200, flags: 0x400, offset: 0x800 }
const PER_SAMPLE_FIELDS = [TRUN.duration, TRUN.size, TRUN.flags, TRUN.offset]

const KINDS: Partial<Record<string, 'video' | 'audio'>> = { vide: 'video', soun: 'audio' }
/**
 * Sample descriptions are counted from 1, so 0 would point at none.
 */
const NO_DEFAULTS: Defaults = { description: 1, duration: 0, size: 0, flags: 0 }

type Defaults = Readonly<Record<'description' | 'duration' | 'size' | 'flags', number>>

export type Track = {
  readonly id: number
  readonly kind: 'video' | 'audio' | 'other'
  /** Units per second of the track's durations and decode times. */
  readonly timescale: number
  readonly defaults: Defaults
}

/** `offset` is the composition time offset. The duration changes when a gap after the sample is closed. */
export type Sample = { duration: number; readonly size: number; readonly sync: boolean; readonly offset: number }

/** Samples whose data lies back to back in the file, from `at` on. */
export type Run = {
  readonly at: number
  readonly bytes: number
  readonly samples: readonly Sample[]
  /**
   * The number of the sample description that the run uses, which ends up in `stsc`.
   */
  readonly description: number
}

/** One track's share of a fragment. Without a decode time it follows the one before. */
export type TrackFragment = { readonly track: Track; readonly decodeTime: number | null; readonly runs: readonly Run[] }

export function tracksOf(moov: Box): Track[] {
  const defaults = new Map<number, Defaults>()
  for (const trex of childrenOfType(requiredChild(moov, 'mvex'), 'trex')) {
    const { u32 } = fieldsOf(trex)
    // Arguments and properties are evaluated from left to right: first the track's id, then the
    // four defaults. Reordering the properties would swap their values.
    defaults.set(u32(), { description: u32(), duration: u32(), size: u32(), flags: u32() })
  }
  return childrenOfType(moov, 'trak').map((trak) => {
    const id = trackIdOf(trak)
    const mdia = requiredChild(trak, 'mdia')
    const timescale = fieldAfterTimes(requiredChild(mdia, 'mdhd'))
    // Times are divided by the timescale later on.
    if (timescale === 0) throw new Error('A track with no timescale')
    // The handler type follows four bytes of version and flags and four more bytes.
    const handler = childrenOfType(mdia, 'hdlr')[0]?.content.toString('latin1', 8, 12) ?? ''
    return { id, kind: KINDS[handler] ?? 'other', timescale, defaults: defaults.get(id) ?? NO_DEFAULTS }
  })
}

export const trackIdOf = (trak: Box) => fieldAfterTimes(requiredChild(trak, 'tkhd'))

/** What follows the creation and modification times: the track's id in `tkhd`, the timescale in `mvhd` and `mdhd`. */
export function fieldAfterTimes(header: Box): number {
  const fields = fieldsOf(header)
  // Both times are read only to step over them, whichever width the version gives them.
  fields.time()
  fields.time()
  return fields.u32()
}

export function readFragment(moof: Box, moofAt: number, tracks: readonly Track[]): TrackFragment[] {
  // Carried from one `traf` to the next, so they must be handled in order.
  let dataEnd = moofAt
  return childrenOfType(moof, 'traf').map((traf) => {
    const { hasFlag, u32, u64 } = fieldsOf(requiredChild(traf, 'tfhd'))
    const trackId = u32()
    const track = tracks.find(({ id }) => id === trackId)
    if (!track) throw new Error('A piece names a track the clip does not have')

    const implicitBase = hasFlag(TFHD.baseIsMoof) ? moofAt : dataEnd
    // The base offset comes before the optional defaults in the box, so it has to be read before
    // them.
    const base = hasFlag(TFHD.baseOffset) ? u64() : implicitBase
    const defaults = {
      description: hasFlag(TFHD.description) ? u32() : track.defaults.description,
      duration: hasFlag(TFHD.duration) ? u32() : track.defaults.duration,
      size: hasFlag(TFHD.size) ? u32() : track.defaults.size,
      flags: hasFlag(TFHD.flags) ? u32() : track.defaults.flags,
    }

    const runs: Run[] = []
    // A first run without an offset of its own starts at the base.
    dataEnd = base
    for (const trun of childrenOfType(traf, 'trun')) {
      const run = readRun(trun, base, dataEnd, defaults)
      // An empty run is left out, since each run becomes a chunk and its last sample may have to
      // absorb a gap.
      if (run.samples.length > 0) runs.push(run)
      dataEnd = run.at + run.bytes
    }
    const [tfdt] = childrenOfType(traf, 'tfdt')
    return { track, decodeTime: tfdt ? fieldsOf(tfdt).time() : null, runs }
  })
}

function readRun(trun: Box, base: number, previousEnd: number, defaults: Defaults): Run {
  const { version, hasFlag, u32, i32, bytesLeft } = fieldsOf(trun)
  const count = u32()
  // The offset is signed and counts from the base: 5000 and 120 give 5120.
  const at = hasFlag(TRUN.dataOffset) ? base + i32() : previousEnd
  const firstFlags = hasFlag(TRUN.firstFlags) ? u32() : defaults.flags

  const bytesPerSample = 4 * PER_SAMPLE_FIELDS.filter(hasFlag).length
  // With 12 bytes left and two fields per sample there is room for 1.5, so a count of 2 is
  // refused. This has to happen before the array is made, or a damaged count could ask for
  // billions of entries.
  const maxCount = bytesPerSample === 0 ? BARE_RUN_MAX_SAMPLES : bytesLeft() / bytesPerSample
  if (count > maxCount) throw new Error('A piece lists more samples than it has')

  // Composition offsets are unsigned in version 0 and signed otherwise.
  const readOffset = version === 0 ? u32 : i32
  // The properties stand in the order of the fields in the file, and each one present moves the
  // reader on.
  const samples = Array.from({ length: count }, (_, index): Sample => {
    // The special flags for the first sample replace the default, but flags listed per sample win
    // over both.
    const defaultFlags = index === 0 ? firstFlags : defaults.flags
    return {
      duration: hasFlag(TRUN.duration) ? u32() : defaults.duration,
      size: hasFlag(TRUN.size) ? u32() : defaults.size,
      sync: ((hasFlag(TRUN.flags) ? u32() : defaultFlags) & NON_SYNC) === 0,
      offset: hasFlag(TRUN.offset) ? readOffset() : 0,
    }
  })
  return { at, bytes: samples.reduce((sum, { size }) => sum + size, 0), samples, description: defaults.description }
}
