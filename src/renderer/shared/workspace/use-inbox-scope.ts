import { useKeptPages } from '../reads/kept-pages'
import { asksForWorkspace, workspaceToRead } from './use-workspaces'

export type InboxScope = {
  /** Identifies the person and the workspace, and is never empty. Null until main has sent the workspace state. */
  readonly key: string | null
  /** Empty for somebody who hasn't chosen a workspace. Only null means "don't read yet". */
  readonly workspace: string | null
  readonly canPickWorkspace: boolean
}

export const readScopeKey = (userId: string, workspace: string) => JSON.stringify([userId, workspace])

/** The scope of inbox and task reads: an answer counts only while the key it was requested under is current. */
export function useInboxScope(userId: string): InboxScope {
  const workspaces = useKeptPages()?.workspaces
  const workspace = workspaces ? workspaceToRead(workspaces) : null
  return {
    key: workspace === null ? null : readScopeKey(userId, workspace),
    workspace,
    canPickWorkspace: workspaces !== undefined && asksForWorkspace(workspaces),
  }
}
