// The screens and the other apps' windows that can be recorded, and the state of the camera and the microphone.
import { EventEmitter } from 'node:events'
import type { Display, Size } from 'electron'

const SCREEN_COLORS: readonly Color[] = [
  [200, 40, 40],
  [40, 40, 200],
  [220, 200, 40],
  [200, 40, 200],
]
const WINDOW_SIZE = { width: 640, height: 400 }

export type Color = readonly [red: number, green: number, blue: number]
export type Device = 'camera' | 'microphone'
export type DeviceState = 'connected' | 'refused' | 'unplugged'
/** What a page draws for a source. A screen has a colour in each quarter, so that a test can tell a crop. */
export type SourcePicture = Size & {
  readonly id: string
  readonly name: string
  readonly displayId?: string
  readonly colors: readonly Color[]
}

/** 'ended' with the id of a source that closed, or a device that was unplugged. 'resized' with a window's picture. */
export const captureEvents = new EventEmitter()
export const devices: Record<Device, DeviceState> = { camera: 'connected', microphone: 'connected' }

let lastWindowNumber = 100
let screens: SourcePicture[] = []
let otherWindows: SourcePicture[] = []
openOtherWindow('Harbour Hall reflector plan', [40, 80, 200])
openOtherWindow('Reverberation times, October', [200, 110, 40])
openOtherWindow('Notes from the site visit with the orchestra’s stage manager', [120, 70, 170])
openOtherWindow('Balcony measurements', [40, 130, 140])

export function openOtherWindow(name: string, color: Color = [90, 90, 90]) {
  lastWindowNumber += 1
  otherWindows.push({ id: `window:${lastWindowNumber}:0`, name, colors: [color], ...WINDOW_SIZE })
}

function otherWindow(name: string): SourcePicture {
  const found = otherWindows.find((window) => window.name === name)
  if (!found) throw new Error(`No window is called ${name}`)
  return found
}

export function resizeOtherWindow(name: string, size: Size) {
  captureEvents.emit('resized', Object.assign(otherWindow(name), size))
}

export function closeOtherWindow(name: string) {
  const closing = otherWindow(name)
  otherWindows = otherWindows.filter((window) => window !== closing)
  captureEvents.emit('ended', closing.id)
}

export function setDevice(device: Device, state: DeviceState) {
  devices[device] = state
  if (state === 'unplugged') captureEvents.emit('ended', device)
}

export const listOtherWindows = () => otherWindows

/** They are drawn at half their size, which spares the encoder. */
export function listScreens(displays: readonly Pick<Display, 'id' | 'size'>[]): SourcePicture[] {
  screens = displays.map(({ id, size }) => ({
    id: `screen:${id}:0`,
    name: `Screen ${id}`,
    displayId: String(id),
    colors: SCREEN_COLORS,
    width: size.width / 2,
    height: size.height / 2,
  }))
  return screens
}

/** Of a source that has been listed. */
export function sourcePicture(id: string): SourcePicture | undefined {
  return [...screens, ...otherWindows].find((source) => source.id === id)
}
