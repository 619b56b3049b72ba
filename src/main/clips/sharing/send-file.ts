import { open } from 'node:fs/promises'
import { whenFree } from '../../backend/replace-file'
import { readAt } from '../library/create-clip-files'
import { readFully, SHORTER_THAN_IT_WAS } from '../mp4/read-boxes'
import type { ClipUploadGrant } from './create-clip-remote-routes'
import type { ClipTus } from './create-clip-tus'
import { failure, type UploadJob } from './upload-job'

/** Setbacks are retried without a wait, so there must be an end to them. Getting further than ever resets the count. */
const MAX_SETBACKS = 5

type Options = {
  readonly job: UploadJob
  readonly tus: ClipTus
  readonly size: number
  readonly grant: ClipUploadGrant
  /** The address of an upload to go on with. */
  readonly uploadUrl: string | null
  readonly read: (offset: number, length: number) => Promise<Uint8Array>
  /** Null when the storage turns out to hold the whole file. */
  readonly renewGrant: () => Promise<ClipUploadGrant | null>
  readonly onUploadCreated: (uploadUrl: string) => Promise<unknown>
}

/** Sends a file to the storage, piece by piece, until all of it is there. */
export async function sendFile({ job, tus, size, read, renewGrant, onUploadCreated, ...start }: Options) {
  let { uploadUrl } = start
  let grant: ClipUploadGrant | null = start.grant
  /** How much the storage holds. Null when it must be asked. */
  let offset: number | null = null
  let highestOffset = 0
  let setbacks = 0

  async function nextRequest(current: ClipUploadGrant) {
    if (uploadUrl === null) return tus.create(current, size, job.stop)
    if (offset === null) return tus.offset(uploadUrl, current.token, job.stop)
    job.showProgress(offset / size)
    const piece = await read(offset, Math.min(current.chunkSize, size - offset))
    return tus.send(uploadUrl, current.token, offset, piece, job.stop)
  }

  function countSetback() {
    setbacks += 1
    if (setbacks >= MAX_SETBACKS) throw failure('failed')
  }

  while (grant && offset !== size) {
    const answer = await nextRequest(grant)
    job.stop.throwIfAborted()
    switch (answer.kind) {
      case 'created':
        uploadUrl = answer.uploadUrl
        offset = 0
        await onUploadCreated(uploadUrl)
        break
      case 'offset':
        offset = Math.min(answer.offset, size)
        break
      case 'sent':
        if (answer.offset === offset) countSetback()
        offset = answer.offset
        job.connected()
        break
      case 'offline':
        offset = null // Any part of the piece may have arrived.
        await job.waitForConnection()
        break
      case 'conflict':
        countSetback()
        offset = null
        break
      case 'gone':
        if (uploadUrl === null) throw failure('failed') // The endpoint itself is missing.
        countSetback()
        uploadUrl = null
        offset = null
        break
      case 'expired':
        countSetback()
        grant = await renewGrant()
        break
      default:
        throw failure('failed')
    }
    if (offset !== null && offset > highestOffset) {
      highestOffset = offset
      setbacks = 0
    }
  }
}

export async function defaultReadPiece(path: string, offset: number, length: number): Promise<Uint8Array> {
  const file = await whenFree(() => open(path, 'r'))
  try {
    const piece = await readFully({ read: (at, count) => readAt(file, at, count) }, offset, length)
    if (piece.length < length) throw new Error(SHORTER_THAN_IT_WAS)
    return piece
  } finally {
    await file.close()
  }
}
