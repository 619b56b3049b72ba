/*
 * Keeps the shared clips and the tokens that allow their upload. The records are held in memory,
 * while the bytes lie in files named after a clip's current upload. Size and content are read from
 * the disk when asked for, so a record needs no change as pieces arrive. A token holds only the
 * clip's id, so the clip has to be in the store for the token to work.
 */
import { randomUUID } from 'node:crypto'
import { readFileSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { SIGNED_RESUMABLE_PATH } from '../../../src/main/clips/sharing/create-clip-tus'
import { defineStore } from '../state'

const GRANT_LIFE_MS = 2 * 3_600_000
/** Small, so that even a sample clip takes several pieces. */
const PIECE_KB = 16

export type SharedClip = {
  readonly id: string
  readonly workspaceId: string
  readonly creatorId: string
  readonly title: string
  readonly sizeBytes: number
  readonly mimeType: string
  status: 'uploading' | 'ready' | 'failed'
  /** The newest upload that the storage has created for it. */
  upload: { readonly id: string; readonly size: number } | null
}

export const clipStore = defineStore(({ folder, backendUrl, now, options }) => {
  const uploadsFolder = join(folder, 'clips')
  const clips = new Map<string, SharedClip>()
  const grants = new Map<string, { readonly clipId: string; readonly expiresAt: number }>()

  // Null while the clip has no upload, which the callers below treat as having no bytes.
  const pathOf = ({ upload }: SharedClip) => upload && join(uploadsFolder, upload.id)

  function storedSize(clip: SharedClip): number {
    const path = pathOf(clip)
    // A file that doesn't exist yet also counts as 0 bytes.
    return path ? (statSync(path, { throwIfNoEntry: false })?.size ?? 0) : 0
  }

  function dropUpload(clip: SharedClip) {
    const path = pathOf(clip)
    // A JSON file beside the bytes goes with them. With force, a file that is already missing is
    // no error.
    if (path) for (const file of [path, `${path}.json`]) rmSync(file, { force: true })
    clip.upload = null
  }

  return {
    uploadsFolder,
    isSharingOn: true,
    /** The bytes of all pieces that reached the storage, counting repeats. */
    receivedBytes: 0,

    all: () => [...clips.values()],
    find: (id: string | undefined) => clips.get(id ?? ''),
    add: (clip: SharedClip) => void clips.set(clip.id, clip),
    // The clip's tokens stay in their map but lead nowhere, since the lookup no longer finds the
    // clip.
    remove(clip: SharedClip) {
      dropUpload(clip)
      clips.delete(clip.id)
    },

    storedSize,
    dropUpload,
    // False without an upload, because 0 is then compared with undefined.
    isWhole: (clip: SharedClip) => storedSize(clip) === clip.upload?.size,
    // Unlike the size, this throws if the clip has an upload but its file is missing.
    bytesOf(clip: SharedClip): Buffer {
      const path = pathOf(clip)
      return path ? readFileSync(path) : Buffer.alloc(0)
    },

    // A new token leaves the earlier ones valid until their own two hours are over. Without the
    // option, a piece is 16 × 1024 = 16,384 bytes.
    issueGrant(clip: SharedClip) {
      const token = randomUUID()
      grants.set(token, { clipId: clip.id, expiresAt: now() + GRANT_LIFE_MS })
      return {
        endpoint: backendUrl + SIGNED_RESUMABLE_PATH,
        token,
        bucket: 'clips',
        objectName: objectNameOf(clip),
        contentType: clip.mimeType,
        chunkSize: (options.clipPieceKb ?? PIECE_KB) * 1024,
      }
    },
    /** The clip that a signature allows to be written. */
    grantedClip(token: string | null) {
      const grant = grants.get(token ?? '')
      // A token has already expired at the exact millisecond of its end.
      return grant && grant.expiresAt > now() ? clips.get(grant.clipId) : undefined
    },
    expireGrants: () => grants.clear(),
  }
})

export const objectNameOf = ({ workspaceId, id }: SharedClip) => `${workspaceId}/${id}`
