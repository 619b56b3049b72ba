import { isUuid } from '../../../bridge/is-uuid'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { PLACEHOLDER_ORIGIN } from '../../../web_parts/runtime/navigation/app-location'
import { folderScope, listScope, spaceScope } from '../screen/placed-scope'
import { isTab, type TabName } from '../screen/tasks-place'

/** Where an address of the web app's task pages leads. */
export type WebPlace = {
  readonly scope: TaskScope
  readonly tab: TabName
  readonly viewId: string | null
  readonly taskId: string | null
  /** What the page itself keeps in its address, without a question mark. */
  readonly pageQuery: string
}

const ADDRESS =
  /^\/spaces\/(?<spaceId>[\w-]+)(?:\/(?<kind>lists|folders)\/(?<placeId>[\w-]+))?(?:\/(?<tab>[a-z]+))?\/?$/

export function webPathOf({ spaceId, folderId, listId }: TaskScope, tab: string): string {
  const space = `/spaces/${spaceId}`
  if (listId !== null) return `${space}/lists/${listId}${tab === 'list' ? '' : `/${tab}`}`
  return folderId === null ? `${space}/${tab}` : `${space}/folders/${folderId}/${tab}`
}

/** The place as the reads of its pages take it: a list or a folder under its space. */
export function placeQueryOf({ spaceId, folderId, listId }: TaskScope): URLSearchParams {
  const query = new URLSearchParams({ spaceId })
  if (listId !== null) query.set('listId', listId)
  else if (folderId !== null) query.set('folderId', folderId)
  return query
}

/** Null for an address that leads anywhere else, or to a page that this app doesn't have. */
export function webPlaceOf(href: string): WebPlace | null {
  const url = URL.canParse(href, PLACEHOLDER_ORIGIN) ? new URL(href, PLACEHOLDER_ORIGIN) : null
  const address = url?.origin === PLACEHOLDER_ORIGIN ? ADDRESS.exec(url.pathname)?.groups : undefined
  if (!url || !address) return null
  const { spaceId = '', kind, placeId = '', tab = kind === 'lists' ? 'list' : 'overview' } = address
  if (!isTab(tab)) return null

  const { searchParams: query } = url
  const idOf = (key: string) => {
    const id = query.get(key)
    return isUuid(id) ? id : null
  }
  const listId = kind === 'lists' ? placeId : idOf('listId')
  const ownScope = kind === 'folders' ? folderScope(spaceId, placeId) : spaceScope(spaceId)
  const place = { viewId: idOf('viewId'), taskId: idOf('task') }
  for (const key of ['viewId', 'task', 'listId']) query.delete(key)
  return { scope: listId === null ? ownScope : listScope(spaceId, listId), tab, ...place, pageQuery: query.toString() }
}
