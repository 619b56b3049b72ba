// An MP4 file is a tree of boxes (ISO/IEC 14496-12): a big-endian size, four type bytes, then fields or more boxes.

export const SHORTER_THAN_IT_WAS = 'The clip’s file is shorter than it was'

const HEADER_BOX_MAX = 16 * 1024 * 1024
const CUT_SHORT = 'A box is cut short'

export type Source = {
  readonly size: number
  /** May answer fewer bytes than asked for. */
  readonly read: (position: number, length: number) => Promise<Buffer>
}

/** Where a box lies: its first byte, its content, and the byte after its last. */
export type BoxPlace = { readonly type: string; readonly start: number; readonly body: number; readonly end: number }

/** A box in memory. `bytes` includes the header, and `content` is the part of it that follows. */
export type Box = { readonly type: string; readonly bytes: Buffer; readonly content: Buffer }

/** The last box may end beyond the file: a recording can be cut off anywhere. */
export async function topBoxes(source: Source): Promise<BoxPlace[]> {
  const places: BoxPlace[] = []
  for (let start = 0; start + 8 <= source.size; ) {
    const place = placeOf(await readFully(source, start, 16), start, source.size)
    if (!place) break
    if (place.end < place.body) throw new Error('Not an MP4 file')
    places.push(place)
    start = place.end
  }
  return places
}

export async function wholeBox(source: Source, { type, start, body, end }: BoxPlace): Promise<Box> {
  if (end - start > HEADER_BOX_MAX) throw new Error(`A ${type} box is too large`)
  const bytes = await readFully(source, start, end - start)
  if (bytes.length < end - start) throw new Error(`A ${type} box is cut short`)
  return { type, bytes, content: bytes.subarray(body - start) }
}

/** The children of a box. */
export function boxesIn({ content }: Box): Box[] {
  const boxes: Box[] = []
  for (let start = 0; start + 8 <= content.length; ) {
    const place = placeOf(content.subarray(start), start, content.length)
    if (!place || place.end < place.body || place.end > content.length) throw new Error(CUT_SHORT)
    const { type, body, end } = place
    boxes.push({ type, bytes: content.subarray(start, end), content: content.subarray(body, end) })
    start = end
  }
  return boxes
}

export const childrenOfType = (parent: Box, type: string) => boxesIn(parent).filter((box) => box.type === type)

export function requiredChild(parent: Box, type: string): Box {
  const [child] = childrenOfType(parent, type)
  if (!child) throw new Error(`No ${type} box`)
  return child
}

/** Reads the fields of a box that begins with a version and flags, one after the other. */
export function fieldsOf({ content }: Box) {
  let position = 0
  function advance(length: number): number {
    if (position + length > content.length) throw new Error(CUT_SHORT)
    position += length
    return position - length
  }
  const u32 = () => content.readUInt32BE(advance(4))
  const u64 = () => Number(content.readBigUInt64BE(advance(8)))
  const versionAndFlags = u32()
  const version = versionAndFlags >>> 24
  return {
    version,
    hasFlag: (flag: number) => (versionAndFlags & flag) !== 0,
    u32,
    u64,
    i32: () => content.readInt32BE(advance(4)),
    /** Times are 64 bits wide in version 1. */
    time: version === 1 ? u64 : u32,
    bytesLeft: () => content.length - position,
  }
}

/** Answers fewer bytes only at the end of the file. */
export async function readFully(source: Pick<Source, 'read'>, position: number, length: number): Promise<Buffer> {
  let bytes = await source.read(position, length)
  while (bytes.length < length) {
    const more = await source.read(position + bytes.length, length - bytes.length)
    if (more.length === 0) break
    bytes = Buffer.concat([bytes, more])
  }
  return bytes
}

/** A size of 1 announces a 64-bit size, and 0 means up to `parentEnd`. Null when the header itself is cut off. */
function placeOf(header: Buffer, start: number, parentEnd: number): BoxPlace | null {
  if (header.length < 8) return null
  const size = header.readUInt32BE(0)
  const type = header.toString('latin1', 4, 8)
  if (size !== 1) return { type, start, body: start + 8, end: size === 0 ? parentEnd : start + size }
  if (header.length < 16) return null
  return { type, start, body: start + 16, end: start + Number(header.readBigUInt64BE(8)) }
}
