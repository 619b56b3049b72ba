/*
 * Turns a chosen file into a picture that fits the limit and has a stored type, or into a refusal.
 * The declared type or the name is judged first, and a stored type within the limit passes as it
 * is. Everything else is decoded once and encoded from that one bitmap, target by target, until a
 * result fits. Icons always take this second path, after a look at their first bytes.
 */
import { browserEditorImageDecoder, type EditorImageDecoder, type EncodeTarget } from './browser-editor-image-decoder'
import {
  classifyEditorImageInput,
  PICTURE_SIGNATURE_BYTES,
  pictureBytesOf,
  refusalFor,
  unsupportedFormat,
} from './classify-editor-image'
import {
  EDITOR_IMAGE_HEIC_MESSAGE,
  type EditorImageRefusal,
  MAX_EDITOR_IMAGE_BYTES,
  refusal,
  STORED_EDITOR_IMAGE_TYPES,
  type StoredImageType,
} from './editor-image-rules'

const SHRINK_MAX_DIMENSION = 2560
const MAX_SHRINK_ATTEMPTS = 6
const SHRINK_QUALITIES = [0.85, 0.75, 0.6] as const
const SHRINK_DIMENSION_FACTOR = 0.75
const REENCODE_QUALITY = 0.85

/** What is tried at the picture's full size, before the shrink plan. */
const FULL_SIZE_TARGETS = {
  'gif-to-png': [{ type: 'image/png' }],
  whole: [{ type: 'image/webp', quality: REENCODE_QUALITY }],
  shrink: [],
} as const

export interface ShrinkOptions {
  /** The longest side in pixels. It counts only with `alwaysReencode`. */
  readonly maxDimension?: number
  /**
   * Re-encodes even a file that would fit, and has its first bytes checked before decoding.
   */
  readonly alwaysReencode?: boolean
}
export const ICON_PICTURE_SHRINK: ShrinkOptions = { maxDimension: 256, alwaysReencode: true }

export interface PreparedImage {
  readonly ok: true
  /** The person's own file, or a new encoding of it. */
  readonly file: Blob
  readonly type: StoredImageType
}

/**
 * An empty file doesn't fit, so it goes to the decoder instead of passing untouched.
 */
const fits = ({ size }: Blob) => size > 0 && size <= MAX_EDITOR_IMAGE_BYTES

/** Makes a file into a picture that the platform stores. One that already is passes untouched, without decoding. */
export async function prepareEditorImage(
  file: File,
  decode?: EditorImageDecoder,
  shrink?: ShrinkOptions,
): Promise<PreparedImage | EditorImageRefusal> {
  const type = classifyEditorImageInput(file)
  if (!type) return refusalFor(file)
  if (shrink?.alwaysReencode)
    return (await iconBytesRefusal(file)) ?? reencode(file, 'shrink', decode, shrink.maxDimension)
  // However small it is, since GIF is not a stored type.
  if (type === 'image/gif') return reencode(file, 'gif-to-png', decode)
  return fits(file) ? { ok: true, file, type } : reencode(file, 'shrink', decode)
}

async function iconBytesRefusal(file: File): Promise<EditorImageRefusal | null> {
  const head = await file
    .slice(0, PICTURE_SIGNATURE_BYTES)
    .arrayBuffer()
    .catch(() => null)
  if (!head) return null // The decoder will judge it.
  switch (pictureBytesOf(new Uint8Array(head))) {
    case 'taken':
      return null
    case 'heic':
      return refusal('unsupported_format', EDITOR_IMAGE_HEIC_MESSAGE)
    case 'other':
      return refusal('unsupported_format')
    case 'none':
      return refusal('not_an_image')
  }
}

/** Encodes the picture ever smaller, until it fits. */
export async function reencode(
  file: File,
  start: keyof typeof FULL_SIZE_TARGETS,
  decode = browserEditorImageDecoder,
  maxDimension = SHRINK_MAX_DIMENSION,
): Promise<PreparedImage | EditorImageRefusal> {
  // A decoder that rejects becomes a refusal here, not an exception for the caller.
  const image = await decode(file).catch(() => null)
  if (!image) return unsupportedFormat(file)

  const { width, height } = image
  const targets: (EncodeTarget & { type: StoredImageType })[] = FULL_SIZE_TARGETS[start].map((target) => ({
    ...target,
    width,
    height,
  }))
  for (let attempt = 0; attempt < MAX_SHRINK_ATTEMPTS; attempt++) {
    const step = planShrinkStep(width, height, attempt, maxDimension)
    // A picture without width or height plans no steps.
    if (step) targets.push({ ...step, type: 'image/webp' })
  }
  try {
    for (const target of targets) {
      // Each attempt starts from the decoded picture, so losses don't add up.
      const encoded = await image.encode(target)
      if (!fits(encoded)) continue
      // `convertToBlob` falls back to PNG for a type it can't encode, so the blob's own type
      // counts before the one asked for.
      return {
        ok: true,
        file: encoded,
        type: STORED_EDITOR_IMAGE_TYPES.find((type) => type === encoded.type) ?? target.type,
      }
    }
    return refusal('too_large')
  } catch {
    // An encoder that throws ends the search: smaller targets are not tried.
    return refusal('failed')
  } finally {
    // Runs on success and on both refusals, so the bitmap's memory is freed in each case.
    image.release()
  }
}

/** The first steps lower the quality, the later ones the size. A picture is never enlarged. */
export function planShrinkStep(width: number, height: number, attempt: number, maxDimension = SHRINK_MAX_DIMENSION) {
  const isStep = Number.isInteger(attempt) && attempt >= 0 && attempt < MAX_SHRINK_ATTEMPTS
  // Written as a negation so that NaN is turned away too.
  if (!isStep || !(width > 0 && height > 0)) return null
  const qualityStep = Math.min(attempt, SHRINK_QUALITIES.length - 1)
  // For 4000 by 3000, attempts 0 to 2 stay at 2560 by 1920. Attempt 3 gives 1920 by 1440, and
  // attempt 5 gives 1080 by 810.
  const scale = Math.min(1, maxDimension / Math.max(width, height)) * SHRINK_DIMENSION_FACTOR ** (attempt - qualityStep)
  // A very thin picture would otherwise round to 0: at 10000 by 1, the height is 0.256.
  const scaled = (length: number) => Math.max(1, Math.round(length * scale))
  return { width: scaled(width), height: scaled(height), quality: SHRINK_QUALITIES[qualityStep] }
}
