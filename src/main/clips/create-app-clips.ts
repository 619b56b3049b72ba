import { join } from 'node:path'
import { clipboard, shell } from 'electron'
import { pathSegment } from '../backend/api/path-segment'
import { waitFor } from '../backend/api/send-once'
import type { Backend } from '../backend/create-backend'
import { isRecordingLink } from '../backend/links/is-recording-link'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import { logger } from '../backend/logger'
import { type ClipFolder, createClips } from './create-clips'
import { createClipRemoteRoutes } from './sharing/create-clip-remote-routes'
import { type ClipSharing, createClipSharing } from './sharing/create-clip-sharing'
import { createClipTus } from './sharing/create-clip-tus'

const CHANGING_ROUTES = new Set(['clips-create', 'clips-upload', 'clips-complete', 'clips-delete'])

const log = logger.create('clips')

export function createAppClips(backend: Backend) {
  return createClips({
    dir: join(backend.userData, 'clips'),
    createSharing: (folder) => createAppClipSharing(backend, folder),
    trashItem: (path) => shell.trashItem(path),
    showItemInFolder: (path) => shell.showItemInFolder(path),
    log,
  })
}

function createAppClipSharing(backend: Backend, folder: ClipFolder): ClipSharing {
  const { storageOrigin, vemraOrigin, fetch } = backend
  const requests = backend.createRequests({ log, subject: 'clips', changingRoutes: CHANGING_ROUTES })
  const isStorageAddress = (address: string) => isRecordingLink(address, storageOrigin, { dev: false })
  const sharing = createClipSharing({
    ...folder,
    routes: createClipRemoteRoutes(requests),
    tus: createClipTus({ storageOrigin, isStorageAddress, fetch, log }),
    pageUrl: (remoteId) => clipPageUrl(vemraOrigin, remoteId),
    writeClipboard: (text) => clipboard.writeText(text),
    wait: async (ms, stop) => void (await waitFor(ms, stop).catch(() => {})), // It rejects only when it is stopped.
    log,
  })
  return {
    ...sharing,
    setActive(signedIn) {
      requests.setActive(signedIn)
      sharing.setActive(signedIn)
    },
  }
}

function clipPageUrl(vemraOrigin: string | null, remoteId: string): string | null {
  return vemraPageLink(`/clips/${pathSegment(remoteId)}`, vemraOrigin)
}
