import type { PageLinkKind } from '../../../src/bridge/markdown/page-links'
import { cortexStore } from '../cortex/cortex-store'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { briefOf } from '../tasks/briefs/brief-store'
import { hasRole, isActive } from '../tasks/task-access'
import { type Place, spaceOf } from '../tasks/task-model'
import { taskStore } from '../tasks/task-store'

const PATH_SEPARATOR = ' / '

/** A document or a brief, as one caller finds it. */
export type LinkablePage = {
  readonly kind: PageLinkKind
  readonly id: string
  readonly slug?: string
  readonly name: string
  readonly location: string
  readonly href: string
  readonly editedAt: string
  readonly canOpen: boolean
  /** The folder of the knowledge base that takes a new page next to this one. */
  readonly folderId: string | undefined
}

/** Every page of the caller's workspace, also those that are closed to them. */
export function linkablePages(state: PlatformState, caller: Caller): LinkablePage[] {
  const library = cortexStore(state).libraryOf(caller.workspace)
  const documents = [...library.documents.values()].map((document): LinkablePage => {
    const { id, slug, title, folderId, updatedAt } = document
    const folders = library.ancestry(folderId).slice(0, 2).reverse()
    return {
      kind: 'cortex',
      id,
      slug,
      name: title,
      location: folders.map(({ name }) => name).join(PATH_SEPARATOR),
      href: `/cortex/${slug}`,
      editedAt: updatedAt,
      canOpen: library.canOpen(caller, document),
      folderId,
    }
  })

  const scopes = [...library.folders.values()].filter(({ kind }) => kind !== 'folder' && kind !== 'drive-folder')
  const { spaces, folders, lists } = taskStore(state, caller.workspace)
  const places = [...spaces, ...folders.filter(({ folderless }) => !folderless), ...lists].filter(isActive)
  const briefs = places.map((place): LinkablePage => {
    const { title, lastEditedAt } = briefOf(state, place)
    const path = pathTo(place)
    // The client's scope, else the space's, else the company's.
    const scope = scopes.findLast(({ name }) => path.includes(name)) ?? scopes[0]
    return {
      kind: `${place.kind}-brief`,
      id: place.id,
      name: title ?? place.name,
      location: place.kind === 'space' ? 'Brief' : `Brief in ${path.slice(0, -1).join(PATH_SEPARATOR)}`,
      href: `/spaces/${spaceOf(place).id}${place.kind === 'space' ? '' : `/${place.kind}s/${place.id}`}/brief`,
      editedAt: lastEditedAt ?? '',
      canOpen: hasRole(caller, place, 'viewer'),
      folderId: scope?.id,
    }
  })
  return [...documents, ...briefs]
}

/** The names from the space down to the place. */
function pathTo(place: Place): string[] {
  if (place.kind === 'space') return [place.name]
  if (place.kind === 'list') return [...pathTo(place.folder), place.name]
  return place.folderless ? [place.space.name] : [place.space.name, place.name]
}
