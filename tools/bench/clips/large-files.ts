/*
 * Measures how long an hour's clip takes to finish, against a flushed copy of its file, and main's
 * peak memory while it finishes and uploads that clip, against a small one. ffmpeg makes both
 * files in a temporary folder, which is removed even after a failure. Memory is taken in the
 * running app, while the finishing is timed by calling the clip code directly. It needs ffmpeg on
 * the path and a system with `/proc`.
 */
import { execFileSync } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { createReadStream, createWriteStream, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { Page } from 'playwright-core'
import { createClipFiles } from '../../../src/main/clips/library/create-clip-files'
import {
  button,
  clipList,
  openClip,
  openClips,
  videoReady,
  withClips,
} from '../../../tests/journeys/clips/clips-screen'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, timeOf } from '../figure'

const LIMIT_MS = 600_000
/**
 * Starts a fragment at each key frame, behind an index that is empty at first. With `-g 30` at 30
 * frames a second that is about one fragment a second: some 36 in the small clip and 3,600 in the
 * large.
 */
const FRAGMENTED = '-movflags frag_keyframe+empty_moov'

/** Finishing and uploading an hour's clip of 1 GB, against one of 36 seconds and 10 MB. */
export async function measure(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-bench-'))
  try {
    const small = join(folder, 'small.mp4')
    const largeName = `${randomUUID()}.mp4`
    const large = join(folder, largeName)
    // A constant rate makes the size predictable whatever the picture shows: 2,200 kbit/s over 36
    // s is about 9.9 MB, before the sound.
    const rate = '-b:v 2200k -minrate 2200k -maxrate 2200k -bufsize 2200k -x264-params nal-hrd=cbr'
    const inputs = '-f lavfi -i testsrc=d=36:s=320x180:r=30 -f lavfi -i sine=d=36'
    ffmpeg(`${inputs} -pix_fmt yuv420p -preset ultrafast -g 30 ${rate} -c:a libopus ${FRAGMENTED} ${small}`)
    // Repeats the input 99 times after its first pass, so 100 × 36 s make the hour. The streams
    // are copied, not encoded again.
    ffmpeg(`-stream_loop 99 -i ${small} -c copy ${FRAGMENTED} ${large}`)

    const memory = await peakMemory(small, large)
    // With `flush`, the copy isn't done until its data has been forced to the disk, rather than
    // only handed to the system's cache.
    const copyMs = await timeOf(() =>
      pipeline(createReadStream(large), createWriteStream(join(folder, 'copy'), { flush: true })),
    )
    // Takes the file's name within the folder, not its path, which is why `largeName` is kept
    // apart.
    const finishMs = await timeOf(() => createClipFiles(folder).flatten(largeName))
    const baseline = { name: 'copying its file', value: copyMs }
    return [{ name: 'Finishing an hour’s clip', unit: 'ms', value: finishMs, baseline }, ...memory]
  } finally {
    rmSync(folder, { recursive: true })
  }
}

/**
 * Splits at every space, so no argument may contain one, and that includes the temporary folder's
 * path. If ffmpeg fails, this throws.
 */
const ffmpeg = (line: string) => execFileSync('ffmpeg', ['-v', 'error', ...line.split(' ')])

async function peakMemory(small: string, large: string): Promise<Figure[]> {
  const { page, app, platform, stop } = await launchWithPlatform({
    ...withClips([{ from: null }, { from: small, title: 'Small' }, { from: large, title: 'Large' }]),
    platform: { clipPieceKb: 6144 },
  })
  try {
    // Ten minutes for a single wait, as finishing or uploading 1 GB can take long.
    page.setDefaultTimeout(LIMIT_MS)
    await signInAsMaren(page, platform)
    await openClips(page)
    const ofSmall = await playAndShare(page, app.pid, 'Small')
    const ofLarge = await playAndShare(page, app.pid, 'Large')
    return (['finishing', 'uploading'] as const).map((step) => ({
      name: `Peak memory of main, ${step} 1 GB`,
      unit: 'MB',
      value: ofLarge[step],
      baseline: { name: '10 MB', value: ofSmall[step] },
    }))
  } finally {
    await stop()
  }
}

/** A fragmented clip is finished when it is first played. */
async function playAndShare(page: Page, pid: number | undefined, title: string) {
  // Played before it is shared, so that the finishing falls into this peak and not into the
  // upload's.
  const finishing = await peakMb(pid, async () => {
    await openClip(page, title)
    await videoReady(page)
  })
  const uploading = await peakMb(pid, async () => {
    await button(page, 'Copy link').click()
    await clipList(page).getByRole('button', { name: title }).getByText('Shared').waitFor()
  })
  return { finishing, uploading }
}

/**
 * Reads the resident memory before `run` and every 10 ms during it, and keeps the largest value. A
 * shorter peak can fall between two readings. The system reports kilobytes, so 512,000 becomes 500
 * MB.
 */
async function peakMb(pid: number | undefined, run: () => Promise<void>): Promise<number> {
  const residentMb = () => Number(/VmRSS:\s*(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]) / 1024
  let peak = residentMb()
  const timer = setInterval(() => {
    peak = Math.max(peak, residentMb())
  }, 10)
  // Clears the timer after a failure too; otherwise it would go on reading and keep the process
  // alive.
  await run().finally(() => clearInterval(timer))
  return peak
}
