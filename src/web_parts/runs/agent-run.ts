import { z } from 'zod'

/** The `source` of a run that somebody started by hand. */
export const MANUAL_SOURCE = 'manual'

export const agentRunSchema = z.object({
  id: z.string(),
  source: z.string(),
  /** "succeeded", "failed", or a state of a run in flight. */
  status: z.string(),
  finalMessage: z.string().nullish(),
  /** Changes that wait in the inbox for approval. */
  actionsStaged: z.number().optional(),
  /** Findings that the run added to a brief. */
  findingsEmitted: z.number().optional(),
  errorCategory: z.enum(['our_side', 'connector_source', 'model_gateway']).nullish().catch(null),
  /** The integration that a "connector_source" failure is about. */
  connector: z.object({ displayName: z.string(), reason: z.string() }).nullish(),
  notStartedReason: z.string().nullish(),
  /** By the server's clock. */
  startedAt: z.string().nullish(),
  /** This person may not see the run's steps. */
  contentPrivate: z.boolean().optional(),
})

export type AgentRun = Readonly<z.infer<typeof agentRunSchema>>

/** "handoff": the run outlasted the watching, and goes on in the background. "notRun": it never began. */
export type RunPhase = 'idle' | 'running' | 'runningLong' | 'handoff' | 'notRun' | 'ready' | 'error'

const MADE_UP = { id: '', source: MANUAL_SOURCE, finalMessage: null, actionsStaged: 0 }
export const FAILED_START: AgentRun = { ...MADE_UP, status: 'failed', errorCategory: 'our_side' }
export const AGENT_MISSING: AgentRun = {
  ...MADE_UP,
  status: 'succeeded',
  errorCategory: null,
  notStartedReason: 'agent_missing',
}

/** An ending that we don't know, such as a cancelled run, is never shown as a success. */
export function terminalPhaseFor({ notStartedReason, status }: AgentRun): RunPhase {
  if (notStartedReason) return 'notRun'
  return status === 'succeeded' ? 'ready' : 'error'
}
