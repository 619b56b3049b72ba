/*
 * Puts the page together from the two lists, tasks above schedules. With no tasks the upper list
 * draws nothing, and the heading over the schedules is dropped too, since there is nothing left to
 * tell them apart from.
 */
import { WebPageFrame } from '../web-page-frame'
import type { RecurringRead } from './recurring-read'
import { RecurringTasksList } from './recurring-tasks-list'
import { RecurringWorkspaceTasksList } from './recurring-workspace-tasks-list'

/**
 * Names the schedules' table even when the heading isn't shown.
 */
const RECURRING_AGENT_SCHEDULES = 'Agent schedules'

/** The workspace's repeating tasks, and the schedules of its agents. */
export function WebRecurring({
  workspaceTasks,
  agentSchedules,
  workspaceId,
}: RecurringRead & { readonly workspaceId: string }) {
  return (
    <WebPageFrame workspaceId={workspaceId}>
      <div className="mx-auto grid max-w-240 gap-8 px-4 py-6 sm:px-8">
        <RecurringWorkspaceTasksList items={workspaceTasks} />
        <section className="grid gap-3">
          {workspaceTasks.length > 0 && <h2 className="type-heading">{RECURRING_AGENT_SCHEDULES}</h2>}
          <RecurringTasksList items={agentSchedules} label={RECURRING_AGENT_SCHEDULES} />
        </section>
      </div>
    </WebPageFrame>
  )
}
