import type { DesktopCapturerSource, NativeImage } from 'electron'
import type { ClipSourceKind } from '../../../bridge/clips/clip'
import type { ClipSourceChoice, ClipWindow } from '../../../bridge/clips/clip-recording'

const ICON_PIXELS = 64
const MAX_ICON_BYTES = 32 * 1024
const PREVIEW_QUALITY = 80
/** A channel at or below this is black. The system gives a black picture of a window that it may not show. */
const BLACK = 8

/** `id` is the capture id of a screen or a window, or a camera's id. An area's source is the screen that holds it. */
export type ResolvedSource = { readonly kind: ClipSourceKind; readonly id: string; readonly name: string }
export type ClipSources = ReturnType<typeof createClipSources>
/** Pictures are slow to get, so they are asked for only where they are shown. */
export type SourceLook = 'pictures' | 'names'

type Host = {
  readonly getSources: (kind: 'window' | 'screen', look: SourceLook) => Promise<readonly DesktopCapturerSource[]>
  readonly ownWindowIds: () => readonly string[]
  readonly appNames?: (windowIds: readonly string[]) => Promise<ReadonlyMap<string, string>>
  readonly currentDisplayId: () => string
}

/** The screens and windows that can be recorded. */
export function createClipSources({ getSources, ownWindowIds, appNames, currentDisplayId }: Host) {
  async function windows(look: SourceLook) {
    const sources = await getSources('window', look)
    const own = ownWindowIds().map(windowHandle)
    return sources.filter(({ id, name }) => !own.includes(windowHandle(id)) && name.trim() !== '')
  }

  return {
    async listWindows(): Promise<ClipWindow[]> {
      const listed = await windows('pictures')
      const apps = await appNames?.(listed.map(({ id }) => id))
      return listed.map(({ id, name, thumbnail, appIcon }) => ({
        id,
        name,
        app: apps?.get(id) ?? null,
        preview: isBlank(thumbnail) ? null : dataUrl('image/jpeg', thumbnail.toJPEG(PREVIEW_QUALITY)),
        icon: iconOf(appIcon),
      }))
    },

    openWindowIds: async () => (await windows('names')).map(({ id }) => id),

    async screenOf(displayId: number) {
      const screens = await getSources('screen', 'names')
      // Windows gives no display ids with some graphics drivers. A computer's only screen is then still the right one.
      const wantedIds = screens.length === 1 ? [String(displayId), ''] : [String(displayId)]
      const screen = screens.find(({ display_id }) => wantedIds.includes(display_id))
      return resolved('area', screen)
    },

    /** Any choice but a window is the screen that the person is on. */
    async resolve(choice: ClipSourceChoice) {
      if (choice.kind === 'window') {
        const window = (await windows('names')).find(({ id }) => id === choice.windowId)
        return resolved('window', window)
      }
      const screens = await getSources('screen', 'names')
      return resolved('screen', screens.find(({ display_id }) => display_id === currentDisplayId()) ?? screens[0])
    },
  }
}

/** A listing calls one of the app's own windows "window:1234:1", where the window calls itself "window:1234:0". */
function windowHandle(captureId: string): string {
  return captureId.replace(/:\d+$/, '')
}

function resolved(kind: ClipSourceKind, source: DesktopCapturerSource | undefined): ResolvedSource | null {
  return source ? { kind, id: source.id, name: source.name } : null
}

function isBlank(picture: NativeImage): boolean {
  if (!hasPixels(picture)) return true
  const pixels = picture.toBitmap() // Three colour channels, then alpha.
  for (let at = 0; at + 3 < pixels.length; at += 4) {
    const brightest = Math.max(pixels.readUInt8(at), pixels.readUInt8(at + 1), pixels.readUInt8(at + 2))
    if (pixels[at + 3] !== 0 && brightest > BLACK) return false
  }
  return true
}

function iconOf(icon: NativeImage | null): string | null {
  if (!icon || !hasPixels(icon)) return null
  const { width, height } = icon.getSize()
  const scale = ICON_PIXELS / Math.max(width, height)
  const scaled = (side: number) => Math.max(1, Math.round(side * scale))
  const fitted = scale < 1 ? icon.resize({ width: scaled(width), height: scaled(height), quality: 'best' }) : icon
  const png = fitted.toPNG()
  return png.length > 0 && png.length <= MAX_ICON_BYTES ? dataUrl('image/png', png) : null
}

function hasPixels(picture: NativeImage): boolean {
  const { width, height } = picture.getSize()
  return !picture.isEmpty() && width > 0 && height > 0
}

function dataUrl(type: string, bytes: Buffer): string {
  return `data:${type};base64,${bytes.toString('base64')}`
}
