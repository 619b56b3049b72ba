// What clips exchange with the native notch helper, which belongs to the floating windows. A view carries every text
// that it shows, and the helper may only answer with what its latest view offers.
import { z } from 'zod'
import { CLIP_SOURCE_KINDS, type ClipSourceKind } from '../../bridge/clips/clip'
import type { Rect } from '../../bridge/clips/clip-area'
import type { ClipWindow } from '../../bridge/clips/clip-recording'
import type { NotchPlace } from './notch-place'

export const CLIP_MESSAGE_SCHEMAS = [
  z.object({ type: z.literal('clip-action'), action: z.string() }),
  z.object({ type: z.literal('clip-source'), source: z.enum(CLIP_SOURCE_KINDS) }),
  z.object({ type: z.literal('clip-pick'), row: z.enum(['window', 'camera', 'microphone']), option: z.string() }),
  z.object({ type: z.literal('clip-switch'), row: z.enum(['bubble', 'computer-sound']), on: z.boolean() }),
] as const

export type ClipMessage = z.infer<(typeof CLIP_MESSAGE_SCHEMAS)[number]>

export type ClipAction =
  | 'close'
  | 'start'
  | 'open-settings'
  | 'retry-windows'
  | 'retry-devices'
  | 'cancel'
  | 'pause'
  | 'resume'
  | 'done'
  | 'open-clip'
  | 'new-clip'
  | 'copy-link'
  | 'cancel-upload'

type Option = { readonly id: string; readonly label: string }
type Button = { readonly action: ClipAction; readonly label: string }
export type ReadyButton = Button & { readonly primary: boolean }

export type SetupRow = Option &
  (
    | {
        readonly kind: 'picker'
        readonly value: string
        readonly options: readonly Option[]
        readonly selected: string | null
        readonly enabled: boolean
      }
    | {
        readonly kind: 'windows'
        /** `label` is for screen readers. The pictures travel apart, as "clip-window-picture". */
        readonly tiles: readonly (Option & { readonly name: string })[]
        readonly selected: string | null
      }
    | { readonly kind: 'switch'; readonly on: boolean; readonly enabled: boolean; readonly reason: string | null }
    | { readonly kind: 'failed'; readonly message: string; readonly retry: Button }
  )

export type ClipSetupView = {
  readonly kind: 'clip-setup'
  readonly title: string
  readonly shortcut: string | null
  readonly group: string
  readonly sources: readonly {
    readonly kind: ClipSourceKind
    readonly label: string
    readonly hint: string
    readonly selected: boolean
  }[]
  readonly rows: readonly SetupRow[]
  readonly note: string | null
  readonly problem: string | null
  readonly settings: string | null
  readonly start: string
  readonly canStart: boolean
  readonly close: string
}

export type ClipNotchView =
  | ClipSetupView
  | {
      readonly kind: 'clip-countdown'
      readonly seconds: number
      readonly text: string
      readonly cancel: string
      readonly notice: string | null
    }
  | {
      /** The helper runs the clock: `elapsedMs`, plus the time since `runningSince` unless that is null. */
      readonly kind: 'clip-recording'
      readonly elapsedMs: number
      readonly runningSince: number | null
      readonly paused: boolean
      readonly label: string
      readonly pause: Button
      readonly done: string
      readonly notice: string | null
    }
  | { readonly kind: 'clip-saving'; readonly text: string }
  | {
      readonly kind: 'clip-ready'
      readonly ok: boolean
      readonly status: string
      readonly title: string | null
      readonly length: string | null
      readonly warnings: readonly string[]
      readonly problem: string | null
      readonly buttons: readonly ReadyButton[]
      readonly close: string
    }

export type ShownClip = { readonly view: ClipNotchView; readonly place: NotchPlace }
export type ClipWindowPicture = Pick<ClipWindow, 'id' | 'preview' | 'icon'>
/** `camera` is the camera's name, or null for the default one. `unavailable` shows when it gives no picture. */
export type NativeBubble = { readonly camera: string | null; readonly bounds: Rect; readonly unavailable: string }

/** The native notch as clips see it. */
export type NativeClipSurface = {
  readonly showClip: (clip: ShownClip | null) => void
  readonly onClipMessage: (listener: (message: ClipMessage) => void) => void
  readonly showClipPictures: (pictures: readonly ClipWindowPicture[]) => void
  /** The name of each window's app, as far as the helper knows it in time. */
  readonly windowApps: (windowIds: readonly string[]) => Promise<ReadonlyMap<string, string>>
  readonly showBubble: (bubble: NativeBubble | null) => void
  readonly onBubbleMoved: (listener: (bounds: Rect) => void) => void
  readonly failed: () => boolean
  readonly onFailed: (listener: () => void) => void
}
