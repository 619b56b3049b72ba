/*
 * Gives each app area its icon, some straight from Lucide and some shared with the web page icons,
 * and draws it at `StripIcon`'s default size of 18.
 */
import { Clapperboard, Inbox, MessageSquare, Settings, Video } from 'lucide-react'
import { StripIcon } from './strip-icon'
import { PATHS as WEB_PAGE_PATHS } from './web-page-icon'

export const PATHS = {
  inbox: Inbox,
  chat: MessageSquare,
  calls: Video,
  clips: Clapperboard,
  tasks: WEB_PAGE_PATHS.tasks,
  dashboards: WEB_PAGE_PATHS.dashboards,
  cortex: WEB_PAGE_PATHS.cortex,
  settings: Settings,
}
export type AreaIconName = keyof typeof PATHS

export function AreaIcon({ area }: { area: AreaIconName }) {
  return <StripIcon icon={PATHS[area]} />
}
