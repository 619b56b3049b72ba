/*
 * Builds the actions menu of one dashboard. Ownership picks the entries: an own dashboard gets the
 * full list, a shared one just the copy for a client. Rename and delete are handed to the caller
 * for the app's dialogs, while the other entries go through `onOpenOnWeb`.
 */
import { Copy, CopyPlus, Pencil, Trash2, Users } from 'lucide-react'
import type { DashboardSummary } from '../../../bridge/dashboards/dashboards'
import { StripIcon } from '../../shared/icons/strip-icon'
import { ActionsMenu, type ActionWithIcon } from '../../shared/overlays/actions-menu'
import { MoreIcon } from '../dashboard-icons'
import { DASHBOARDS_COPY } from '../dashboards-copy'
import { DASHBOARD_MENU_COPY } from './dashboard-menu-copy'

type Act = (dashboard: DashboardSummary) => void

type DashboardMenuProps = {
  readonly dashboard: DashboardSummary
  /** The person has no second dashboard of their own. */
  readonly only: boolean
  readonly webAvailable: boolean
  readonly onRename: Act
  readonly onDelete: Act
  readonly onOpenOnWeb: Act
}

/**
 * Null alone means own. Any string, even an empty one, counts as shared.
 */
const isOwn = ({ sharedByName }: DashboardSummary) => sharedByName === null

/**
 * Ask this before showing the menu: for a shared dashboard `items` holds the copy entry without
 * looking at `copyForClient` again.
 */
export const dashboardHasMenu = (dashboard: DashboardSummary) => isOwn(dashboard) || dashboard.copyForClient

export function DashboardMenu({ dashboard, only, webAvailable, onRename, onDelete, onOpenOnWeb }: DashboardMenuProps) {
  const copy = DASHBOARD_MENU_COPY
  // Spread into each entry that the web app carries out, so they share the note, the reason for
  // being disabled and the action.
  const onWeb = {
    note: DASHBOARDS_COPY.opensWeb,
    disabledReason: webAvailable ? null : DASHBOARDS_COPY.noWebAddress,
    // The dashboard is all that is passed on, not which entry was chosen.
    onSelect: () => onOpenOnWeb(dashboard),
  }
  const copyForClient: ActionWithIcon = { label: copy.copyForClient, icon: <StripIcon icon={CopyPlus} />, ...onWeb }
  const items: readonly ActionWithIcon[] = isOwn(dashboard)
    ? [
        { label: copy.rename, icon: <StripIcon icon={Pencil} />, onSelect: () => onRename(dashboard) },
        { label: copy.duplicate, icon: <StripIcon icon={Copy} />, ...onWeb },
        ...(dashboard.copyForClient ? [copyForClient] : []),
        { label: copy.manageAccess, icon: <StripIcon icon={Users} />, ...onWeb },
        {
          label: copy.delete,
          icon: <StripIcon icon={Trash2} />,
          tone: 'danger',
          ruleAbove: true,
          disabledReason: only ? copy.onlyDashboard : null,
          onSelect: () => onDelete(dashboard),
        },
      ]
    : [copyForClient]
  return <ActionsMenu label={copy.label(dashboard.name)} icon={<MoreIcon />} items={items} />
}
