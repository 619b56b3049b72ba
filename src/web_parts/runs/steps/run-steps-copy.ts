// A run's steps are kept as one copy in the workspace's query cache. Every read asks only for what follows the copy's
// last step, and is merged into the copy as it is when the answer arrives, so no read undoes another.
import { z } from 'zod'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure } from '../../runtime/failures/request-failure'
import type { AppQueryCache } from '../../runtime/query/create-app-query-cache'
import { queryKeys } from '../../runtime/query/query-keys'
import { webFetch } from '../../runtime/relay/web-fetch'
import { agentApiPath } from '../run-requests'
import { mergeRunSteps, type RunEvent, runEventSchema } from './run-event'

const pageAnswer = z.object({ events: runEventSchema.array().catch([]), nextCursor: z.number().nullable().catch(null) })

/** One page of steps, or the kept copy. With a cursor, more steps wait after that id. */
export type StepsPage = { readonly events: readonly RunEvent[]; readonly nextCursor: number | null }
export type StepsReader = typeof fetchEventsPage

export async function fetchEventsPage(agentId: string, runId: string, afterId?: number): Promise<StepsPage> {
  const query = afterId === undefined ? '' : `?afterId=${afterId}`
  try {
    const response = await webFetch(`${agentApiPath(agentId)}/runs/${encodeURIComponent(runId)}/events${query}`)
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    return pageAnswer.parse(await response.json())
  } catch (error) {
    reportFailure(error, { context: 'agents.run_events' })
    throw error
  }
}

export const runStepsKey = ({ workspaceId }: AppQueryCache, runId: string) => queryKeys.runs.steps(workspaceId, runId)

export const keptSteps = (cache: AppQueryCache, runId: string) =>
  cache.getQueryData<StepsPage>(runStepsKey(cache, runId))

export const lastRunStepId = (copy: StepsPage | undefined) => copy?.events.at(-1)?.id

/** The query function of the copy. */
export function readRunSteps(cache: AppQueryCache, agentId: string, runId: string) {
  return async (): Promise<StepsPage> => {
    const afterId = lastRunStepId(keptSteps(cache, runId))
    const page = await fetchEventsPage(agentId, runId, afterId)
    const copy = keptSteps(cache, runId)
    return copy ? withPage(copy, afterId, page) : page
  }
}

/** Stores a read, which dates the copy even if it found nothing. A page that continues a copy that is gone is dropped. */
export function writeRead(cache: AppQueryCache, runId: string, afterId: number | undefined, page: StepsPage): void {
  const copy = keptSteps(cache, runId)
  if (!copy && afterId !== undefined) return
  cache.setQueryData(runStepsKey(cache, runId), copy ? withPage(copy, afterId, page) : page)
}

function withPage(copy: StepsPage, afterId: number | undefined, page: StepsPage): StepsPage {
  const events = mergeRunSteps(copy.events, page.events)
  const nextCursor = cursorAfterRead(copy, afterId, page)
  return events === copy.events && nextCursor === copy.nextCursor ? copy : { events, nextCursor }
}

/** A read that ends before the copy's last step knows nothing about what follows that. */
function cursorAfterRead(copy: StepsPage, afterId: number | undefined, page: StepsPage): number | null {
  const readUntil = lastRunStepId(page) ?? afterId ?? Number.NEGATIVE_INFINITY
  return readUntil < (lastRunStepId(copy) ?? readUntil) ? copy.nextCursor : page.nextCursor
}
