import { vemraPageLink } from '../backend/links/vemra-page-link'

/** The tree's route. Every other route of the knowledge base lies under it. */
export const BASE = '/api/desktop/cortex'
/** The knowledge base in the web app. */
export const WEB_PATH = '/cortex'

export const documentRoute = (slug: string) => `${BASE}/documents/${encodeURIComponent(slug)}`
export const folderRoute = (folderId: string) => `${BASE}/folders/${encodeURIComponent(folderId)}`

/** The whole address of a path of the web app, opening in the given workspace. Null where it would lead elsewhere. */
export function webLinkOf(path: string, origin: string | null, workspaceId: string | null): string | null {
  const isLocalPath = /^\/(?![/\\])/.test(path)
  const link = isLocalPath ? vemraPageLink(path, origin) : null
  if (link === null || !workspaceId) return link
  const url = new URL(link)
  url.searchParams.set('workspace', workspaceId)
  return url.href
}

/** An outside document's address, if it may be opened. */
export function driveLink(address: string): string | null {
  if (!URL.canParse(address)) return null
  const { protocol, username, password, href } = new URL(address)
  return protocol === 'https:' && !username && !password ? href : null
}
