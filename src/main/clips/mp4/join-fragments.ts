// A plain MP4 has no decode times, only durations. So a gap between two fragments of a track must either lengthen the
// sample before it or be taken out.
import type { Run, Sample, Track, TrackFragment } from './read-fragment'

/** A larger gap is a jump of the clock, and is taken out. */
const TIMESTAMP_JUMP_MS = 1000
/** Sound and picture never begin or end at exactly the same moment. */
const SOUND_MARGIN_MS = 250

export type Jump = { readonly track: Track['kind']; readonly atMs: number; readonly jumpMs: number }

/** `start` is the decode time of the first sample. */
export type JoinedTrack = { readonly track: Track; readonly start: number; readonly runs: readonly Run[] }

type Timeline = {
  readonly track: Track
  readonly runs: Run[]
  start: number
  /** Where the samples so far end, with the jumps taken out. */
  next: number
  /** The sum of the jumps taken out. */
  shift: number
  last: Sample | undefined
}

/** A span of the recording's own clock, jumps included. */
type Span = { readonly fromMs: number; toMs: number }

/** Puts each track's fragments on one unbroken timeline. */
export function joinFragments(tracks: readonly Track[], fragments: readonly TrackFragment[]) {
  const sound = tracks.filter(({ kind }) => kind === 'audio').flatMap((track) => unbrokenSpans(track, fragments))
  const timelines = tracks.map((track): Timeline => ({ track, runs: [], start: 0, next: 0, shift: 0, last: undefined }))
  const jumps: Jump[] = []

  function closeGap(timeline: Timeline, recordedTime: number) {
    const { track, last, next, shift } = timeline
    const decodeTime = recordedTime - shift
    const gap = decodeTime - next
    const gapMs = toMs(gap, track)
    // A screen that doesn't change sends no frames. Taking that gap out would put the picture ahead of the sound.
    const isStillPicture = () =>
      track.kind === 'video' && gap > 0 && covers(sound, toMs(next + shift, track), toMs(recordedTime, track))

    if (!last) {
      timeline.start = decodeTime
      timeline.next = decodeTime
    } else if (Math.abs(gapMs) > TIMESTAMP_JUMP_MS && !isStillPicture()) {
      timeline.shift += gap
      jumps.push({ track: track.kind, atMs: Math.round(toMs(next, track)), jumpMs: Math.round(gapMs) })
    } else {
      last.duration = Math.max(0, last.duration + gap)
      timeline.next = decodeTime
    }
  }

  for (const { track, decodeTime, runs } of fragments) {
    const timeline = timelines.find((candidate) => candidate.track === track)
    if (!timeline) continue
    if (decodeTime !== null) closeGap(timeline, decodeTime)
    for (const run of runs) timeline.runs.push(run)
    timeline.next += durationOf(runs)
    timeline.last = timeline.runs.at(-1)?.samples.at(-1)
  }
  return { joined: timelines.map(({ track, start, runs }): JoinedTrack => ({ track, start, runs })), jumps }
}

/** In the track's timescale. */
export function durationOf(runs: readonly Run[]): number {
  let total = 0
  for (const { samples } of runs) for (const { duration } of samples) total += duration
  return total
}

/** The spans through which a track runs without a jump. */
function unbrokenSpans(track: Track, fragments: readonly TrackFragment[]): Span[] {
  const spans: Span[] = []
  for (const { decodeTime, runs } of fragments.filter((fragment) => fragment.track === track)) {
    const span = spans.at(-1)
    const fromMs = decodeTime === null ? (span?.toMs ?? 0) : toMs(decodeTime, track)
    const endMs = fromMs + toMs(durationOf(runs), track)
    if (span && Math.abs(fromMs - span.toMs) <= TIMESTAMP_JUMP_MS) span.toMs = endMs
    else spans.push({ fromMs, toMs: endMs })
  }
  return spans
}

function covers(spans: readonly Span[], fromMs: number, untilMs: number): boolean {
  return spans.some((span) => span.fromMs <= fromMs + SOUND_MARGIN_MS && span.toMs >= untilMs - SOUND_MARGIN_MS)
}

const toMs = (time: number, { timescale }: Track) => (time * 1000) / timescale
