import type { WorkspaceChoice, WorkspaceState } from '../../../bridge/account/workspace-choice'
import { offeredWorkspaces } from '../api/create-calls-requests'
import type { VemraClient } from '../api/create-vemra-client'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import type { WorkspaceChoiceStore } from './create-workspace-choice'

/** Any route would do: without a workspace, each refuses with the list of those that the person has. */
const LISTING_REQUEST = { method: 'GET', path: '/api/desktop/calls' } as const

type Deps = {
  readonly workspace: WorkspaceChoiceStore
  readonly vemra: Pick<VemraClient, 'send'> | null
  readonly log: Log
}

/**
 * To pages, a lost workspace that is on offer again isn't lost: the person was let in again. The store still remembers the
 * loss, so that nothing goes to another workspace before they choose.
 */
function stateOf({ lost, ...choice }: WorkspaceChoice): WorkspaceState {
  const isOpen = choice.options.some(({ id }) => id === lost?.id)
  return { status: 'ready', ...choice, ...(lost && !isOpen && { lost }) }
}

/** The workspace choice as pages see and change it. */
export function createWorkspaceArea({ workspace, vemra, log }: Deps) {
  let active = false
  let signIn = 0
  let lostId = workspace.lost()?.id

  /** Somebody may have joined a workspace since the last offer, or one may have a new name. */
  async function refresh() {
    const asked = signIn
    const answer = await vemra?.send(LISTING_REQUEST)
    const options = answer?.kind === 'refused' ? offeredWorkspaces(answer.body) : []
    if (asked === signIn && options.length > 0) workspace.refresh(options)
  }

  function refreshSoon() {
    refresh().catch((error) => log.warn('workspace.not_refreshed', { error: errorMessage(error) }))
  }

  // What is left to choose from may have been read hours ago.
  workspace.onChanged(({ lost }) => {
    const isNew = lost !== undefined && lost.id !== lostId
    lostId = lost?.id
    if (isNew) refreshSoon()
  })

  return {
    getState: () => stateOf(workspace.current()),
    onStateChanged: (listener: (state: WorkspaceState) => void) =>
      workspace.onChanged((choice) => listener(stateOf(choice))),
    choose: workspace.choose,
    /** The answer comes as a state, if anything has changed. */
    readAgain: refreshSoon,
    /** Called with each published state. A new token makes one, and the request may itself bring a new token. */
    setActive(signedIn: boolean) {
      if (signedIn === active) return
      active = signedIn
      signIn += 1
      if (signedIn) refreshSoon()
    },
  }
}
