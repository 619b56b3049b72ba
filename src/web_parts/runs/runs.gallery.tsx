/*
 * Draws the run card and the step list in a range of sample states, taken from two tables. A card
 * sample holds just the fields that set it apart and is laid over the idle state from one hook
 * call, while a step sample is a full set of props whose events are built as the module loads.
 * Each entry's name becomes its React key, and the order of the entries is the order on the page.
 */
import type { ComponentProps } from 'react'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import type { AgentRun } from './agent-run'
import { sampleSteps, toolSteps } from './sample-steps'
import { type AgentRunResult, useAgentRunResult } from './use-agent-run-result'
import { ActivityRunResult } from './views/activity-run-result'
import { RunProgress } from './views/run-progress'

const GRID_CLASS = 'grid w-full grid-cols-[repeat(auto-fill,minmax(20rem,1fr))] items-start gap-4'

/**
 * The status follows the phase, so a "notRun" sample gets "succeeded", just as AGENT_MISSING does:
 * there the reason decides the phase, not the status. Fields in `run` come last and win.
 */
const ended = (phase: AgentRunResult['phase'], run: Partial<AgentRun>) => ({
  phase,
  result: { id: 'run', source: 'manual', status: phase === 'error' ? 'failed' : 'succeeded', ...run },
})

const CARDS: Readonly<Record<string, Partial<AgentRunResult>>> = {
  running: { phase: 'running', elapsedMs: 8_000 },
  queued: { phase: 'running', isQueued: true },
  longAndPrivate: { phase: 'runningLong', elapsedMs: 125_000, liveRunContentPrivate: true },
  handoff: { phase: 'handoff' },
  staged: ended('ready', { actionsStaged: 2 }),
  message: ended('ready', { finalMessage: 'Read 14 tasks.\nNothing is overdue.' }),
  noOutput: ended('ready', {}),
  inProgress: { phase: 'notRun', runInProgress: true },
  noCredits: ended('notRun', { notStartedReason: 'out_of_credits' }),
  noAgent: ended('notRun', { notStartedReason: 'agent_missing' }),
  ourSide: ended('error', { errorCategory: 'our_side' }),
  model: ended('error', { errorCategory: 'model_gateway', actionsStaged: 1 }),
  connector: ended('error', {
    errorCategory: 'connector_source',
    connector: { displayName: 'the calendar', reason: 'connection_broken' },
  }),
}

/**
 * Nine steps, since each tool gives a call and a result, so a step appended to them gets id 10.
 * `as const` keeps the pairs as tuples; widened to arrays, they wouldn't fit what sampleSteps
 * takes.
 */
const WORK = [
  'run_start',
  ...toolSteps('search_calls'),
  ...toolSteps('list_open_tasks'),
  ['step_skipped', { displayName: 'Research' }],
  ['error', { overflow: true, dropped: 12 }],
  ...toolSteps('update_brief'),
] as const

const STEP_LISTS: Readonly<Record<string, ComponentProps<typeof RunProgress>>> = {
  loading: { status: 'running', events: [], isLoading: true },
  waiting: { status: 'running', events: [] },
  running: { status: 'running', events: sampleSteps(...WORK, ['model_call', { phase: 'start' }]) },
  counted: { status: 'running', events: sampleSteps(...WORK), totalSteps: 8 },
  succeeded: { status: 'succeeded', events: sampleSteps(...WORK, 'run_end') },
  failed: { status: 'failed', events: sampleSteps(...WORK, 'error', ['run_end', { status: 'failed' }]) },
}

export const TITLE = 'Agent runs'

export function Section() {
  // Supplies whatever a card sample leaves out. The sample is spread after it, so its own fields
  // win.
  const idle = useAgentRunResult({ agentId: 'sample' })
  return (
    <div className="grid grid-cols-1 gap-8">
      <Specimen title="The run card">
        <div className={GRID_CLASS}>
          {Object.entries(CARDS).map(([name, state]) => (
            <ActivityRunResult key={name} state={{ ...idle, ...state }} />
          ))}
        </div>
      </Specimen>
      <Specimen title="The step list">
        <div className={GRID_CLASS}>
          {Object.entries(STEP_LISTS).map(([name, list]) => (
            <RunProgress key={name} {...list} />
          ))}
        </div>
      </Specimen>
    </div>
  )
}
