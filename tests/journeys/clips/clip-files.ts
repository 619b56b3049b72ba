// What the app has recorded, as ffmpeg sees it.
import { execFile } from 'node:child_process'
import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { promisify } from 'node:util'
import type { ClipRecord } from '../../../src/main/clips/library/clip-record'
import type { RunningApp } from '../launch-app'

const LIMIT_MS = 30_000
/** More than a file's header, which comes before any picture. */
const PIECE_BYTES = 2000

const run = promisify(execFile)

type Stream = { codec_type: string; width: number; height: number; duration: string; nb_read_packets: string }

/** The clip that was begun last. */
export function newestClip({ userData }: RunningApp) {
  const { clips }: { clips: ClipRecord[] } = JSON.parse(readFileSync(join(userData, 'clips/index.json'), 'utf8'))
  const record = clips.at(-1)
  if (!record) throw new Error('No clip has been recorded')
  return { ...record, path: join(userData, 'clips', record.file) }
}

/** Waits until another piece of the running clip is on disk. */
export async function moreIsRecorded(app: RunningApp) {
  const { path } = newestClip(app)
  const wanted = statSync(path).size + PIECE_BYTES
  const deadline = Date.now() + LIMIT_MS
  while (statSync(path).size < wanted) {
    if (Date.now() > deadline) throw new Error(`No piece was written in ${LIMIT_MS} ms:\n${app.output()}`)
    await sleep(50)
  }
}

export async function probe(path: string) {
  const { stdout } = await run('ffprobe', ['-v', 'error', '-count_packets', '-show_streams', '-of', 'json', path])
  const { streams }: { streams: Stream[] } = JSON.parse(stdout)
  const [video, audio] = ['video', 'audio'].map((type) => streams.find(({ codec_type }) => codec_type === type))
  return {
    size: `${video?.width} × ${video?.height}`,
    tracks: streams.map(({ codec_type }) => codec_type).sort(),
    frames: Number(video?.nb_read_packets),
    pictureSeconds: Number(video?.duration),
    soundSeconds: Number(audio?.duration),
  }
}

/** Names the colours at these pixels of the last frame by their bright channels: "r", "rg" for yellow, and so on. */
export async function colorsAt(path: string, points: readonly (readonly [x: number, y: number])[]) {
  const { size, frames } = await probe(path)
  const width = Number.parseInt(size, 10)
  const lastFrame = ['-vf', `select=gte(n\\,${frames - 2})`, '-frames:v', '1', '-fps_mode', 'passthrough']
  const { stdout: pixels } = await run(
    'ffmpeg',
    ['-v', 'error', '-i', path, ...lastFrame, '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-'],
    { encoding: 'buffer', maxBuffer: 2 ** 24 },
  )
  return points.map(([x, y]) =>
    [...'rgb'].filter((_, channel) => pixels.readUInt8((y * width + x) * 3 + channel) > 100).join(''),
  )
}

/** What ffmpeg complains of when it decodes the picture. */
export async function decodingErrors(path: string): Promise<string> {
  const toNowhere = ['-an', '-vf', 'setpts=N/TB', '-f', 'null', '-'] // Renumbered, since frames come unevenly.
  return (await run('ffmpeg', ['-v', 'error', '-i', path, ...toNowhere])).stderr
}

/** The highest level, from 0 to 1, that a tone reaches in any hundredth of a second. Dropouts can't change it. */
export async function toneLevel(path: string, hertz: number): Promise<number> {
  const [rate, span] = [48_000, 480]
  const firstChannel = ['-af', 'pan=mono|c0=c0', '-ar', String(rate), '-f', 'f32le', '-']
  const { stdout: samples } = await run('ffmpeg', ['-v', 'error', '-i', path, ...firstChannel], {
    encoding: 'buffer',
    maxBuffer: 2 ** 26,
  })
  let highest = 0
  for (let start = 0; (start + span) * 4 <= samples.length; start += span) {
    let [sine, cosine] = [0, 0]
    for (let at = start; at < start + span; at++) {
      const angle = (2 * Math.PI * hertz * at) / rate
      sine += samples.readFloatLE(at * 4) * Math.sin(angle)
      cosine += samples.readFloatLE(at * 4) * Math.cos(angle)
    }
    highest = Math.max(highest, (2 * Math.hypot(sine, cosine)) / span)
  }
  return highest
}
