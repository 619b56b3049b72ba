// The screens and the other apps' windows that can be recorded, and the state of the camera and the microphone.
import { EventEmitter } from 'node:events'
import { crc32, deflateSync } from 'node:zlib'
import type { DesktopCapturer, DesktopCapturerSource, NativeImage, PowerSaveBlocker, Size } from 'electron'
import { screen } from './screen'
import { record } from './system'

const TITLE_BAR: Color = [236, 236, 236]
const WINDOW_SIZE = { width: 640, height: 400 }
const ICON_SIZE = { width: 32, height: 32 }

type Color = readonly [red: number, green: number, blue: number]
export type Device = 'camera' | 'microphone'
export type DeviceState = 'connected' | 'refused' | 'unplugged'
/** What a page draws for a source. A screen has a colour in each quarter, so that a test can tell a crop. */
export type SourcePicture = Size & { readonly id: string; readonly name: string; readonly colors: readonly Color[] }

/** 'ended' with the id of a source that closed, or a device that was unplugged. */
export const captureEvents = new EventEmitter()
export const devices: Record<Device, DeviceState> = { camera: 'connected', microphone: 'connected' }

let lastWindowNumber = 100
let otherWindows: SourcePicture[] = []
openOtherWindow('Harbour Hall reflector plan', [40, 80, 200])
openOtherWindow('Reverberation times, October', [200, 110, 40])
openOtherWindow('Notes from the site visit with the orchestra’s stage manager', [120, 70, 170])
openOtherWindow('Balcony measurements', [40, 130, 140])

export function openOtherWindow(name: string, color: Color = [90, 90, 90]) {
  lastWindowNumber += 1
  otherWindows.push({ id: `window:${lastWindowNumber}:0`, name, colors: [color], ...WINDOW_SIZE })
}

export function closeOtherWindow(name: string) {
  const closing = otherWindows.find((window) => window.name === name)
  if (!closing) throw new Error(`No window is called ${name}`)
  otherWindows = otherWindows.filter((window) => window !== closing)
  captureEvents.emit('ended', closing.id)
}

export function setDevice(device: Device, state: DeviceState) {
  devices[device] = state
  if (state === 'unplugged') captureEvents.emit('ended', device)
}

/** At half their size, which spares the encoder. */
function screens() {
  const colors: Color[] = [
    [200, 40, 40],
    [40, 40, 200],
    [220, 200, 40],
    [200, 40, 200],
  ]
  return screen.getAllDisplays().map(({ id, size }) => ({
    id: `screen:${id}:0`,
    name: `Screen ${id}`,
    displayId: String(id),
    colors,
    width: size.width / 2,
    height: size.height / 2,
  }))
}

export function sourcePicture(id: string): SourcePicture | undefined {
  return [...screens(), ...otherWindows].find((source) => source.id === id)
}

export const desktopCapturer = {
  async getSources({ types, thumbnailSize = { width: 150, height: 150 } }) {
    const sources = [...(types.includes('screen') ? screens() : []), ...(types.includes('window') ? otherWindows : [])]
    return sources.map((source): DesktopCapturerSource => {
      const [color = TITLE_BAR] = source.colors
      return {
        id: source.id,
        name: source.name,
        display_id: 'displayId' in source ? String(source.displayId) : '',
        thumbnail: imageOf(thumbnailSize, (row) => (row < thumbnailSize.height / 10 ? TITLE_BAR : color)),
        appIcon: imageOf(ICON_SIZE, () => color),
      }
    })
  },
} satisfies DesktopCapturer

/** A picture of even rows. It answers PNG also for JPEG: pages go by the bytes. */
function imageOf({ width, height }: Size, colorOf: (row: number) => Color): NativeImage {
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
  const uint32 = (value: number) => Buffer.from(Uint32Array.of(value).buffer).reverse()
  const chunk = (type: string, ...data: Buffer[]) => {
    const body = Buffer.concat([Buffer.from(type), ...data])
    return Buffer.concat([uint32(body.length - 4), body, uint32(crc32(body))])
  }
  const unfiltered = Buffer.concat(rgbaRows.flatMap((row) => [Buffer.of(0), row]))
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', uint32(width), uint32(height), Buffer.of(8, 6, 0, 0, 0)), // Eight bits each of RGBA.
    chunk('IDAT', deflateSync(unfiltered)),
    chunk('IEND'),
  ])
}

const blockers = new Set<number>()
let lastBlockerId = 0

export const powerSaveBlocker = {
  start(type) {
    lastBlockerId += 1
    blockers.add(lastBlockerId)
    record('powerSaveBlocker.start', type)
    return lastBlockerId
  },
  stop(id) {
    record('powerSaveBlocker.stop')
    return blockers.delete(id)
  },
  isStarted: (id) => blockers.has(id),
} satisfies PowerSaveBlocker
