/*
 * Builds the files, index, repair, sharing and library of one clips folder in a single load, and
 * offers their operations behind it. Asynchronous operations go through `loaded`, which hands out
 * the running or finished load. Sign-in and quitting can come before the load is done, so both are
 * kept as flags that `load` applies to the sharing it creates. Later changes reach that sharing
 * directly. A separate function runs the shutdown tasks under a time limit.
 */
import type { ClipShareChange, ClipShareState } from '../../bridge/clips/clip'
import { createListeners } from '../../bridge/create-listeners'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { OnShutdown, OnStayOpen, ShutdownTask } from '../backend/quit-hooks'
import { type ClipRecord, titleFor } from './library/clip-record'
import { createClipFiles } from './library/create-clip-files'
import { type ClipRemoval, createClipLibrary } from './library/create-clip-library'
import { type ClipRepair, createClipRepair } from './library/create-clip-repair'
import { type ClipIndex, loadClipIndex } from './library/load-clip-index'
import type { ClipSharing } from './sharing/create-clip-sharing'

/** Within the time that every service gets before the app quits. */
const CLIPS_SHUTDOWN_LIMIT_MS = 8000

/**
 * What sharing gets of the loaded folder. It must be the library's own index and repair: records
 * live in the index's memory, and the repair remembers which clips it has handled.
 */
export type ClipFolder = { readonly dir: string; readonly index: ClipIndex; readonly repair: ClipRepair }

export type Clips = ReturnType<typeof createClips>

type Deps = {
  readonly dir: string
  readonly createSharing: (folder: ClipFolder) => ClipSharing
  readonly trashItem: (path: string) => Promise<void>
  readonly showItemInFolder: (path: string) => void
  readonly onShutdown: OnShutdown
  readonly onStayOpen: OnStayOpen
  readonly log: Log
}

/**
 * The clips on this computer. Start-up doesn't wait for the index: each operation does. When it can't be loaded they fail, the rest
 * of the app runs, and the next operation tries again.
 */
export function createClips(deps: Deps) {
  const { dir, createSharing, trashItem, showItemInFolder, onShutdown, onStayOpen, log } = deps
  const listeners = createListeners<ClipShareChange>()
  // The load that callers share. Null before the first one and after a failure.
  let loading: ReturnType<typeof load> | null = null
  // For the callers that can't wait. Null until a load has succeeded.
  let loadedSharing: ClipSharing | null = null
  let active = false
  let isShutDown = false

  async function load() {
    const files = createClipFiles(dir)
    const index = await loadClipIndex({ files, titleFor, log })
    const repair = createClipRepair({ index, files, log })
    const sharing = createSharing({ dir, index, repair })
    sharing.onChanged((change) => {
      listeners.notify(change)
    })
    // A sign-in or a shutdown may have come during the load. Nothing is awaited from here to the
    // assignment below, so a change is either seen here or reaches `loadedSharing`.
    sharing.setActive(active && !isShutDown)
    loadedSharing = sharing
    return {
      files,
      index,
      sharing,
      library: createClipLibrary({ index, dir, trashItem, showItemInFolder, sharing, repair }),
    }
  }

  function loaded() {
    if (!loading) {
      loading = load()
      // Clears the failed load so that the next call starts another. Callers hold `loading` itself
      // and still get the rejection. This handler also keeps the start-up call, which nobody
      // awaits, from ending as an unhandled rejection.
      loading.catch((error) => {
        loading = null
        log.error('clips.index_not_loaded', { error: errorMessage(error) })
      })
    }
    return loading
  }
  onShutdown(async () => {
    isShutDown = true
    // A load that is still running isn't waited for. The flag makes its sharing start inactive.
    await loadedSharing?.shutDown()
  })
  onStayOpen(() => {
    isShutDown = false
    // `active` still holds the latest sign-in, as a shutdown doesn't change it.
    loadedSharing?.setActive(active)
  })
  void loaded() // Now, so that unfinished uploads go on without a visit to the area.

  return {
    /** Where the recorder keeps a clip. */
    store: {
      files: {
        // Each of these waits for the load by itself, so the recorder can hold the store before
        // the index has been read.
        create: async (file: string) => (await loaded()).files.create(file),
        remove: async (file: string) => (await loaded()).files.remove(file),
        size: async (file: string) => (await loaded()).files.size(file),
        flatten: async (file: string) => (await loaded()).files.flatten(file),
      },
      index: {
        add: async (record: ClipRecord) => (await loaded()).index.add(record),
        update: async (id: string, change: Partial<ClipRecord>) => (await loaded()).index.update(id, change),
        remove: async (id: string) => (await loaded()).index.remove(id),
      },
    },

    library: async () => (await loaded()).library.list(),
    rename: async (clipId: string, title: string) => (await loaded()).library.rename(clipId, title),
    remove: async (removal: ClipRemoval) => (await loaded()).library.remove(removal),
    showInFolder: async (clipId: string) => (await loaded()).library.showInFolder(clipId),
    media: async (request: Request) => (await loaded()).library.media(request),

    sharing: async () => (await loaded()).sharing.availability(),
    share: async (clipId: string) => (await loaded()).sharing.share(clipId),
    cancelShare: async (clipId: string) => (await loaded()).sharing.cancel(clipId),
    // Answers at once, unlike the operations above, so a shared clip reads as 'not-shared' until
    // the load is done.
    shareStateOf: (clipId: string): ClipShareState => loadedSharing?.stateOf(clipId) ?? { status: 'not-shared' },
    onShareChanged: listeners.add,

    setActive(signedIn: boolean) {
      // Kept even when there is no sharing yet, because `load` reads it.
      active = signedIn
      loadedSharing?.setActive(signedIn)
    },
  }
}

/** Runs the tasks together, and ends with them or at the time limit. It never rejects. */
export function shutDownClips(tasks: readonly ShutdownTask[], log: Log, timer: StartTimer = startTimer) {
  const logFailure = (error: unknown) => log.error('clips.shutdown_failed', { error: errorMessage(error) })
  return new Promise<void>((resolve) => {
    const stopTimer = timer(CLIPS_SHUTDOWN_LIMIT_MS, resolve)
    // The async wrapper turns a task that throws at once into a rejection. Each failure is caught
    // on its own, so one can't end the wait for the others. At the limit the tasks aren't stopped,
    // only no longer waited for.
    void Promise.all(tasks.map(async (task) => task()).map((ending) => ending.catch(logFailure))).then(() => {
      stopTimer()
      resolve()
    })
  })
}
