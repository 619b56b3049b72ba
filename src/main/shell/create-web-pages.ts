/*
 * Turns a page name or a task target into an address in the web app, and opens it in the browser
 * or returns it as a link. Both ways pass through `addressOf`, which joins the path to the origin
 * and logs a warning when that gives no address. The caller then gets a `failed` answer with a
 * message instead of an error.
 */
import { pathSegment } from '../backend/api/path-segment'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import type { Log } from '../backend/logger'

export const WEB_PAGE_PATHS = {
  tasks: '/spaces',
  dashboards: '/dashboards',
  agents: '/agents',
  company: '/company',
  cortex: '/cortex',
  marketplace: '/marketplace',
  integrations: '/integrations',
  forms: '/forms',
  billing: '/settings/billing',
  models: '/settings/models',
  profile: '/settings/profile',
  workspace: '/settings/workspace',
  team: '/settings/team',
  clients: '/settings/clients',
  usage: '/settings/usage',
}
export type WebPageName = keyof typeof WEB_PAGE_PATHS

/** A task, or a place with the view that the web app shows of it. */
export type TaskTarget =
  | { readonly kind: 'task'; readonly spaceId: string; readonly listId: string | null; readonly taskId: string }
  | {
      readonly kind: 'space' | 'folder' | 'list'
      readonly spaceId: string
      readonly folderId: string | null
      readonly listId: string | null
      readonly view: string
    }

const NO_VEMRA_ADDRESS_MESSAGE = "This copy of Vemra doesn't know the web app's address."
const NO_ADDRESS = { status: 'failed', message: NO_VEMRA_ADDRESS_MESSAGE } as const

type Deps = {
  readonly vemraOrigin: string | null
  readonly openExternal: (url: string) => Promise<void>
  readonly log: Log
}

/** Links from the app into the web app. */
export function createWebPages({ vemraOrigin, openExternal, log }: Deps) {
  function addressOf(path: string | undefined, page: string) {
    // An unknown page name and an unusable origin both end as null here, so callers have one case
    // to handle.
    const url = path === undefined ? null : vemraPageLink(path, vemraOrigin)
    if (!url) log.warn('web_page.no_address', { page })
    return url
  }
  async function openAddress(url: string | null, page: string) {
    if (!url) return NO_ADDRESS
    // If the browser can't be opened, the rejection goes to the caller and nothing is logged as
    // opened.
    await openExternal(url)
    log.info('web_page.opened', { page })
    return { status: 'opened' } as const
  }
  return {
    origin: () => vemraOrigin,
    // The name can come from a page, where the type guarantees nothing at run time. `hasOwn` keeps
    // inherited names such as `toString` from counting as pages.
    open: (page: WebPageName) =>
      openAddress(addressOf(Object.hasOwn(WEB_PAGE_PATHS, page) ? WEB_PAGE_PATHS[page] : undefined, page), page),
    taskLink(target: TaskTarget) {
      const url = addressOf(taskWebPath(target), target.kind)
      return url ? ({ status: 'ok', url } as const) : NO_ADDRESS
    },
    openTask: (target: TaskTarget) => openAddress(addressOf(taskWebPath(target), target.kind), target.kind),
  }
}

/**
 * Throws when `pathSegment` refuses an id, such as `..`, so no path to another page comes out.
 */
export function taskWebPath(target: TaskTarget): string {
  const space = `/spaces/${pathSegment(target.spaceId)}`
  // Empty without a list, so that the `||` below falls back: to `/list` for a task, to the folder
  // for a place.
  const list = target.listId === null ? '' : `/lists/${pathSegment(target.listId)}`
  // Encoded as a query value: the id `t&1` becomes `t%261`. Unencoded, its `&` would start a
  // second parameter.
  if (target.kind === 'task') return `${space}${list || '/list'}?task=${encodeURIComponent(target.taskId)}`
  const folder = target.folderId === null ? '' : `/folders/${pathSegment(target.folderId)}`
  // A list takes precedence over its folder. With neither, the view follows the space directly, as
  // in `/spaces/s/brief`.
  return `${space}${list || folder}/${target.view}`
}
