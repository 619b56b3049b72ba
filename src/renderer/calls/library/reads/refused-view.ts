import { asksForWorkspace, type WorkspacesView } from '../../../shared/workspace/use-workspaces'

/** What a tab of the library shows for an answer other than "ok". "hidden": the platform doesn't have the feature. */
export function refusedView(status: string, workspaces: WorkspacesView): 'failed' | 'needs-workspace' | 'hidden' {
  switch (status) {
    case 'needs-workspace':
    case 'forbidden':
    case 'workspace-archived':
      return asksForWorkspace(workspaces) ? 'needs-workspace' : 'failed'
    case 'not-found':
    case 'not-configured':
    case 'signed-out':
      return 'hidden'
    default:
      return 'failed'
  }
}
