/*
 * Turns what was read from the workspace into option lists for the builder's pickers, and words
 * the reason to show where a list is empty. It reads nothing itself: the caller passes in agents,
 * date fields and statuses as far as they have arrived, and the result is rebuilt only when one of
 * them changes.
 */
import { useMemo } from 'react'
import type { AsyncRead } from '../../runtime/query/use-async'
import type { Choice } from '../catalogue/automation-fields'
import type { AutomationAgent, DateFields } from '../recipe/automation-requests'
import type { SourcedOptions } from '../recipe/recipe'

type Sources = {
  /** Undefined until they are read. */
  readonly agents: readonly AutomationAgent[] | undefined
  readonly agentsFailed: boolean
  readonly dateFields: Pick<AsyncRead<DateFields>, 'data' | 'error'>
  /** Null until they are read. */
  readonly statuses: readonly Choice[] | null
}

/** The choices that come from the workspace, or why there are none. */
export function useSourcedOptions({ agents, agentsFailed, dateFields, statuses }: Sources): SourcedOptions {
  const { data: fields, error } = dateFields
  return useMemo(() => {
    // Agents that are there win over a failure. An empty array counts as read, so it gives the
    // first reason and not the loading one.
    const whyNoAgents = agents
      ? 'This workspace has no agent for this yet'
      : agentsFailed
        ? "The agents couldn't be loaded. Close Automations and open it again."
        : 'The agents are still loading'
    const whyNoFields = fields
      ? 'No list here has a date field yet'
      : error
        ? "The date fields couldn't be loaded"
        : 'The date fields are still loading'
    // The reason is set even beside a full list, so it means something only when `options` is
    // empty. Two agents of which neither can dispatch give an empty list with “no agent for this
    // yet”.
    const agentsWho = (may: (agent: AutomationAgent) => boolean) => ({
      options: (agents ?? []).filter(may).map(({ id, name }) => ({ value: id, label: name })),
      unavailableReason: whyNoAgents,
    })
    return {
      triggerAgents: agentsWho(() => true),
      dispatchableAgents: agentsWho(({ canDispatch }) => canDispatch),
      assignableAgents: agentsWho(({ canAssign }) => canAssign),
      scopeDateFields: {
        options: (fields ?? []).map(({ id, name }) => ({ value: id, label: name })),
        unavailableReason: whyNoFields,
      },
      scopeStatuses: { options: statuses ?? [] },
    }
  }, [agents, agentsFailed, fields, error, statuses])
}
