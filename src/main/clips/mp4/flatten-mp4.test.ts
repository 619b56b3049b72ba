/*
 * Runs `flattenMp4` on a stored recording, on clips that ffmpeg makes and on boxes built by hand.
 * `flatten` serves the input from memory and gathers what is written; ffmpeg and ffprobe, which
 * must be installed, then judge the output independently of the code under test. The hand-built
 * fragments reach timelines and damage that an encoder wouldn't readily produce. Files for the
 * tools go into one temporary folder, which is removed at the end.
 */
import { execFileSync, spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { SAMPLE_FILES } from '../../../../stand_in/clips/seed-clips'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import { flattenMp4 } from './flatten-mp4'
import { fullBox, plainBox } from './write-boxes'

const folder = mkdtempSync(join(tmpdir(), 'vemra-mp4-'))
afterAll(() => rmSync(folder, { recursive: true }))

const chromiumRecording = readFileSync(SAMPLE_FILES.fragmented)

async function flatten(input: Buffer) {
  const written: Buffer[] = []
  // Short reads, as a file may give them.
  const read = async (at: number, length: number) => input.subarray(at, at + Math.min(length, 1000))
  const result = await flattenMp4({ size: input.length, read }, { write: async (bytes) => written.push(bytes) })
  return { result, output: Buffer.concat(written) }
}

function saved(bytes: Buffer): string {
  // Each call overwrites the same file. That works because the callers run their tool
  // synchronously and are done with the file before the next call.
  const path = join(folder, 'clip.mp4')
  writeFileSync(path, bytes)
  return path
}

/** Three seconds with reordered frames, in fragments of one. */
function fragmentedByFfmpeg(firstTrack: 'picture' | 'sound', flags = ''): Buffer {
  const inputs = '-f lavfi -i testsrc=d=3:s=64x48:r=10 -f lavfi -i sine=d=3'
  const order = firstTrack === 'picture' ? '-map 0 -map 1' : '-map 1 -map 0'
  // At 10 frames a second, `-g 10` puts a key frame at least every second, and `frag_keyframe`
  // starts a fragment at each. `flags` is glued to the list, so it must begin with a plus sign.
  const format = `-c:v libx264 -g 10 -c:a libopus -movflags frag_keyframe+empty_moov${flags} -f mp4 -`
  // Splitting on spaces works only while no single argument contains one.
  return execFileSync('ffmpeg', `-v error ${inputs} ${order} ${format}`.split(' '))
}

/** The size and hash of every packet, in order, for each track. */
function packetsOf(bytes: Buffer): string[][] {
  // With `-c copy` the hashes are of the stored packets, not of decoded pictures. `spawnSync`
  // doesn't throw when ffmpeg fails, so a cut-off file still yields the rows that were printed.
  const { stdout } = spawnSync('ffmpeg', ['-i', saved(bytes), '-map', '0', '-c', 'copy', '-f', 'framemd5', '-'])
  const rows = `${stdout}`.split('\n').map((line) => line.split(/, */))
  // Columns 4 and 5 are size and hash. The times before them are left out, since joining may
  // change them. Comment lines start with `#` and match neither track.
  return ['0', '1'].map((track) => rows.filter(([index]) => index === track).map((row) => `${row[4]} ${row[5]}`))
}

function decodingErrors(bytes: Buffer): string {
  return `${spawnSync('ffmpeg', ['-v', 'error', '-i', saved(bytes), '-f', 'null', '-']).stderr}`
}

function trackTimes(bytes: Buffer): { startMs: number; endMs: number }[] {
  const query = ['-v', 'error', '-show_entries', 'stream=start_time,duration', '-of', 'csv=p=0', saved(bytes)]
  const lines = `${execFileSync('ffprobe', query)}`.trim().split('\n')
  return lines.map((line) => {
    const [startMs = 0, lengthMs = 0] = line.split(',').map((seconds) => Number(seconds) * 1000)
    return { startMs, endMs: startMs + lengthMs }
  })
}

// `omit_tfhd_offset` leaves the base offset out of `tfhd`, so `readFragment` has to work out that
// the second track's data starts where the first one's ended.
test.each([
  ['Chromium’s recording with a still picture', () => chromiumRecording, 7940],
  ['picture first', () => fragmentedByFfmpeg('picture'), 3100],
  ['sound first, with implied offsets', () => fragmentedByFfmpeg('sound', '+omit_tfhd_offset'), 3100],
])('keeps every packet, and picture and sound end together: %s', async (_name, make, lengthMs) => {
  const input = make()
  const { result, output } = await flatten(input)

  expect(result?.jumps).toEqual([])
  expect(Math.abs((result?.durationMs ?? 0) - lengthMs)).toBeLessThan(150)
  // Two empty lists would also be equal, so this makes sure that the next comparison has packets
  // to compare.
  expect(packetsOf(output).flat().length).toBeGreaterThan(100)
  expect(packetsOf(output)).toEqual(packetsOf(input))
  expect(decodingErrors(output)).toBe('')
  for (const { endMs } of trackTimes(output)) expect(Math.abs(endMs - lengthMs)).toBeLessThan(150)
  // The output has no `mvex`, so a second pass must find nothing to do and write nothing.
  expect(await flatten(output)).toEqual({ result: null, output: Buffer.alloc(0) })
})

test('a recording that is cut in its first fragment is left alone', async () => {
  // The search finds the type bytes, which come four bytes after the start of the box. The cut
  // below therefore leaves 24 bytes of the `moof`, too few to be read as a fragment.
  const firstFragmentAt = chromiumRecording.indexOf('moof')
  expect((await flatten(chromiumRecording.subarray(0, firstFragmentAt + 20))).result).toBeNull()
})

test.each([FIRST_SEED, FIRST_SEED + 1, FIRST_SEED + 2, FIRST_SEED + 3])(
  'a recording that is cut anywhere plays to its last whole sample, or is left alone: seed %i',
  async (seed) => {
    const whole = packetsOf(chromiumRecording)
    const firstFragmentAt = chromiumRecording.indexOf('moof')
    const cutAt = firstFragmentAt + Math.floor(seededRandom(seed)() * (chromiumRecording.length - firstFragmentAt))
    const cut = chromiumRecording.subarray(0, cutAt)
    const { result, output } = await flatten(cut)
    // A packet that the cut shortened differs in size and hash from the one at the same place in
    // the whole recording, so it isn't expected in the output.
    const wholeSamples = packetsOf(cut).map((packets, track) => packets.filter((one, at) => one === whole[track]?.[at]))
    expect(result ? packetsOf(output) : [[], []], `cut at ${cutAt}`).toEqual(wholeSamples)
    if (result) expect(decodingErrors(output), `cut at ${cutAt}`).toBe('')
  },
)

/** Chromium's header, then for each track fragments of one second that begin at the given times. */
function withFragmentsAt(startsMs: { video: number[]; audio: number[] }): Buffer {
  // Times become track units: 1500 ms is 45,000 at 30 units per millisecond for video, and 72,000
  // at 48 for audio. Each fragment is one sample that lasts a whole second.
  const fragments = [
    ...startsMs.video.map((atMs) => fragment(1, atMs * 30, [1, 0], 30_000)),
    ...startsMs.audio.map((atMs) => fragment(2, atMs * 48, [1, 0], 48_000)),
  ]
  return Buffer.concat([header(), ...fragments])
}

/**
 * Steps back over the size field, so that the header ends exactly where the first `moof` begins.
 */
const header = () => chromiumRecording.subarray(0, chromiumRecording.indexOf('moof') - 4)

/** `run` is the sample count and the data offset. Each sample is one byte long. */
function fragment(trackId: number, decodeTime: number, run: number[], duration = 1, runFlags = 0x1) {
  // The flags announce a default duration, a default size of 1 and offsets that count from the
  // `moof`. With a data offset of 0 the sample's byte is the first of the `moof` itself, so no
  // `mdat` is needed.
  const tfhd = fullBox('tfhd', [trackId, duration, 1], { flags: 0x20018 })
  const trun = fullBox('trun', run, { flags: runFlags })
  return plainBox('moof', [plainBox('traf', [tfhd, fullBox('tfdt', [decodeTime]), trun])])
}

// In the first case the sound ends at 1000 and resumes at 1500. The gap of 500 is within the
// limit, so the first sample grows to 1500 and the total is 2500. In the third, the picture's gap
// of 2000 exceeds the limit, but sound runs through it, so it stays. In the step back, the late
// start of 2000 counts towards the 4000.
test.each([
  { name: 'a small gap lengthens the sample before it', video: [], audio: [0, 1500], lengthMs: 2500, jumps: [] },
  { name: 'a late start counts', video: [0], audio: [40], lengthMs: 1040, jumps: [] },
  { name: 'a still picture stays', video: [0, 3000], audio: [0, 1000, 2000], lengthMs: 4000, jumps: [] },
  { name: 'a gap without sound goes', video: [0, 4000, 5000], audio: [], lengthMs: 3000, jumps: [['video', 3000]] },
  { name: 'a step back goes', video: [], audio: [2000, 0], lengthMs: 4000, jumps: [['audio', -3000]] },
  {
    name: 'a gap in both tracks goes',
    video: [0, 2100],
    audio: [0, 2100],
    lengthMs: 2000,
    jumps: [
      ['video', 1100],
      ['audio', 1100],
    ],
  },
])('$name', async ({ lengthMs, jumps, ...startsMs }) => {
  const { result } = await flatten(withFragmentsAt(startsMs))
  expect(result?.durationMs).toBe(lengthMs)
  expect(result?.jumps.map(({ track, jumpMs }) => [track, jumpMs])).toEqual(jumps)
})

test('a file of more than 4 GB gets 64-bit sizes and offsets', async () => {
  // 3 GiB still fits the 32-bit size field of `tfhd`, while two such samples exceed what 32-bit
  // offsets can reach.
  const sampleSize = 3 * 2 ** 30
  const runAt = (offset: number[]) =>
    plainBox('traf', [fullBox('tfhd', [1, ...offset, 30_000, sampleSize], { flags: 0x19 }), fullBox('trun', [1])])
  const input = Buffer.concat([header(), plainBox('moof', [runAt([0, 0]), runAt([0, sampleSize])])])
  const zeros = Buffer.alloc(2 ** 20)
  // Everything after the hand-built boxes reads as zeros, so no large file has to exist. A size of
  // 0 also makes `topBoxes` take the rest as one last box and stop.
  const read = async (at: number, length: number) =>
    at < input.length ? input.subarray(at, at + length) : zeros.subarray(0, length)
  let head: Buffer = Buffer.alloc(0)
  async function write(bytes: Buffer) {
    // Keeps the first write, which is the whole head, and lets the gigabytes of media data go.
    if (head.length === 0) head = bytes
  }
  await flattenMp4({ size: 2 * sampleSize, read }, { write })

  expect(Number(head.readBigUInt64BE(head.length - 8))).toBe(2 * sampleSize + 16)
  // After the type come 4 bytes of version and flags, 4 of count and 8 for the first offset, so 20
  // bytes on from the type is the second run's offset.
  expect(Number(head.readBigUInt64BE(head.indexOf('co64') + 20))).toBe(head.length + sampleSize)
})

// In the fifth case the run claims two samples but has room for one size. The last has no
// per-sample fields at all, so only the fixed limit stops its count.
test.each([
  ['Not an MP4 file', readFileSync(SAMPLE_FILES.webm)],
  ['A moov box is cut short', header().subarray(0, -1)],
  ['No tfhd box', Buffer.concat([header(), plainBox('moof', [plainBox('traf', [])])])],
  ['A piece names a track the clip does not have', Buffer.concat([header(), fragment(9, 0, [1, 0])])],
  ['A piece lists more samples than it has', Buffer.concat([header(), fragment(1, 0, [2, 0, 5], 1, 0x201)])],
  ['A piece lists more samples than it has', Buffer.concat([header(), fragment(1, 0, [4_000_000_000, 0])])],
])('a damaged file fails with "%s"', async (message, input) => {
  await expect(flatten(input)).rejects.toThrow(message)
})
