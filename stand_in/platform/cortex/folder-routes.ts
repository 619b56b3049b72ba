/*
 * Creates, renames and deletes the folders of a workspace's library, and finds the folder that new
 * content is to go into. Creation runs through `addingTo`, which the intake routes use as well,
 * while renaming and deleting run through `changing`. Both look the folder up first, then check
 * the caller's rights, and only then run the callback with the folder and its library. A callback
 * changes that library in place, so its own checks have to come before its first change.
 */
import { z } from 'zod'
import { CORTEX_FOLDER_NAME_MAX_LENGTH } from '../../../src/bridge/cortex/cortex-limits'
import type { CortexPlace } from '../../../src/bridge/cortex/cortex-tree'
import { type Answer, type Caller, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { cortexStore } from './cortex-store'
import { canAddTo, canWrite, type Folder, type Library } from './create-library'

const FOLDERS = '/api/desktop/cortex/folders'

const scopeSchema = z.object({ agencyClientId: z.string().nullable() })
/**
 * A union takes the first option that fits, so a body that has both `folderId` and
 * `agencyClientId` counts as a folder.
 */
export const placeSchema = z.union([z.object({ folderId: z.string() }), scopeSchema])
/**
 * Trimming comes before the length checks, so a name of spaces alone is refused, and the trimmed
 * name is what gets compared and stored.
 */
const namedSchema = z.object({ name: z.string().trim().min(1).max(CORTEX_FOLDER_NAME_MAX_LENGTH) })
const newFolderSchema = namedSchema.and(z.union([z.object({ parentFolderId: z.string() }), scopeSchema]))

type FolderAction = (folder: Folder, library: Library) => Answer

/** Finds the folder that a place stands for, if the person may add to it. */
export function addingTo(state: PlatformState, caller: Caller, place: CortexPlace, add: FolderAction): Answer {
  const library = cortexStore(state).libraryOf(caller.workspace)
  // A null client stands for the one folder of kind `company`, and a client id for the folder that
  // carries it.
  const folder =
    'folderId' in place
      ? library.folderFor(caller, place.folderId)
      : [...library.folders.values()].find(({ kind, clientId }) =>
          place.agencyClientId === null ? kind === 'company' : clientId === place.agencyClientId,
        )
  if (!folder) return refuse(404, 'not_found')
  return canAddTo(caller, folder) ? add(folder, library) : refuse(403, 'read_only')
}

export function folderRoutes(state: PlatformState): ProductRoute[] {
  function changing(request: ProductRequest, change: FolderAction): Answer {
    const library = cortexStore(state).libraryOf(request.workspace)
    const folder = library.folderFor(request, request.params.folderId)
    if (!folder) return refuse(404, 'not_found')
    // Only folders of kind `folder` can be changed. The company's and other special folders answer
    // 403 even to somebody who may write.
    return canWrite(request) && folder.kind === 'folder' ? change(folder, library) : refuse(403, 'read_only')
  }

  return [
    {
      method: 'POST',
      path: FOLDERS,
      answer: withBody(newFolderSchema, (request) => {
        const { body } = request
        // `addingTo` tells the two kinds of place apart by the key `folderId`, so the parent has
        // to be renamed to it.
        const place = 'parentFolderId' in body ? { folderId: body.parentFolderId } : body
        return addingTo(state, request, place, (parent, library) => {
          if (!library.hasRoomBelow(parent)) {
            return refuse(409, 'too_deep', { userMessage: 'Folders can’t be nested any deeper here.' })
          }
          if (isNameTaken(library, parent.id, body.name)) return nameTaken(body.name)
          const { id } = library.addFolder({ kind: 'folder', name: body.name, parentId: parent.id })
          return json({ folder: { id } }, 201)
        })
      }),
    },
    {
      method: 'PATCH',
      path: `${FOLDERS}/:folderId`,
      answer: withBody(namedSchema, (request) =>
        changing(request, (folder, library) => {
          const { name } = request.body
          // The search for a taken name also meets the folder itself, so saving an unchanged name
          // would be refused without the first condition.
          if (name !== folder.name && isNameTaken(library, folder.parentId, name)) return nameTaken(name)
          folder.name = name
          return json({ folder: { id: folder.id } })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${FOLDERS}/:folderId`,
      answer: (request) =>
        changing(request, ({ id }, library) => {
          // Refusing here keeps subfolders and documents from pointing to a folder that is gone.
          if (holdsSomething(library, id)) return refuse(409, 'not_empty', { message: 'folder is not empty' })
          library.folders.delete(id)
          return json({ deleted: true })
        }),
    },
  ]
}

function isNameTaken({ folders }: Library, parentId: string | null, name: string): boolean {
  // Only folders with the same parent compete, and the comparison is exact: “Design” and “design”
  // can stand side by side.
  return [...folders.values()].some((folder) => folder.parentId === parentId && folder.name === name)
}

function nameTaken(name: string): Answer {
  return refuse(409, 'name_taken', { userMessage: `There is already a folder called “${name}” here.` })
}

/**
 * A document counts through its own folder and through each of its placements, so a folder that
 * only shows a document from elsewhere is not empty either.
 */
function holdsSomething({ folders, documents }: Library, id: string): boolean {
  return (
    [...folders.values()].some(({ parentId }) => parentId === id) ||
    [...documents.values()].some((document) => [document, ...document.placements].some((at) => at.folderId === id))
  )
}
