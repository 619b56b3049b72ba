/*
 * Draws a web page's icon by name, at a size the caller must give. The area icons take `tasks`,
 * `dashboards` and `cortex` from this table, so those areas and their pages look the same.
 */
import { Cpu, CreditCard, House, LayoutGrid, Link2, SquareCheck, Store, Users } from 'lucide-react'
import { Brain, Sheet } from './custom-icons'
import { PATHS as SETTINGS_PATHS } from './settings-icon'
import { StripIcon } from './strip-icon'

/**
 * `company` is a house here, while the building stands for `workspace`; the knowledge base's own
 * table uses the building for `company`.
 */
export const PATHS = {
  tasks: SquareCheck,
  dashboards: LayoutGrid,
  agents: Users,
  company: House,
  cortex: Brain,
  marketplace: Store,
  integrations: Link2,
  forms: Sheet,
  billing: CreditCard,
  models: Cpu,
  // Settings pages use the icon of their row in the settings menu.
  profile: SETTINGS_PATHS.user,
  workspace: SETTINGS_PATHS.building,
  team: SETTINGS_PATHS.network,
  clients: SETTINGS_PATHS.folder,
  usage: SETTINGS_PATHS.dollar,
}
export type WebPageIconName = keyof typeof PATHS

export function WebPageIcon({ page, size }: { page: WebPageIconName; size: number }) {
  return <StripIcon icon={PATHS[page]} size={size} />
}
