import type { ReactNode } from 'react'
import type { Workspace } from '../../../bridge/account/workspace-choice'
import { Button } from '../controls/button'
import { WorkspaceTile } from '../faces/workspace-tile'
import { FormError } from '../fields/form-error'
import { EmptyState } from '../states/empty-state'
import { useWorkspaceSwitch, type WorkspaceSwitch } from './use-workspace-switch'
import { useWorkspaces } from './use-workspaces'
import { WORKSPACE_COPY } from './workspace-copy'

/** With more workspaces than this, the account menu's search is easier. */
const SHOWN_WORKSPACES = 5

const WORKSPACE_QUESTION_COPY = {
  title: 'Choose a workspace',
  how: 'You can change your workspace in the menu under your name.',
  more: 'The menu under your name lists all that you belong to.',
  workspaces: 'Your workspaces',
}

type WorkspaceQuestionProps = {
  icon: ReactNode
  /** What choosing brings: "Its calls show here." */
  shows: string
  /** False while something else on the page offers the workspaces. */
  withChoices?: boolean
}

/** Shown instead of an area's content to somebody who has to choose one of several workspaces, or one after a loss. */
export function WorkspaceQuestion({ icon, shows, withChoices = true }: WorkspaceQuestionProps) {
  const workspaces = useWorkspaces()
  const { options, lost } = workspaces.status === 'ready' ? workspaces : { options: [], lost: undefined }
  const change = useWorkspaceSwitch(false)
  const how = options.length > SHOWN_WORKSPACES ? WORKSPACE_QUESTION_COPY.more : WORKSPACE_QUESTION_COPY.how
  const why = lost ? WORKSPACE_COPY.closed(lost.name) : shows
  if (lost && options.length === 0) {
    return (
      <EmptyState icon={icon} title={WORKSPACE_COPY.nothingLeft} description={`${why} ${WORKSPACE_COPY.signInAgain}`} />
    )
  }
  return (
    <EmptyState icon={icon} title={WORKSPACE_QUESTION_COPY.title} description={`${why} ${how}`}>
      {withChoices && <WorkspaceButtons options={options.slice(0, SHOWN_WORKSPACES)} change={change} />}
      {change.error && <FormError>{change.error}</FormError>}
    </EmptyState>
  )
}

type WorkspaceButtonsProps = { options: readonly Workspace[]; change: Pick<WorkspaceSwitch, 'changing' | 'choose'> }

export function WorkspaceButtons({ options, change }: WorkspaceButtonsProps) {
  return (
    <ul aria-label={WORKSPACE_QUESTION_COPY.workspaces} className="grid w-72 max-w-full gap-2">
      {options.map(({ id, name }) => (
        <li key={id} className="grid">
          <Button
            variant="secondary"
            busy={change.changing}
            onClick={({ currentTarget }) => {
              // The button is about to unmount, so the focus moves to the nearest container that can hold it.
              currentTarget.closest<HTMLElement>('[tabindex="-1"]')?.focus()
              change.choose(id)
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
  )
}
