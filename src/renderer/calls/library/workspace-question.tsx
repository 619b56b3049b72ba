import { Button } from '../../shared/controls/button'
import { EmptyState } from '../../shared/controls/empty-state'
import { FormError } from '../../shared/controls/form-error'
import { WorkspaceTile } from '../../shared/faces/workspace-tile'
import { CallIcon } from '../../shared/icons/call-icon'
import { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { useWorkspaces } from '../../shared/workspace/use-workspaces'
import { CALLS_COPY } from './calls-copy'

/** With more workspaces than this, the account menu's search is easier. */
const SHOWN_WORKSPACES = 5

/** Shown instead of the calls to somebody who belongs to several workspaces and hasn't chosen one. */
export function WorkspaceQuestion({ withChoices }: { withChoices: boolean }) {
  const workspaces = useWorkspaces()
  const options = workspaces.status === 'ready' ? workspaces.options : []
  const { changing, error, choose } = useWorkspaceSwitch(false)
  return (
    <EmptyState
      icon={<CallIcon name="phoneCall" />}
      title={CALLS_COPY.needsWorkspace}
      description={options.length > SHOWN_WORKSPACES ? CALLS_COPY.moreWorkspaces : CALLS_COPY.needsWorkspaceHow}
    >
      {withChoices && (
        <ul aria-label={CALLS_COPY.workspaces} className="grid w-72 max-w-full gap-2">
          {options.slice(0, SHOWN_WORKSPACES).map(({ id, name }) => (
            <li key={id} className="grid">
              <Button
                variant="secondary"
                busy={changing}
                onClick={({ currentTarget }) => {
                  currentTarget.closest<HTMLElement>('[data-calls-scroll]')?.focus() // The button is about to unmount, so focus moves to the scroll container.
                  choose(id)
                }}
              >
                <WorkspaceTile name={name} />
                <span data-tip-cut className="truncate">
                  {name}
                </span>
              </Button>
            </li>
          ))}
        </ul>
      )}
      {error && <FormError>{error}</FormError>}
    </EmptyState>
  )
}
