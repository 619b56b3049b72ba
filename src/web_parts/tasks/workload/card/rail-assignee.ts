/*
 * Turns the two ids of an assignee into a name, a picture and whether it is an agent.
 */
import type { AssigneePatch } from '../../../field-cells/assignee-picker'
import { type PersonOption, railAgentImageUrl } from '../../../field-cells/person-picker'
import { UNASSIGNED_LABEL } from '../../../field-cells/task-assignee-cell'

/** Somebody who isn't listed is named by the beginning of their id. */
export function resolveRailAssignee(
  { assigneeUserId, assigneeAgentId }: AssigneePatch,
  users: readonly PersonOption[],
  agents: readonly PersonOption[],
) {
  const short = (id: string) => id.slice(0, 8)
  // An agent wins if both ids are set. An unlisted agent 'a1b2c3d4e5' becomes "Agent a1b2c3d4".
  if (assigneeAgentId) {
    const agent = agents.find(({ id }) => id === assigneeAgentId) ?? {
      id: assigneeAgentId,
      label: `Agent ${short(assigneeAgentId)}`,
    }
    return { label: agent.label, isAgent: true, imageUrl: railAgentImageUrl(agent) }
  }
  // Reached without an agent, so no user means nobody.
  if (!assigneeUserId) return { label: UNASSIGNED_LABEL, isAgent: false, imageUrl: null }
  const user = users.find(({ id }) => id === assigneeUserId)
  return { label: user?.label ?? `User ${short(assigneeUserId)}`, isAgent: false, imageUrl: user?.avatarUrl ?? null }
}
