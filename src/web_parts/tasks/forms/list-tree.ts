import { z } from 'zod'
import { matches, searchKey } from '../../../renderer/shared/search-text'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { queryKeys } from '../../runtime/query/query-keys'
import { useAppQuery, useAppQueryCache } from '../../runtime/query/use-app-query'
import { useWorkspaceId } from '../../runtime/query/workspace-query-provider'
import { isWorkspaceChangedRead, workspaceStampedPath } from '../../runtime/query/workspace-stamp'
import { webFetch } from '../../runtime/relay/web-fetch'

const LOCATIONS_URL = '/api/forms/locations'

const LocationsAnswerSchema = z.object({
  locations: z
    .object({
      spaceId: z.string(),
      spaceName: z.string(),
      folders: z
        .object({
          folderId: z.string(),
          folderName: z.string(),
          lists: z.object({ listId: z.string(), listName: z.string() }).array(),
        })
        .array(),
    })
    .array(),
})

/** The lists that a form can collect into, by space and folder. */
export type ListTree = z.infer<typeof LocationsAnswerSchema>['locations']

const NO_LISTS: ListTree = []

/** The desktop app has no route for this read, so there it always fails. */
export function useFormLocations() {
  const workspaceId = useWorkspaceId()
  const queryKey = queryKeys.forms.locations(workspaceId)
  const isCached = useAppQueryCache().getQueryData(queryKey) !== undefined
  const { data, error } = useAppQuery({
    queryKey,
    queryFn: () => readFormLocations(workspaceId),
    // With nothing to show, being offline must be told and not waited out.
    networkMode: isCached ? 'online' : 'always',
  })
  return {
    data: data ?? NO_LISTS,
    loaded: data !== undefined,
    isLoading: data === undefined && error === null,
    error,
    workspaceChanged: isWorkspaceChangedRead(error),
  }
}

async function readFormLocations(workspaceId: string): Promise<ListTree> {
  const response = await webFetch(workspaceStampedPath(LOCATIONS_URL, workspaceId), { cache: 'no-store' })
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  return LocationsAnswerSchema.parse(await response.json()).locations
}

/** The lists whose name matches, with the folders and spaces that hold them. */
export function filterHierarchy(tree: ListTree, query: string): ListTree {
  const key = searchKey(query)
  return key === ''
    ? tree
    : withFolders(tree, (folder) => folder.lists.filter(({ listName }) => matches(key, listName)))
}

export function scopeHierarchyToFolder(tree: ListTree, folderId: string | undefined): ListTree {
  if (folderId === undefined) return tree
  return withFolders(tree, (folder) => (folder.folderId === folderId ? folder.lists : []))
}

type Folder = ListTree[number]['folders'][number]

/** Drops the folders and spaces that are left without lists. */
function withFolders(tree: ListTree, listsOf: (folder: Folder) => Folder['lists']): ListTree {
  return tree
    .map((space) => ({
      ...space,
      folders: space.folders
        .map((folder) => ({ ...folder, lists: listsOf(folder) }))
        .filter(({ lists }) => lists.length > 0),
    }))
    .filter(({ folders }) => folders.length > 0)
}
