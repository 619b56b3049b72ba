import type { Workspace } from '../../../bridge/account/workspace-choice'

/** Under whose sign-in and in which workspace something was begun. */
export type BegunWork = {
  /** Main takes it with each request of this work. Empty for somebody who never chooses a workspace. */
  readonly workspaceId: string
  /** Names the workspace in a message, once another one is chosen. */
  readonly workspaceName: string | null
  /** The person has signed out: nothing more may be sent, and nobody told. */
  readonly isOver: () => boolean
  /** Another workspace is chosen now. */
  readonly isElsewhere: () => boolean
}

/** Identifies one signed-in stretch. Null while nobody is signed in. */
let session: object | null = null
let chosen: Workspace | null = null

/** Call it when the person presses, and keep what it returns for as long as the work goes on. */
export function beginWork(): BegunWork {
  const begunIn = session
  const workspaceId = chosen?.id ?? ''
  return {
    workspaceId,
    workspaceName: chosen?.name ?? null,
    isOver: () => session !== begunIn,
    isElsewhere: () => (chosen?.id ?? '') !== workspaceId,
  }
}

/** The signed-in window calls it for each person. Returns the function that ends their work. */
export function startWorkSession(): () => void {
  const started = {}
  session = started
  return () => {
    if (session === started) session = null
  }
}

export function setWorkWorkspace(next: Workspace | null) {
  chosen = next
}
