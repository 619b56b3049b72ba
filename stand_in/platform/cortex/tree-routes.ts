/*
 * Answers one request with the whole tree of folders and documents that the caller may see.
 * `treeOf` first narrows the folders to the visible ones and sorts the documents that can be
 * opened into them, then builds nodes from the top folders downwards. Every folder node is made
 * after its children, because its count and its time of last change are summed up from theirs.
 * Nothing is stored between requests.
 */
import { callStore } from '../calls/call-store'
import { type Caller, json, type ProductRoute } from '../route'
import type { PlatformState } from '../state'
import { cortexStore } from './cortex-store'
import { canAddTo, type Folder, type Library, publicFolderId, type StoredDocument } from './create-library'
import { fileKindOf } from './document-answer'

type Node = {
  readonly key: string
  readonly name: string
  readonly count?: number
  readonly countUnit?: string
  readonly updatedAt?: string | null
  readonly [field: string]: unknown
}
/**
 * `placementId` is null where the document lies in its own folder, and names the placement where
 * another folder shows it too.
 */
type Placed = { readonly document: StoredDocument; readonly placementId: string | null }

export function treeRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: '/api/desktop/cortex',
      answer(caller) {
        const nodes = treeOf(state, cortexStore(state).libraryOf(caller.workspace), caller)
        return json({ nodes, truncated: false, canManageMemory: caller.role === 'owner' || caller.role === 'admin' })
      },
    },
  ]
}

function treeOf(state: PlatformState, library: Library, caller: Caller): Node[] {
  const folders = [...library.folders.values()].filter(({ id }) => library.canSee(caller, id))
  // Starts with an empty list for each visible folder and no others. The `?.push` below then
  // silently skips places in folders that the caller can't see, while a placement in a visible one
  // still appears.
  const placedIn = new Map<string, Placed[]>(folders.map(({ id }) => [id, []]))
  for (const document of library.documents.values()) {
    if (!library.canOpen(caller, document)) continue
    placedIn.get(document.folderId)?.push({ document, placementId: null })
    for (const { id, folderId } of document.placements) placedIn.get(folderId)?.push({ document, placementId: id })
  }

  function folderNode(folder: Folder): Node {
    // Subfolders are reached through their parent only, so one whose parent is hidden stays out of
    // the tree even if the caller could see it.
    const subfolders = folders.filter(({ parentId }) => parentId === folder.id).map(folderNode)
    // The same document counts once for each place. With two documents here and subfolders that
    // count 3 and 1, the folder's `count` is 6; fixed nodes such as calls add nothing to it.
    const documents = (placedIn.get(folder.id) ?? []).map((placed) => documentNode(library, placed))
    // Every kind besides the two ordinary folders is a scope, and its real kind moves to
    // `scopeKind`.
    const isScope = folder.kind !== 'folder' && folder.kind !== 'drive-folder'
    const canAdd = canAddTo(caller, folder)
    // Can be null, and a folder without a public id takes no moves even where documents can be
    // added.
    const folderId = publicFolderId(folder)
    // `?? []` drops nodes without a time. The latest is found by sorting text, which works while
    // all times share one ISO format; an empty folder gets null.
    const editTimes = [...subfolders, ...documents].flatMap(({ updatedAt }) => updatedAt ?? [])
    return {
      key: `${folder.kind}:${folder.id}`,
      kind: isScope ? 'scope' : folder.kind,
      scopeKind: isScope ? folder.kind : null,
      name: folder.name,
      opens: 'container',
      folderId,
      agencyClientId: folder.clientId ?? null,
      canAdd,
      canAddSubfolder: canAdd && library.hasRoomBelow(folder),
      canReceiveMove: canAdd && folderId !== null,
      count: subfolders.reduce((sum, { count = 0 }) => sum + count, documents.length),
      updatedAt: editTimes.sort().at(-1) ?? null,
      children: [...subfolders, ...fixedNodes(state, folder), ...documents],
    }
  }
  return folders.filter(({ parentId }) => parentId === null).map(folderNode)
}

function documentNode(library: Library, { document, placementId }: Placed): Node {
  const { id, title, source, slug, updatedAt } = document
  const folder = library.folders.get(document.folderId)
  const node = { key: `document:${id}`, kind: 'document', name: title, fileKind: fileKindOf(document), updatedAt }
  // Both conditions count: a link that lies in an ordinary folder still opens as a document. The
  // test looks at the document's own folder, not at the one that shows it.
  if (folder?.kind === 'drive-folder' && source.kind === 'link') {
    return { ...node, opens: 'link', externalUrl: source.url }
  }
  const copyPlace = placementId && { placementId }
  return { ...node, opens: 'document', slug, placementFolderId: publicFolderId(folder), copyPlace }
}

/** What a scope shows besides its documents. */
function fixedNodes(state: PlatformState, { id, kind, clientId }: Folder): Node[] {
  if (kind === 'company') {
    return [
      { key: `memory:${id}`, kind: 'memory', name: 'Agent memory', opens: 'web' },
      { key: `brand-kit:${id}`, kind: 'brand-kit', name: 'Brand Kit', opens: 'web' },
      { key: `agents:${id}`, kind: 'sublink', name: 'Agents', opens: 'web', webPath: '/agents' },
    ]
  }
  // Only clients and the company have fixed nodes; other folders get none.
  if (kind !== 'client') return []
  // Counts the calls of this client over the whole call store, whoever is asking.
  const count = callStore(state)
    .all()
    .filter((call) => call.client?.id === clientId).length
  return [{ key: `calls:${id}`, kind: 'folder', name: 'Calls', opens: 'calls', count, countUnit: 'calls' }]
}
