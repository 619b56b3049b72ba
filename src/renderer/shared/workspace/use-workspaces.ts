import { workspaceArea } from '../reads/state-areas'
import { useRemoteState } from '../reads/use-remote-state'

/** The available workspaces and the chosen one, from main. */
export const useWorkspaces = () => useRemoteState(workspaceArea)

export type WorkspacesView = ReturnType<typeof useWorkspaces>

/** The id of the chosen workspace; null while none is known, and for somebody who has only one. */
export const appWorkspaceOf = (view: WorkspacesView) => (view.status === 'ready' ? (view.chosen?.id ?? null) : null)

/** Whether a screen without a workspace asks for one. After a loss with no other on offer, the question says what to do. */
export const asksForWorkspace = (view: WorkspacesView) =>
  view.status === 'ready' && (view.options.length > 0 || view.lost !== undefined)

/** Somebody with one workspace never chooses: the platform knows which one it is. */
const UNCHOSEN = ''

/** The workspace that screens read and cache for: null until main's state arrives, empty while none is chosen. */
export const workspaceToRead = (view: WorkspacesView) =>
  view.status === 'ready' ? (appWorkspaceOf(view) ?? UNCHOSEN) : null
