/** An MP4 box: its offsets, and where its body begins. */
type Box = { readonly type: string; readonly start: number; readonly body: number; readonly end: number }

const HEADER = 8
const FULL_HEADER = 12 // With version and flags.
/** Pads each loop to a realistic size, about a megabyte a minute. */
const ROUND_BYTES = 500_000

/**
 * Loops a short MP4 until it has a meeting's length and size, so that a player has to request it in ranges. The `moov`
 * box comes first, as in every recording made for streaming.
 */
export function loopRecording(short: Buffer, rounds: number): Buffer {
  const boxes = readBoxes(short, 0, short.length)
  const contents = find(boxes, 'moov')
  const head = short.subarray(0, contents.start)
  const content = short.subarray(contents.end)
  const round = Buffer.concat([content, Buffer.alloc(ROUND_BYTES - content.length)])

  const roundMs = roundMsOf(short)
  const write = (shift: number) => rewrite(short, contents, { rounds, roundMs, shift })
  const length = write(0).length // The same for every shift.
  const table = write(length - (contents.end - contents.start) + HEADER)
  // One box around all rounds: a player reads the head of every box before it begins.
  return Buffer.concat([head, table, wrap('mdat', ...Array<Buffer>(rounds).fill(round))])
}

/** How long one round takes. */
export function roundMsOf(short: Buffer): number {
  const contents = find(readBoxes(short, 0, short.length), 'moov')
  return Math.max(...tracksOf(short, contents).map((track) => trackMs(short, track)))
}

type Loop = {
  readonly rounds: number
  readonly roundMs: number
  /** How far the first round has moved. */
  readonly shift: number
}

/** Copies a box, with the tables inside it written for all rounds. */
function rewrite(file: Buffer, box: Box, loop: Loop, timescale = 0): Buffer {
  const body = file.subarray(box.body, box.end)
  switch (box.type) {
    case 'edts': // An edit would end the track after its first round.
      return Buffer.alloc(0)
    case 'moov':
    case 'trak':
    case 'mdia':
    case 'minf': {
      const inner = readBoxes(file, box.body, box.end)
      const clock = inner.find(({ type }) => type === 'mdhd')
      const scale = clock ? file.readUInt32BE(clock.body + 12) : timescale
      return wrap(box.type, ...inner.map((child) => rewrite(file, child, loop, scale)))
    }
    case 'stbl': {
      const inner = readBoxes(file, box.body, box.end)
      const samples = file.readUInt32BE(find(inner, 'stsz').body + 8)
      return wrap(box.type, ...inner.map((child) => rewriteTable(file, child, inner, { ...loop, samples, timescale })))
    }
    case 'mvhd':
    case 'mdhd':
    case 'tkhd': {
      const copy = Buffer.from(body)
      const scale = box.type === 'mdhd' ? timescale : 1000 // The movie counts in milliseconds.
      copy.writeUInt32BE(Math.round((loop.roundMs * loop.rounds * scale) / 1000), box.type === 'tkhd' ? 20 : 16)
      return wrap(box.type, copy)
    }
    default:
      return wrap(box.type, body)
  }
}

function rewriteTable(
  file: Buffer,
  box: Box,
  siblings: readonly Box[],
  { rounds, roundMs, shift, samples, timescale }: Loop & { samples: number; timescale: number },
): Buffer {
  const entries = (width: number) => readTable(file, box, width)
  const again = <Entry>(list: (round: number) => readonly Entry[]) =>
    Array.from({ length: rounds }, (_, round) => list(round)).flat()
  switch (box.type) {
    case 'stts': {
      // The last sample of a round waits for the other track, or picture and sound would drift apart.
      const times = entries(2).flatMap(([count = 0, ticks = 0]) => Array<number>(count).fill(ticks))
      const missing = Math.round((roundMs * timescale) / 1000) - times.reduce((sum, ticks) => sum + ticks, 0)
      const last = (times.at(-1) ?? 0) + missing
      const counted = runs([...times.slice(0, -1), last])
      return tableBox(
        box.type,
        again(() => counted),
      )
    }
    case 'stss':
      return tableBox(
        box.type,
        again((round) => entries(1).map(([sample = 0]) => [sample + round * samples])),
      )
    case 'stsz': {
      const sizes = file.subarray(box.body + FULL_HEADER, box.end)
      const head = Buffer.alloc(FULL_HEADER)
      head.writeUInt32BE(samples * rounds, 8)
      return wrap(box.type, head, ...again(() => [sizes]))
    }
    case 'stco':
      return tableBox(
        box.type,
        again((round) => entries(1).map(([offset = 0]) => [offset + shift + round * ROUND_BYTES])),
      )
    case 'stsc': {
      const perChunk = again(() => samplesPerChunk(file, siblings))
      const changes = perChunk.flatMap((count, index) => (count === perChunk[index - 1] ? [] : [[index + 1, count, 1]]))
      return tableBox(box.type, changes)
    }
    default:
      return wrap(box.type, file.subarray(box.body, box.end))
  }
}

function samplesPerChunk(file: Buffer, tables: readonly Box[]): number[] {
  const changes = readTable(file, find(tables, 'stsc'), 3)
  return readTable(file, find(tables, 'stco'), 1).map((_offset, index) => {
    const latest = changes.findLast(([firstChunk = 0]) => firstChunk <= index + 1)
    return latest?.[1] ?? 0
  })
}

function tracksOf(file: Buffer, contents: Box): Box[] {
  return readBoxes(file, contents.body, contents.end).filter(({ type }) => type === 'trak')
}

function trackMs(file: Buffer, track: Box): number {
  const media = find(readBoxes(file, track.body, track.end), 'mdia')
  const clock = find(readBoxes(file, media.body, media.end), 'mdhd')
  return (file.readUInt32BE(clock.body + 16) * 1000) / file.readUInt32BE(clock.body + 12)
}

function runs(values: readonly number[]): number[][] {
  const counted: number[][] = []
  for (const value of values) {
    const last = counted.at(-1)
    if (last?.[1] === value) last[0] = (last[0] ?? 0) + 1
    else counted.push([1, value])
  }
  return counted
}

function readBoxes(file: Buffer, from: number, to: number): Box[] {
  const boxes: Box[] = []
  for (let start = from; start < to; start = boxes.at(-1)?.end ?? to) {
    const end = start + file.readUInt32BE(start)
    boxes.push({ type: file.toString('latin1', start + 4, start + HEADER), start, body: start + HEADER, end })
  }
  return boxes
}

function find(boxes: readonly Box[], type: string): Box {
  const box = boxes.find((candidate) => candidate.type === type)
  if (!box) throw new Error(`The recording has no box "${type}"`)
  return box
}

function readTable(file: Buffer, { body }: Box, width: number): number[][] {
  const count = file.readUInt32BE(body + 4)
  return Array.from({ length: count }, (_, row) =>
    Array.from({ length: width }, (_, column) => file.readUInt32BE(body + HEADER + (row * width + column) * 4)),
  )
}

function tableBox(type: string, rows: readonly (readonly number[])[]): Buffer {
  const body = Buffer.alloc(HEADER + rows.length * (rows[0]?.length ?? 0) * 4)
  body.writeUInt32BE(rows.length, 4)
  rows.flat().forEach((value, index) => {
    body.writeUInt32BE(value, HEADER + index * 4)
  })
  return wrap(type, body)
}

function wrap(type: string, ...parts: readonly Uint8Array[]): Buffer {
  const head = Buffer.alloc(HEADER)
  head.writeUInt32BE(HEADER + parts.reduce((sum, { length }) => sum + length, 0), 0)
  head.write(type, 4, 'latin1')
  return Buffer.concat([head, ...parts])
}
