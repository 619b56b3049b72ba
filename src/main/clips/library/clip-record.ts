import { z } from 'zod'
import { CLIP_SOURCE_KINDS, type Clip } from '../../../bridge/clips/clip'

const CLIP_CONTAINERS = ['mp4', 'webm'] as const
const CLIP_FILE_PATTERN = /^([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})\.(\w+)$/

export const MEDIA_TYPES = { mp4: 'video/mp4', webm: 'video/webm' }

const TITLE_TIME = new Intl.DateTimeFormat('en-US', {
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
})

/** The clip's shared copy. */
const clipRemoteRecord = z.object({
  /** The product's id, not the local one. */
  clipId: z.string(),
  url: z.string(),
  status: z.enum(['uploading', 'ready', 'failed']),
  workspaceId: z.string().nullable(),
  /** Who asked for the link. Only they resume its upload. Missing in older records. */
  userId: z.string().nullish(),
  /** Where an unfinished upload goes on. It is useless without a grant, which is never stored. */
  uploadUrl: z.string().nullable(),
})

export const clipRecord = z.object({
  id: z.string(),
  file: z.string(),
  title: z.string(),
  durationMs: z.number().nonnegative().nullable(),
  source: z.object({ kind: z.enum(CLIP_SOURCE_KINDS), name: z.string().nullable() }).nullable(),
  createdAt: z.iso.datetime(),
  container: z.enum(CLIP_CONTAINERS),
  status: z.enum(['recording', 'saved']),
  size: z.object({ width: z.number(), height: z.number() }).optional(),
  remote: clipRemoteRecord.nullish(),
})

export type ClipRecord = Readonly<z.infer<typeof clipRecord>>
export type ClipRemoteRecord = Readonly<z.infer<typeof clipRemoteRecord>>

export function clipOf({ id, title, createdAt, durationMs, source }: ClipRecord): Clip {
  return { id, title, createdAt, durationMs, source }
}

/** The title that a clip has until it is renamed: "Clip from Mar 5, 2:07 PM". */
export function titleFor(createdAt: Date): string {
  return `Clip from ${TITLE_TIME.format(createdAt)}`
}

/** Null for any name but an id, a dot and a container. */
export function parseClipFileName(file: string) {
  const [, id, extension] = CLIP_FILE_PATTERN.exec(file) ?? []
  const container = CLIP_CONTAINERS.find((known) => known === extension)
  return id && container ? { id, container } : null
}
