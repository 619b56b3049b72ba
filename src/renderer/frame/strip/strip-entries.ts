import { AREAS } from '../../shared/navigation/areas'
import type { WebPageName } from '../../shared/navigation/use-open-web-page'

/** An entry that opens a page of the web app. */
export type WebEntry = { readonly page: WebPageName; readonly label: string }

const MENU_AREAS = AREAS.filter((area) => area.inMenu)
const KEPT_ON_WEB: readonly WebEntry[] = [{ page: 'agents', label: 'Agents' }]
const WEB_LINKS: readonly WebEntry[] = [
  { page: 'company', label: 'Company' },
  { page: 'marketplace', label: 'Marketplace' },
  { page: 'integrations', label: 'Integrations' },
  { page: 'forms', label: 'Forms' },
]
const WEB_ENTRIES = [...KEPT_ON_WEB, ...WEB_LINKS]

/** Areas and web pages share names, and one stored order holds both. */
const webId = ({ page }: WebEntry) => `web:${page}`

/** The strip's two lists, in their default order. */
export const SECTION_IDS = [...MENU_AREAS.map(({ id }) => id), ...KEPT_ON_WEB.map(webId)]
export const LINK_IDS = WEB_LINKS.map(webId)

export const menuAreaOf = (id: string) => MENU_AREAS.find((area) => area.id === id)
export const webEntryOf = (id: string) => WEB_ENTRIES.find((entry) => webId(entry) === id)
export const labelOf = (id: string) => (menuAreaOf(id) ?? webEntryOf(id))?.label ?? id
