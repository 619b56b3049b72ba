import { codeFrom, RequestFailure } from '../failures/request-failure'

const WORKSPACE_CHANGED_ERROR = 'workspace_changed'

/** Names the workspace in a read's address, so that a server can refuse it once another one is chosen. */
export function workspaceStampedPath(path: string, workspaceId: string): string {
  return `${path}${path.includes('?') ? '&' : '?'}workspaceId=${encodeURIComponent(workspaceId)}`
}

/** Whether a stamped read was refused for that reason. It is no failure to log or to show. */
export function isWorkspaceChangedRead(failure: unknown): boolean {
  return (
    failure instanceof RequestFailure && failure.status === 409 && codeFrom(failure.body) === WORKSPACE_CHANGED_ERROR
  )
}
