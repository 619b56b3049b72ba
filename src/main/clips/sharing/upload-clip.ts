import { CLIP_TITLE_MAX } from '../../../bridge/clips/clip'
import { cutText } from '../../../bridge/cut-text'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { type ClipRecord, type ClipRemoteRecord, MEDIA_TYPES } from '../library/clip-record'
import { clipPath, readableSize } from '../library/create-clip-files'
import type { ClipRepair } from '../library/create-clip-repair'
import type { ClipIndex } from '../library/load-clip-index'
import type { ClipRemoteRoutes, ClipUploadGrant } from './create-clip-remote-routes'
import type { ClipTus } from './create-clip-tus'
import { defaultReadPiece, sendFile } from './send-file'
import { failure, OFFLINE_WAITS_MS, type UploadJob } from './upload-job'

const MAX_SHARED_CLIP_BYTES = 5 * 1024 ** 3
/** The product may learn of the last piece a moment after the storage has it. */
const COMPLETE_TRIES = 3

export type UploadDeps = {
  readonly index: ClipIndex
  readonly dir: string
  readonly repair: Pick<ClipRepair, 'ensure'>
  readonly routes: ClipRemoteRoutes
  readonly tus: ClipTus
  /** The link to a clip's page, by the product's id. */
  readonly pageUrl: (remoteId: string) => string | null
  readonly readPiece?: typeof defaultReadPiece
  readonly log: Log
}

type JobHooks = {
  readonly asked: AskedFor
  readonly onSharingOff: () => void
  /** False for an upload that went on by itself, after a sign-in or a start. */
  readonly wasAsked: () => boolean
}

/** Who asked for the link, and in which workspace. */
export type AskedFor = { readonly userId: string | null; readonly workspaceId: string | null }

/** Without a grant there is nothing left to send. */
type Granted = { readonly remote: ClipRemoteRecord; readonly grant: ClipUploadGrant | null }

/**
 * Creates the clip in the product or resumes its upload, sends the file, and has it confirmed. Every step is noted in
 * the index, so that the next job can go on from there. Resolves with the link; throws `JobEnded` when it can't.
 */
export async function uploadClip(clipId: string, job: UploadJob, deps: UploadDeps & JobHooks) {
  const { index, routes, tus, log, readPiece = defaultReadPiece } = deps
  const store = (remote: ClipRemoteRecord | null) => index.update(clipId, { remote })

  await deps.repair.ensure(clipId)
  const { record, path, size } = measure(clipId, deps)
  job.showProgress(0)

  const resumed = record.remote?.status === 'uploading' ? await renew(record.remote) : null
  const { remote, grant } = resumed ?? (await createRemote(askedFor(record.remote, deps.asked)))
  if (grant) {
    const onUploadCreated = (uploadUrl: string) => store({ ...remote, uploadUrl })
    await sendFile({ job, tus, size, grant, uploadUrl: remote.uploadUrl, read, renewGrant, onUploadCreated })
  }
  job.showProgress(1)
  await complete()
  await store({ ...remote, status: 'ready', uploadUrl: null })
  log.info('clips.shared', { clipId, remoteId: remote.clipId, bytes: size })
  return remote.url

  /** The new copy is stored even if the job was stopped meanwhile. Otherwise nobody could delete or resume it. */
  async function createRemote({ userId, workspaceId }: AskedFor): Promise<Granted> {
    // The clip may be renamed while this waits for a connection.
    const facts = () => factsOf(index.record(clipId) ?? record, size)
    const answer = await job.untilAnswered(() => routes.create(facts(), workspaceId))
    if (answer.kind === 'off') {
      deps.onSharingOff()
      throw failure('off')
    }
    const { clipId: remoteId } = answer.ref
    const url = deps.pageUrl(remoteId)
    if (!url) throw failure('off')
    const created = { clipId: remoteId, url, status: 'uploading', workspaceId, userId, uploadUrl: null } as const
    await store(created)
    log.info('clips.share_started', { clipId, remoteId, bytes: size })
    return { remote: created, grant: answer.grant }
  }

  /** Null when the product's copy is lost. */
  async function renew(stored: ClipRemoteRecord): Promise<Granted | null> {
    const answer = await job.untilAnswered(() => routes.renew(stored))
    job.stop.throwIfAborted()
    if (answer.kind === 'grant') return { remote: stored, grant: answer.grant }
    if (answer.kind === 'nothing-to-send') return { remote: stored, grant: null }
    if (answer.kind === 'not-creator') throw failure('notYours')
    log.info('clips.share_restarted', { clipId, reason: answer.kind })
    await store(null)
    // Without a workspace of its own, the copy was looked for in that of whoever is signed in now. That may be a
    // stranger, in whose name the clip must not be published unasked.
    if (answer.kind === 'gone' && stored.workspaceId === null && !deps.wasAsked()) throw failure('failed')
    return null
  }

  async function renewGrant() {
    const renewed = await renew(remote)
    if (!renewed) throw failure('failed')
    return renewed.grant
  }

  async function read(offset: number, length: number) {
    try {
      return await readPiece(path, offset, length)
    } catch (error) {
      log.warn('clips.share_file_unreadable', { clipId, error: errorMessage(error) })
      throw failure('fileMissing')
    }
  }

  async function complete(tries = 1): Promise<void> {
    const { kind } = await job.untilAnswered(() => routes.complete(remote))
    job.stop.throwIfAborted()
    if (kind === 'ready') return
    if (kind === 'not-creator') throw failure('notYours')
    if (kind === 'incomplete' && tries < COMPLETE_TRIES) {
      await job.pause(OFFLINE_WAITS_MS[0])
      return complete(tries + 1)
    }
    log.warn('clips.share_not_completed', { clipId, outcome: kind })
    if (kind !== 'incomplete') await store(null) // An incomplete upload can still be resumed.
    throw failure(kind === 'mismatch' ? 'mismatch' : 'failed')
  }
}

/** A lost copy is made again where its person first asked for it. */
function askedFor(lost: ClipRemoteRecord | null | undefined, asked: AskedFor): AskedFor {
  const isOwn = lost?.status === 'uploading' && lost.userId === asked.userId
  return isOwn ? { ...asked, workspaceId: lost.workspaceId } : asked
}

function measure(clipId: string, { index, dir }: UploadDeps) {
  const record = index.record(clipId)
  const path = record && clipPath(dir, record.file)
  const size = readableSize(path)
  if (!record || !path || size === 0) throw failure('fileMissing')
  if (size > MAX_SHARED_CLIP_BYTES) throw failure('tooBig')
  return { record, path, size }
}

function factsOf({ title, durationMs, container, source, createdAt, size }: ClipRecord, sizeBytes: number) {
  return {
    title: cutText(title, CLIP_TITLE_MAX),
    durationMs,
    sizeBytes,
    mimeType: MEDIA_TYPES[container],
    source: source?.kind ?? null,
    recordedAt: createdAt,
    width: size?.width ?? null,
    height: size?.height ?? null,
  }
}
