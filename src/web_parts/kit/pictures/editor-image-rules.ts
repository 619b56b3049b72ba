/*
 * Holds what the picture code agrees on: the size limit, the types to store, the refusals with
 * their texts, and the form of a stored picture's address. The extension table also drives the
 * parser, so a type added there widens which addresses are read.
 */
import { CORTEX_PICTURE_MAX_BYTES } from '../../../bridge/cortex/cortex-picture'

export const MAX_EDITOR_IMAGE_BYTES = CORTEX_PICTURE_MAX_BYTES

/**
 * GIF is absent: it is accepted as input, but must be re-encoded before it is stored.
 */
export const STORED_EDITOR_IMAGE_TYPES = ['image/png', 'image/jpeg', 'image/webp'] as const
export type StoredImageType = (typeof STORED_EDITOR_IMAGE_TYPES)[number]

export const EDITOR_IMAGE_EXTENSION_FOR_TYPE = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
} as const
const EDITOR_IMAGE_EXTENSIONS = Object.values(EDITOR_IMAGE_EXTENSION_FOR_TYPE)
const EDITOR_IMAGE_OWNER_KINDS = ['task', 'doc', 'list'] as const

/**
 * Several surfaces share an owner kind, so an address tells the kind of its owner but not the
 * surface.
 */
export const EDITOR_IMAGE_SURFACE_OWNER_KIND = {
  'task-description': 'task',
  'task-comment': 'task',
  'cortex-document': 'doc',
  'task-icon': 'task',
  'list-icon': 'list',
} as const
export type EditorImageSurface = keyof typeof EDITOR_IMAGE_SURFACE_OWNER_KIND

export const EDITOR_IMAGE_MESSAGES = {
  not_an_image: "That file isn't a picture. You can add PNG, JPEG, WebP or GIF images.",
  unsupported_format: "We can't add that kind of picture. Save it as a JPEG or PNG and add it again.",
  too_large: 'That picture is too large to add, even after shrinking it.',
  network: "Couldn't reach the server, so the picture wasn't added. Check your connection and try again.",
  timed_out: "The picture took too long to upload, so it wasn't added. Check your connection and try again.",
  forbidden: "You can't add pictures here.",
  failed: "The picture couldn't be added. Try again.",
  /** The person cancelled: callers usually show nothing. */
  aborted: "The picture couldn't be added. Try again.",
}
export const EDITOR_IMAGE_HEIC_MESSAGE = "We can't add HEIC photos yet. Save it as a JPEG or PNG and add it again."

export interface EditorImageRefusal {
  readonly ok: false
  readonly reason: keyof typeof EDITOR_IMAGE_MESSAGES
  readonly message: string
}

/**
 * An undefined message also gives the reason's own text, which `unsupportedFormat` relies on.
 */
export function refusal(
  reason: EditorImageRefusal['reason'],
  message = EDITOR_IMAGE_MESSAGES[reason],
): EditorImageRefusal {
  return { ok: false, reason, message }
}

/**
 * Checks only the form, not the version or variant digits.
 */
const CANONICAL_UUID = /^[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}$/
/**
 * Deliberately loose: the lists and the UUID check below decide which parts count.
 */
const STORED_SRC = /^\/api\/attachments\/images\/(\w+)\/([\w-]+)\/([\w-]+)\.(\w+)$/

/** Lower case only. */
export function isCanonicalUuid(value: unknown): value is string {
  return typeof value === 'string' && CANONICAL_UUID.test(value)
}

/** Reads the address of a stored picture. Anything with an origin, a query or a fragment is none. */
export function parseEditorImageSrc(src: unknown) {
  // Without a match all four parts are undefined, and the result is null.
  const [, kindText, ownerId, imageId, extension] = (typeof src === 'string' && STORED_SRC.exec(src)) || []
  const kind = EDITOR_IMAGE_OWNER_KINDS.find((known) => known === kindText)
  // Only the extensions we write count: `jpg` is read, `jpeg` gives null.
  const ext = EDITOR_IMAGE_EXTENSIONS.find((known) => known === extension)
  return kind && ext && isCanonicalUuid(ownerId) && isCanonicalUuid(imageId) ? { kind, ownerId, imageId, ext } : null
}
