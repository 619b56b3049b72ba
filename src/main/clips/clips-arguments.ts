/*
 * Checks at run time what reaches the clips code from outside: the arguments of the clip calls,
 * and the chunks and reports of a capture. Each call has a tuple, so the number of arguments is
 * checked along with their types. The reports are told apart by their `type`.
 */
import { z } from 'zod'
import {
  CAPTURE_ERROR_NAME,
  CAPTURE_FAILURES,
  CAPTURE_NOTICES,
  MAX_VIDEO_SIDE,
} from '../../bridge/clips/capture-messages'
import { CLIP_PERMISSIONS } from '../../bridge/clips/clip-recording'
import { type ArgumentSchemas, idArgument as clipId, idArgument } from '../backend/argument-schemas'

const permission = z.enum(CLIP_PERMISSIONS)
/**
 * Fractions and negative values pass, and a width or height of 0 does too.
 */
const rect = z.object({ x: z.number(), y: z.number(), width: z.number(), height: z.number() })

/**
 * The kind decides which id is needed: a window has to bring `windowId`, a camera `cameraId`. The
 * microphone and the bubble camera may be null, but their keys can't be left out.
 */
const startRequest = z.object({
  source: z.discriminatedUnion('kind', [
    z.object({ kind: z.literal('screen') }),
    z.object({ kind: z.literal('window'), windowId: idArgument }),
    z.object({ kind: z.literal('area') }),
    z.object({ kind: z.literal('camera'), cameraId: idArgument }),
  ]),
  microphoneId: idArgument.nullable(),
  computerSound: z.boolean(),
  bubbleCameraId: idArgument.nullable(),
})

/**
 * `satisfies` has the compiler compare the entries with the bridge, yet keeps the exact type of
 * each schema.
 */
export const CLIPS_ARGUMENTS = {
  rename: z.tuple([clipId, z.string()]),
  remove: z.tuple([z.object({ clipId, fromVemra: z.boolean() })]),
  showInFolder: z.tuple([clipId]),
  share: z.tuple([clipId]),
  cancelShare: z.tuple([clipId]),
  openClip: z.tuple([clipId]),
  start: z.tuple([startRequest]),
  openPermissionSettings: z.tuple([permission]),
  recheckPermission: z.tuple([permission]),
  setArea: z.tuple([rect.nullable()]),
  fitPanel: z.tuple([z.object({ width: z.int(), height: z.int() })]),
} satisfies ArgumentSchemas<'clips'>

const devices = z.object({ id: z.string(), label: z.string() }).array()
/**
 * Whole numbers from 1 up to the limit, so a picture without width or height is refused.
 */
const videoSide = z.int().min(1).max(MAX_VIDEO_SIDE)
/**
 * May be missing, but a name in another form fails the whole report.
 */
const errorName = z.string().regex(CAPTURE_ERROR_NAME).optional()

/**
 * Checks the kind of object and not its length, so an empty chunk passes.
 */
export const captureChunkSchema = z.instanceof(Uint8Array)
export const captureReportSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('devices'), requestId: z.int(), microphones: devices, cameras: devices }),
  z.object({
    type: z.literal('prepared'),
    container: z.enum(['mp4', 'webm']),
    size: z.object({ width: videoSide, height: videoSide }).optional(),
  }),
  z.object({ type: z.enum(['started', 'stopped']) }),
  z.object({ type: z.literal('picture'), live: z.boolean() }),
  z.object({ type: z.literal('notice'), notice: z.enum(CAPTURE_NOTICES), error: errorName }),
  z.object({ type: z.literal('failed'), reason: z.enum(CAPTURE_FAILURES), error: errorName, soundError: errorName }),
])
