/*
 * Wires the clips folder to Electron, the signed-in account and the shell's quit hooks, and merges
 * library and recorder into one object. Both put their shutdown work into one shared list, which
 * the quit hook runs as a single task. Sharing is built through a callback, because it needs the
 * index and repair that exist only once the folder is loaded. Removal involves both halves, since
 * the recorder may still be offering the clip that is deleted.
 */
import { join } from 'node:path'
import { clipboard, shell } from 'electron'
import { isClipOutcome } from '../../bridge/clips/clip-recording'
import { pathSegment } from '../backend/api/path-segment'
import { waitFor } from '../backend/api/send-once'
import type { NativeClipSurface } from '../backend/clip-notch-protocol'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import { logger } from '../backend/logger'
import type { OnShutdown, ShutdownTask } from '../backend/quit-hooks'
import type { Shell } from '../shell/create-shell'
import { createAppClipRecording } from './create-app-clip-recording'
import { type ClipFolder, createClips, shutDownClips } from './create-clips'
import type { ClipRemoval } from './library/create-clip-library'
import { createClipRemoteRoutes } from './sharing/create-clip-remote-routes'
import { type ClipSharing, createClipSharing } from './sharing/create-clip-sharing'
import { createClipTus } from './sharing/create-clip-tus'

const CHANGING_ROUTES = new Set(['clips-create', 'clips-upload', 'clips-complete', 'clips-delete'])

const log = logger.create('clips')

/** The clips area: the library and its sharing, and the recording of new clips. */
export function createAppClips(appShell: Shell, nativeNotch: NativeClipSurface | null) {
  const { backend, quitHooks } = appShell
  const shutdownTasks: ShutdownTask[] = []
  const onShutdown: OnShutdown = (task) => void shutdownTasks.push(task)
  // The list is read when the hook runs, so tasks pushed after this line, during the set-up below,
  // are included.
  quitHooks.onShutdown(() => shutDownClips(shutdownTasks, log))
  const clips = createClips({
    dir: join(backend.userData, 'clips'),
    createSharing: (folder) => createAppClipSharing(appShell, folder),
    trashItem: (path) => shell.trashItem(path),
    showItemInFolder: (path) => shell.showItemInFolder(path),
    onShutdown,
    onStayOpen: quitHooks.onStayOpen,
    log,
  })
  const recording = createAppClipRecording(appShell, { clips, native: nativeNotch, onShutdown })
  return {
    ...clips,
    ...recording,
    /** The clip panel closes with the clip that it offers. */
    async remove(removal: ClipRemoval) {
      const answer = await clips.remove(removal)
      // Read after the removal, which can take a while, so that the panel is judged by the clip it
      // offers now.
      const state = recording.getState()
      const isOffered = isClipOutcome(state) && state.clip?.id === removal.clipId
      // The library decides, not the answer: a clip that was already gone answers 'not-found' and
      // still closes the panel, while one that couldn't be removed is still listed and keeps it
      // open.
      if (isOffered && !(await clips.library()).some(({ id }) => id === removal.clipId)) await recording.cancel()
      return answer
    },
  }
}

function createAppClipSharing({ backend, auth }: Shell, folder: ClipFolder): ClipSharing {
  const { isStorageAddress, vemraOrigin, fetch } = backend
  const requests = backend.createRequests({ log, subject: 'clips', changingRoutes: CHANGING_ROUTES })
  const sharing = createClipSharing({
    ...folder,
    routes: createClipRemoteRoutes(requests),
    tus: createClipTus({ isStorageAddress, fetch, log }),
    pageUrl: (remoteId) => clipPageUrl(vemraOrigin, remoteId),
    writeClipboard: (text) => clipboard.writeText(text),
    // Asked afresh on each call, so that a change of account is seen without building the sharing
    // again.
    async userId() {
      const state = await auth.getState()
      return state.status === 'signed-in' ? state.user.id : null
    },
    wait: async (ms, stop) => void (await waitFor(ms, stop).catch(() => {})), // It rejects only when it is stopped.
    log,
  })
  return {
    ...sharing,
    // Replaces the spread method of the same name. The requests are switched first, so that
    // whatever the sharing starts here finds them in the new state.
    setActive(signedIn) {
      requests.setActive(signedIn)
      sharing.setActive(signedIn)
    },
  }
}

function clipPageUrl(vemraOrigin: string | null, remoteId: string): string | null {
  return vemraPageLink(`/clips/${pathSegment(remoteId)}`, vemraOrigin)
}
