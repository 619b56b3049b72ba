/*
 * Plays Electron's `desktopCapturer` with drawn pictures instead of captured ones. `getSources`
 * lists the screens and windows of the requested types, screens first, and gives each a thumbnail
 * and an icon in its first colour. The pictures are made of rows of one colour, and `pngOf`
 * encodes them without an image library when their bytes are asked for.
 */
import { crc32, deflateSync } from 'node:zlib'
import type { DesktopCapturer, DesktopCapturerSource, NativeImage, Size } from 'electron'
import { type Color, listOtherWindows, listScreens } from '../capture-sources'
import { screen } from './screen'

const TITLE_BAR: Color = [236, 236, 236]
const ICON_SIZE = { width: 32, height: 32 }

export const desktopCapturer = {
  async getSources({ types, thumbnailSize = { width: 150, height: 150 } }) {
    const sources = [
      ...(types.includes('screen') ? listScreens(screen.getAllDisplays()) : []),
      ...(types.includes('window') ? listOtherWindows() : []),
    ]
    return sources.map((source): DesktopCapturerSource => {
      const [color = TITLE_BAR] = source.colors
      return {
        id: source.id,
        name: source.name,
        display_id: source.displayId ?? '',
        thumbnail: imageOf(thumbnailSize, (row) => (row < thumbnailSize.height / 10 ? TITLE_BAR : color)),
        appIcon: imageOf(ICON_SIZE, () => color),
      }
    })
  },
} satisfies DesktopCapturer

/** A picture of even rows. It answers PNG also for JPEG: pages go by the bytes. */
function imageOf({ width, height }: Size, colorOf: (row: number) => Color): NativeImage {
  // The four bytes of one pixel are repeated along the row: a width of 2 gives 8 bytes. 255 makes
  // it opaque.
  const rows = () =>
    Array.from({ length: height }, (_, row) => Buffer.alloc(width * 4, Uint8Array.of(...colorOf(row), 255)))
  const toPNG = () => pngOf({ width, height }, rows())
  return {
    isEmpty: () => width === 0 || height === 0,
    getSize: () => ({ width, height }),
    toBitmap: () => Buffer.concat(rows()),
    toPNG,
    toJPEG: toPNG,
  } satisfies Partial<NativeImage> as unknown as NativeImage
}

function pngOf({ width, height }: Size, rgbaRows: readonly Buffer[]): Buffer {
  // PNG wants the highest byte first. The typed array uses the machine's own order, which is
  // reversed here on the assumption that it is little-endian.
  const uint32 = (value: number) => Buffer.from(Uint32Array.of(value).buffer).reverse()
  const chunk = (type: string, ...data: Buffer[]) => {
    const body = Buffer.concat([Buffer.from(type), ...data])
    // The length counts the data alone, but the checksum covers the type too. IHDR has 4 + 4 + 5 =
    // 13 bytes of data in a body of 17, so 13 is written.
    return Buffer.concat([uint32(body.length - 4), body, uint32(crc32(body))])
  }
  // Each row starts with its filter type; 0 means that the bytes follow unchanged.
  const unfiltered = Buffer.concat(rgbaRows.flatMap((row) => [Buffer.of(0), row]))
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', uint32(width), uint32(height), Buffer.of(8, 6, 0, 0, 0)), // Eight bits each of RGBA.
    chunk('IDAT', deflateSync(unfiltered)),
    chunk('IEND'),
  ])
}
