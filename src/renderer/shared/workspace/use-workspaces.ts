import type { DesktopApi } from '../../../bridge/contract'
import { useRemoteState } from '../reads/use-remote-state'

const workspaceArea = (bridge: DesktopApi) => bridge.workspace

/** The workspaces on offer and the chosen one, as main keeps them. */
export const useWorkspaces = () => useRemoteState(workspaceArea)

export type WorkspacesView = ReturnType<typeof useWorkspaces>

/** The id of the chosen workspace; null while none is known, and for somebody who has only one. */
export const appWorkspaceOf = (view: WorkspacesView) => (view.status === 'ready' ? (view.chosen?.id ?? null) : null)

/** Somebody with one workspace never chooses: the platform knows which one it is. */
const UNCHOSEN = ''

/** What a screen reads and keeps its answers for; null until main has told. Before a choice it reads all the same. */
export const workspaceToRead = (view: WorkspacesView) =>
  view.status === 'ready' ? (appWorkspaceOf(view) ?? UNCHOSEN) : null
