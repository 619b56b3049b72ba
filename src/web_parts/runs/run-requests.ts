import { z } from 'zod'
import { codeFrom } from '../runtime/failures/request-failure'
import { webFetch } from '../runtime/relay/web-fetch'
import { type AgentRun, agentRunSchema, MANUAL_SOURCE } from './agent-run'

export const RUN_IN_PROGRESS_ERROR = 'run_in_progress'

const QUERY_KEYS = ['source', 'afterRunId', 'since', 'spaceId', 'includeInFlight'] as const
const latestAnswer = z.object({ run: agentRunSchema.nullish(), inFlightRun: agentRunSchema.nullish() })

/** `status` is 0 from a dispatcher that couldn't send. `error` is the refusal's code. */
export type StartAcknowledgement = { readonly ok: boolean; readonly status: number; readonly error?: string | null }
export type RunDispatcher = (agentId: string, targetSpaceId: string | null) => Promise<StartAcknowledgement>

export type RunQuery = {
  readonly source?: string
  readonly afterRunId?: string
  readonly since?: string
  readonly spaceId?: string
  readonly includeInFlight?: true
}
/** The latest run that has ended and matches the query, and a run that is still going. */
export type LatestRuns = { readonly run: AgentRun | null; readonly inFlightRun: AgentRun | null }
export type RunFetcher = (agentId: string, query: RunQuery) => Promise<LatestRuns | AgentRun | null>

/** What came before a start: the latest run by hand or, if that couldn't be read, the time. */
export type Baseline = { readonly runId: string | null; readonly since?: string }

export class RunLatestFetchError extends Error {
  override readonly name = 'RunLatestFetchError'
  /** 404 means that the agent no longer exists. */
  readonly status: number

  constructor(status: number) {
    super(`Reading the latest run failed with status ${status}`)
    this.status = status
  }
}

export const agentApiPath = (agentId: string) => `/api/agents/${encodeURIComponent(agentId)}`

export const defaultDispatcher: RunDispatcher = async (agentId, targetSpaceId) => {
  const response = await webFetch(`${agentApiPath(agentId)}/wakeup`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ source: 'agent_admin', reason: 'manual_run', ...(targetSpaceId && { targetSpaceId }) }),
  })
  const { ok, status } = response
  return ok ? { ok, status } : { ok, status, error: await readRefusalCode(response) }
}

const readRefusalCode = async (response: Response) => codeFrom(await response.json().catch(() => null))

export const defaultFetcher: RunFetcher = async (agentId, query) => {
  const search = new URLSearchParams(QUERY_KEYS.flatMap((key) => (query[key] ? [[key, String(query[key])]] : [])))
  const response = await webFetch(`${agentApiPath(agentId)}/runs/latest${search.size > 0 ? `?${search}` : ''}`)
  if (!response.ok) throw new RunLatestFetchError(response.status)
  const { run = null, inFlightRun } = latestAnswer.parse(await response.json())
  return inFlightRun === undefined ? run : { run, inFlightRun }
}

export function decodeFetcherResult(answer: LatestRuns | AgentRun | null): LatestRuns {
  return answer && 'run' in answer ? answer : { run: answer, inFlightRun: null }
}

/** Asks for the run that a start has made. */
export function pollQuery({ runId, since }: Baseline, spaceId: string | undefined): RunQuery {
  const after = since ? { since } : runId && { afterRunId: runId }
  return { source: MANUAL_SOURCE, includeInFlight: true, ...after, ...(spaceId && { spaceId }) }
}

/** Asks for a run in flight, whoever started it. */
export function liveRunQuery(spaceId: string | undefined): RunQuery {
  return { includeInFlight: true, ...(spaceId && { spaceId }) }
}
