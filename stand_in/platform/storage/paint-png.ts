import { deflateSync } from 'node:zlib'

const SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
const BITS_PER_CHANNEL = 8
// Four samples per pixel smooth the edges.
const SAMPLE_OFFSETS = [
  [0.25, 0.25],
  [0.75, 0.25],
  [0.25, 0.75],
  [0.75, 0.75],
] as const
const COLOUR_TYPES: Partial<Record<number, number>> = { 3: 2, 4: 6 } // Red, green and blue; with transparency.

/**
 * A picture from a function that knows the colour at each point: red, green, blue and perhaps opacity, up to 255.
 * Both coordinates go from 0 to 1.
 */
export function paintPng(width: number, height: number, colourAt: (x: number, y: number) => readonly number[]): Buffer {
  const channels = colourAt(0, 0).length
  const pixels = Buffer.alloc(height * (1 + width * channels)) // Each row starts with filter type 0, none.
  for (let row = 0; row < height; row += 1) {
    for (let column = 0; column < width; column += 1) {
      const samples = SAMPLE_OFFSETS.map(([right, down]) => colourAt((column + right) / width, (row + down) / height))
      const at = row * (1 + width * channels) + 1 + column * channels
      for (let channel = 0; channel < channels; channel += 1)
        pixels[at + channel] = samples.reduce((sum, colour) => sum + (colour[channel] ?? 0), 0) / samples.length
    }
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  header.set([BITS_PER_CHANNEL, COLOUR_TYPES[channels] ?? 0], 8)
  const parts = [chunk('IHDR', header), chunk('IDAT', deflateSync(pixels)), chunk('IEND', Buffer.alloc(0))]
  return Buffer.concat([SIGNATURE, ...parts])
}

/** Paints each picture once per process: the platforms of all its tests show the same ones. */
export function paintOnce<Args extends readonly unknown[]>(paint: (...args: Args) => Buffer) {
  const painted = new Map<string, Buffer>()
  return (...args: Args): Buffer => {
    const key = JSON.stringify(args)
    const picture = painted.get(key) ?? paint(...args)
    painted.set(key, picture)
    return picture
  }
}

function chunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type), data])
  const frame = Buffer.alloc(data.length + 12)
  frame.writeUInt32BE(data.length, 0)
  frame.set(body, 4)
  frame.writeUInt32BE(crc32(body), data.length + 8)
  return frame
}

/** The checksum of PNG and ZIP. `zlib.crc32` is too new in Node 20 to rely on. */
export function crc32(bytes: Buffer) {
  let rest = 0xffffffff
  for (const byte of bytes) {
    rest ^= byte
    for (let bit = 0; bit < 8; bit += 1) rest = rest & 1 ? (rest >>> 1) ^ 0xedb88320 : rest >>> 1
  }
  return (rest ^ 0xffffffff) >>> 0
}
