// Small but real files, for the documents that the knowledge base starts with.
import { rgb } from '../../storage/draw-portrait'
import { crc32, paintOnce, paintPng } from '../../storage/paint-png'

const PAPER = rgb('#f5f6f5')
const INK = rgb('#26382e')
const GREEN = rgb('#4c8b74')
const AMBER = rgb('#d9a441')

/**
 * A Word file is a zip of XML parts, and these three are enough: the content types, the
 * relationship that points to the main part, and the main part itself. Each text becomes one
 * paragraph.
 */
export function writeDocx(paragraphs: readonly string[]): Buffer {
  const schemas = 'http://schemas.openxmlformats.org'
  // The ampersand goes first, because the second replacement brings in an ampersand of its own
  // that would otherwise be escaped again.
  const escaped = paragraphs.map((text) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;'))
  const body = escaped.map((text) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`).join('')
  return writeZip({
    '[Content_Types].xml': `<Types xmlns="${schemas}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/word/document.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/></Types>`,
    '_rels/.rels': `<Relationships xmlns="${schemas}/package/2006/relationships"><Relationship Id="rId1" Type="${schemas}/officeDocument/2006/relationships/officeDocument" Target="word/document.xml"/></Relationships>`,
    'word/document.xml': `<w:document xmlns:w="${schemas}/wordprocessingml/2006/main"><w:body>${body}</w:body></w:document>`,
  })
}

/** Without compression. */
function writeZip(files: Readonly<Record<string, string>>): Buffer {
  // Zip numbers are little-endian. Buffer.from keeps the low eight bits of each value, so no mask
  // is needed: 300 becomes 44 and 1.
  const u16 = (value: number) => Buffer.from([value, value >>> 8])
  const u32 = (value: number) => Buffer.concat([u16(value), u16(value >>> 16)])
  let entries = Buffer.alloc(0)
  let directory = Buffer.alloc(0)
  for (const [path, text] of Object.entries(files)) {
    const [name, data] = [Buffer.from(path), Buffer.from(text)]
    // Version needed, flags, method, time, date; checksum, both sizes; the lengths of the name and of the extra field.
    const facts = [
      ...[20, 0, 0, 0, 33].map(u16),
      ...[crc32(data), data.length, data.length].map(u32),
      u16(name.length),
      u16(0),
    ]
    // The directory entry must be written before the file joins entries, because the length of
    // entries is at that moment the offset of this file's header. The ten zero bytes cover the
    // comment length, the disk number and the attributes.
    directory = Buffer.concat([
      directory,
      u32(0x02014b50),
      u16(20),
      ...facts,
      Buffer.alloc(10),
      u32(entries.length),
      name,
    ])
    entries = Buffer.concat([entries, u32(0x04034b50), ...facts, name, data])
  }
  const count = u16(Object.keys(files).length)
  // The directory follows directly after the entries, so their length is also its offset.
  const end = [u32(0x06054b50), u32(0), count, count, u32(directory.length), u32(entries.length), u16(0)]
  return Buffer.concat([entries, directory, ...end])
}

/** A room from above, with a sound source and eight microphones. */
export function drawFloorPlan(): Buffer {
  const [width, height] = [720, 400]
  return paintPng(width, height, (x, y) => {
    // x and y are fractions of the picture, so they are scaled to pixels before measuring;
    // otherwise circles would come out as ellipses.
    const distanceTo = (toX: number, toY: number) => Math.hypot((x - toX) * width, (y - toY) * height)
    // Pixels to the nearest wall, positive inside the room and negative outside: the centre gives
    // 160, the smaller of 316.8 and 160.
    const toWall = Math.min((0.44 - Math.abs(x - 0.5)) * width, (0.4 - Math.abs(y - 0.5)) * height)
    const isDoor = x > 0.9 && Math.abs(y - 0.74) < 0.08
    // The wall is a band six pixels wide just outside the room, with a gap for the door on the
    // right.
    if (toWall < 0) return toWall > -6 && !isDoor ? INK : PAPER
    const toSource = distanceTo(0.16, 0.5)
    // A disc of radius 14, with thin rings at 32, 64 and 96 pixels around it.
    if (toSource < 14 || (toSource < 100 && toSource % 32 < 1.2)) return AMBER
    // Picks the nearest of four columns, and the next line the nearer of two rows, so one distance
    // does for all eight microphones. x = 0.6 gives column 1, at 0.53.
    const column = Math.min(3, Math.max(0, Math.round((x - 0.38) / 0.15)))
    return distanceTo(0.38 + column * 0.15, y < 0.5 ? 0.33 : 0.67) < 8 ? GREEN : [255, 255, 255]
  })
}

/** A slide with a headline bar and a bar chart, which differs from slide to slide. */
export const drawSlide = paintOnce((number: number) => {
  return paintPng(480, 270, (x, y) => {
    if (x < 0.08 || x > 0.92) return PAPER
    if (y > 0.12 && y < 0.19 && x < 0.4 + (number % 4) * 0.1) return INK
    // The width between the margins holds six steps of 0.14. The whole part numbers the bar, and
    // the fraction leaves the last 30 percent of each step as a gap.
    const bar = (x - 0.08) / 0.14
    // Tops lie between 0.32 and 0.68, so each bar has some height above its foot at 0.88. Slide 0
    // starts with 0.32 and 0.62.
    const top = 0.32 + ((Math.floor(bar) * 5 + number * 3) % 7) * 0.06
    return bar % 1 < 0.7 && y > top && y < 0.88 ? GREEN : PAPER
  })
})
