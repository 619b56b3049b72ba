/**
 * The native notch helper is a child process without arguments. Each line in either direction is one JSON object with
 * a `type`. The helper says "ready", answers "place" with "placed", draws what "show" gives it, reports presses, and
 * ends on "quit" or when its input closes. Its standard error goes to the log.
 */
import type { Rectangle } from 'electron'
import { z } from 'zod'
import {
  CLIP_MESSAGE_SCHEMAS,
  type ClipNotchView,
  type ClipWindowPicture,
  type NativeBubble,
} from '../../backend/clip-notch-protocol'
import type { NotchView } from './notch-views'

export type HelperCommand =
  | { readonly type: 'place'; readonly screen: Rectangle; readonly notched: boolean }
  | { readonly type: 'show'; readonly view: NotchView | ClipNotchView }
  | ({ readonly type: 'clip-window-picture' } & ClipWindowPicture)
  | { readonly type: 'bubble'; readonly bubble: NativeBubble | null }
  | { readonly type: 'window-apps'; readonly request: number; readonly windows: readonly number[] }
  | { readonly type: 'quit' }

const logged = z.unknown().optional()
const windowApp = z.object({ window: z.int(), app: z.string() })
const points = z.number().transform(Math.round) // A window takes only whole ones.
const bounds = z.object({ x: points, y: points, width: points, height: points })

const helperMessageSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('ready') }),
  z.object({ type: z.literal('placed'), ok: z.boolean(), notch: logged }),
  z.object({ type: z.literal('action'), action: z.string() }),
  z.object({ type: z.literal('reminder-action'), action: z.string(), key: z.string() }),
  ...CLIP_MESSAGE_SCHEMAS,
  z.object({ type: z.literal('window-apps'), request: z.int(), apps: windowApp.array() }),
  z.object({ type: z.literal('bubble-moved'), bounds }),
  z.object({ type: z.literal('problem'), event: z.string(), detail: logged }),
  z.object({ type: z.literal('scene'), reason: z.string(), detail: logged }),
])
export type HelperMessage = z.infer<typeof helperMessageSchema>

/** Null for a line that is no message. */
export function readHelperMessage(line: string): HelperMessage | null {
  try {
    return helperMessageSchema.parse(JSON.parse(line))
  } catch {
    return null
  }
}
