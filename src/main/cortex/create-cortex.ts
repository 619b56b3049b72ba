/*
 * Assembles the knowledge base from its parts and merges their methods into one record. The parts
 * share a single request helper, and those that read whole files also share the stream, which is
 * null when there is no vemra. setActive drives the state they have in common: it cancels
 * searches, switches the request helper, then empties the picture cache and changes whose upload
 * notes are kept.
 */
import type { Backend } from '../backend/create-backend'
import type { Log } from '../backend/logger'
import { createTaskPictures } from '../backend/pictures/create-task-pictures'
import { createCortexCopies } from './create-cortex-copies'
import { createCortexIntake } from './create-cortex-intake'
import { createCortexPlaceWrites } from './create-cortex-place-writes'
import { createCortexReads } from './create-cortex-reads'
import { createCortexSearch } from './create-cortex-search'
import { createCortexWrites } from './create-cortex-writes'
import { createFileUploadNotes, type FileUploadNotesDeps } from './create-file-upload-notes'
import { createCortexPictures } from './documents/create-cortex-pictures'
import { createCortexSource, type SaveFile } from './documents/create-cortex-source'
import { createCortexViewer } from './documents/create-cortex-viewer'
import { createCortexPanes } from './proxies/create-cortex-panes'
import { createCortexMirrorSync, createCortexSharing, createCortexWidgets } from './proxies/create-document-proxies'

export type Cortex = ReturnType<typeof createCortex>

/**
 * Handed to the request helper as the routes that change something. The names must match those the
 * parts send under: addPicture, for one, sends as 'cortex-picture-add'.
 */
const CHANGING_ROUTES = new Set([
  'cortex-category',
  'cortex-create-document',
  'cortex-create-folder',
  'cortex-delete',
  'cortex-delete-folder',
  'cortex-duplicate',
  'cortex-link',
  'cortex-move',
  'cortex-picture-add',
  'cortex-remove-from-place',
  'cortex-rename',
  'cortex-rename-folder',
  'cortex-upload',
])

type Deps = Pick<Backend, 'vemra' | 'createRequests' | 'vemraOrigin' | 'storageOrigin' | 'isStorageAddress' | 'fetch'> &
  FileUploadNotesDeps & {
    readonly log: Log
    readonly saveFile: SaveFile
    readonly openInBrowser: (url: string) => Promise<unknown>
  }

/** The knowledge base: its parts share one request helper, and pages see them as one flat record. */
export function createCortex(deps: Deps) {
  const { vemra, createRequests, vemraOrigin, storageOrigin, isStorageAddress, fetch, log } = deps
  const { saveFile, openInBrowser, unsent, onShutdown } = deps
  const requests = createRequests({ log, subject: 'cortex', changingRoutes: CHANGING_ROUTES })
  // With null here, viewerRead answers 'unreachable' and downloadOriginal answers
  // 'not-configured'.
  const stream = vemra?.stream ?? null
  // noted and setPerson are taken out so that pages don't get them: the intake part runs its
  // uploads through noted, and setActive calls setPerson.
  const { noted, setPerson, ...uploadNotes } = createFileUploadNotes({ unsent, onShutdown, log })
  const pictures = createTaskPictures({ isStorageAddress, log, fetch })
  const { cancelAll: cancelSearches, ...search } = createCortexSearch({ requests, stream, log })
  // A later spread replaces an earlier method of the same name without an error, so names have to
  // be unique across the parts.
  return {
    ...createCortexReads({ requests, vemraOrigin }),
    ...createCortexWrites({ requests, log }),
    ...createCortexPlaceWrites({ requests, log }),
    ...createCortexCopies({ requests, log }),
    ...createCortexIntake({ requests, isStorageAddress, log, fetch, noted }),
    ...uploadNotes,
    ...createCortexPictures({ requests, pictures, log }),
    ...createCortexViewer({ requests, stream, fetch, isStorageAddress, log }),
    ...createCortexSource({ requests, stream, saveFile, openInBrowser, isStorageAddress, log }),
    ...createCortexPanes({ requests, storageOrigin, isStorageAddress, log, fetch }),
    ...createCortexWidgets({ requests, log }),
    ...createCortexSharing({ requests, log }),
    ...createCortexMirrorSync({ requests, log }),
    ...search,

    setActive(active: boolean, _cause?: 'asked' | 'lost', userId: string | null = null) {
      // Comes before the early return, so searches are cancelled by each inactive call, even one
      // that the request helper does not count as a change.
      if (!active) cancelSearches('signed-out')
      // When the helper reports no change, the cached pictures and the current notes stay as they
      // are.
      if (!requests.setActive(active)) return
      pictures.clear()
      // Going inactive selects the notes of nobody, whatever userId was passed.
      setPerson(active ? userId : null)
    },
  }
}
