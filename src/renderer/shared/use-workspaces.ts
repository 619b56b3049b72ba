import type { DesktopApi } from '../../bridge/contract'
import { useRemoteState } from './use-remote-state'

const workspaceArea = (bridge: DesktopApi) => bridge.workspace

/** The workspaces on offer and the chosen one, as main keeps them. */
export const useWorkspaces = () => useRemoteState(workspaceArea)

export type WorkspacesView = ReturnType<typeof useWorkspaces>

/** The id of the chosen workspace; null while none is known. */
export const appWorkspaceOf = (view: WorkspacesView) => (view.status === 'ready' ? (view.chosen?.id ?? null) : null)
