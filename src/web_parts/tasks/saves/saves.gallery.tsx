/*
 * Shows the question about blocked tasks and a small working list, for looking at by hand. The
 * question's buttons build their prompt with the same function as the real check, but from fixed
 * titles and counts, so no blockers are read. The list keeps its rows in local state and hands
 * them to the same hook that task lists use, so a move or an add shows at once and then returns
 * when its request fails.
 */
import { useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import type { StatusColumn } from '../../field-cells/status-vocabulary'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { useToast } from '../../kit/overlays/toasts'
import { WebPageFrame } from '../web-page-frame'
import { blockedCompletionPrompt } from './blocked-completion'
import { type IssueRow, issueRowSchema } from './issue-row'
import { useXeluListMutations } from './use-xelu-list-mutations'

const STATUSES: readonly StatusColumn[] = [
  { key: 'open', label: 'To do', color: '' },
  { key: 'done', label: 'Done', color: '' },
]
/**
 * Four titles, one more than a question names, so that the prompt ends with "and 1 more". They
 * also serve as the titles of the example list.
 */
const BLOCKERS = ['Measure the hall', 'Book the orchestra', 'Agree on the height', 'Order the fabric']

export const TITLE = 'Saves of tasks'

/** What no page of the app shows: the question about blockers, and the moves and adds of a list. */
export function Section() {
  return (
    <WebPageFrame workspaceId="gallery">
      <div className="grid gap-6">
        <Specimen title="Completing what still waits for others">
          <Question label="Complete the task" blockedCount={1} totalCount={1} />
          <Question label="Complete three tasks" blockedCount={2} totalCount={3} />
        </Specimen>
        <Specimen title="Moves and adds, which this window can’t send: they come back">
          <ExampleList />
        </Specimen>
      </div>
    </WebPageFrame>
  )
}

type QuestionProps = { readonly label: string; readonly blockedCount: number; readonly totalCount: number }

function Question({ label, ...counts }: QuestionProps) {
  const confirm = useConfirm()
  const prompt = blockedCompletionPrompt({ ...counts, blockerTitles: BLOCKERS })
  // The answer is dropped, since there is no task to complete.
  return (
    <FoundationButton onClick={() => void confirm({ ...prompt, confirmLabel: 'Complete' })}>{label}</FoundationButton>
  )
}

function ExampleList() {
  const { showToast } = useToast()
  // The schema fills in what isn't given, such as a position of 0 and empty custom fields.
  const [tasks, setTasks] = useState<readonly IssueRow[]>(() =>
    BLOCKERS.map((title, at) => issueRowSchema.parse({ id: `task-${at}`, title, status: 'open', listId: 'list' })),
  )
  // None of the callbacks for counts are given, so the hook skips counting.
  const { onXeluRowReorder, createTask } = useXeluListMutations({
    ...{ tasks, setTasks, showToast, listId: 'list', statusColumns: STATUSES },
  })
  // Read at each render, so a second press moves the row that is first by then. It is undefined
  // for an empty list, which the button checks.
  const first = tasks[0]
  return (
    <div className="grid gap-2">
      <ul className="list-disc pl-5">
        {tasks.map(({ id, title }) => (
          <li key={id}>{title}</li>
        ))}
      </ul>
      <div className="flex gap-2">
        <FoundationButton onClick={() => first && onXeluRowReorder(first.id, { kind: 'append', status: 'open' })}>
          Move the first to the end
        </FoundationButton>
        <FoundationButton onClick={() => void createTask('open', 'Tune the organ')}>Add one</FoundationButton>
      </div>
    </div>
  )
}
