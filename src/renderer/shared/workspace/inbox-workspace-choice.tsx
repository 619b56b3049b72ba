/*
 * Asks for a workspace where an inbox list can't be read without one, and explains the loss of a
 * workspace. The options and the loss come from `useWorkspaces`, while the caller passes the
 * switch in as `change`, whose progress and error show under the buttons. The note takes the same
 * `change`, so both must get the one that made the switch.
 */
import { useId } from 'react'
import { FormError } from '../fields/form-error'
import type { WorkspaceSwitch } from './use-workspace-switch'
import { useWorkspaces } from './use-workspaces'
import { WORKSPACE_COPY } from './workspace-copy'
import { WorkspaceButtons } from './workspace-question'

const CHOICE_COPY = { chooseWorkspace: 'Choose a workspace to see your inbox' }

type Props = { readonly change: WorkspaceSwitch; readonly title?: string }

/** Stands in place of a list whose read needs a workspace. */
export function InboxWorkspaceChoice({ change, title = CHOICE_COPY.chooseWorkspace }: Props) {
  const headingId = useId()
  const workspaces = useWorkspaces()
  // Until the state is ready, the title stands alone, without buttons or a loss.
  const { options, lost } = workspaces.status === 'ready' ? workspaces : { options: [], lost: undefined }
  // After a loss with one workspace left, the title and its button stay; with none left, the
  // heading changes and the advice to sign in again appears.
  const isNothingLeft = lost !== undefined && options.length === 0
  return (
    <section aria-labelledby={headingId} className="grid justify-items-center gap-4 px-6 py-12 text-center">
      <h2 id={headingId} className="text-balance type-heading">
        {isNothingLeft ? WORKSPACE_COPY.nothingLeft : title}
      </h2>
      {lost && (
        <p className="max-w-96 text-balance text-muted">
          {WORKSPACE_COPY.closed(lost.name)} {isNothingLeft && WORKSPACE_COPY.signInAgain}
        </p>
      )}
      <WorkspaceButtons options={options} change={change} />
      <p role="status" className="text-muted empty:sr-only">
        {change.changing && WORKSPACE_COPY.changing}
      </p>
      {change.error && <FormError>{change.error}</FormError>}
    </section>
  )
}

/** Says that a switch made during a recording applies from the next call. */
export function InboxWorkspaceNote({ change }: Pick<Props, 'change'>) {
  if (!change.appliesNextCall) return null
  return (
    <p role="status" className="text-muted">
      {WORKSPACE_COPY.nextCall}
    </p>
  )
}
