/*
 * Lets somebody choose a finished run of an agent and insert its output as a widget. The tab loads
 * the runs and returns early while loading, after a failure and for an empty list, so RunChoice is
 * mounted only with at least one run. RunChoice keeps the chosen run, and useAttempt keeps the
 * state of the insertion, which AttemptFooter shows and starts. After a success pending stays
 * true, so the rows remain disabled until the tab goes.
 */
import { type KeyboardEvent, useState } from 'react'
import type { AgentRunOption } from '../../../bridge/cortex/cortex-widget'
import { Button } from '../../../renderer/shared/controls/button'
import { FormError } from '../../../renderer/shared/fields/form-error'
import { nextRovingIndex } from '../../../renderer/shared/focus/next-roving-index'
import type { WidgetOutcome } from '../../editor/dialect/cortex-widgets'
import { LeadingCheck } from '../../kit/overlays/menu'
import { useAsync } from '../../runtime/query/use-async'
import { widgetDateLabel } from '../block/widget-source-line'
import * as COPY from '../widget-copy'
import { WidgetPanelFailure } from '../widget-requests'
import { AttemptFooter } from './attempt-footer'
import { useAttempt } from './use-attempt'

const MESSAGE_CLASS = 'grid min-h-32 place-content-center justify-items-center gap-2 text-center'

export type LoadAgentRuns = () => Promise<readonly AgentRunOption[]>
export type InsertAgentRun = (runId: string, options: { readonly signal: AbortSignal }) => Promise<WidgetOutcome>

type WidgetAgentOutputTabProps = { readonly loadRuns: LoadAgentRuns; readonly onInsert: InsertAgentRun }

export function WidgetAgentOutputTab({ loadRuns, onInsert }: WidgetAgentOutputTabProps) {
  const { data: runs, isLoading, error, refetch } = useAsync(loadRuns)
  if (isLoading) {
    return (
      <p role="status" className={`${MESSAGE_CLASS} text-muted`}>
        {COPY.WIDGET_AGENT_RUNS_LOADING_TEXT}
      </p>
    )
  }
  // Only the message of a WidgetPanelFailure is shown as it is. Other errors, and an empty
  // message, give the general text.
  if (!runs) {
    return (
      <div className={MESSAGE_CLASS}>
        <FormError>
          {(error instanceof WidgetPanelFailure && error.message) || COPY.WIDGET_AGENT_RUNS_LOAD_FAILED_MESSAGE}
        </FormError>
        <Button variant="secondary" size="bar" onClick={refetch}>
          {COPY.WIDGET_AGENT_RUNS_RETRY_LABEL}
        </Button>
      </div>
    )
  }
  if (runs.length === 0) {
    return (
      <div className={MESSAGE_CLASS}>
        <p className="type-heading">{COPY.WIDGET_AGENT_RUNS_EMPTY_TITLE}</p>
        <p className="text-muted">{COPY.WIDGET_AGENT_RUNS_EMPTY_BODY}</p>
      </div>
    )
  }
  return <RunChoice runs={runs} onInsert={onInsert} />
}

function RunChoice({ runs, onInsert }: { runs: readonly AgentRunOption[]; onInsert: InsertAgentRun }) {
  const [chosen, setChosen] = useState<AgentRunOption>()
  const { pending, error, setError, start } = useAttempt()
  // Before a choice the first row can be reached with Tab but isn't checked. Afterwards the chosen
  // row is the only tab stop. It is found by identity, so a choice must be an element of runs.
  const tabStop = chosen ? runs.indexOf(chosen) : 0

  function choose(run: AgentRunOption | undefined) {
    setChosen(run)
    // The last error belonged to an attempt with the earlier choice.
    setError(null)
  }

  function move(event: KeyboardEvent<HTMLElement>) {
    const next = nextRovingIndex(event.key, tabStop, runs.length)
    // Null means that the key doesn't move the choice. It then keeps its usual effect, as Tab
    // must.
    if (next === null || pending) return
    // Without this an arrow key would also scroll the list.
    event.preventDefault()
    choose(runs[next])
    // The index fits because each run has one button, in the order of runs. Focus has to follow
    // the choice, or the next key would come from a row that is no longer the tab stop. The row
    // may still have a tabIndex of -1 at this moment, which doesn't keep a script from focusing
    // it.
    event.currentTarget.querySelectorAll('button')[next]?.focus()
  }

  return (
    <>
      <div
        role="radiogroup"
        aria-label={COPY.WIDGET_AGENT_RUNS_GROUP_LABEL}
        onKeyDown={move}
        className="-mx-2 max-h-64 overflow-y-auto"
      >
        {runs.map((run, at) => (
          // biome-ignore lint/a11y/useSemanticElements: native radios would choose the first row on the first arrow key.
          <button
            key={run.id}
            type="button"
            role="radio"
            aria-checked={run === chosen}
            tabIndex={at === tabStop ? 0 : -1}
            disabled={pending}
            onClick={() => choose(run)}
            className="flex w-full items-center gap-3 rounded-control px-2 py-1.5 text-left -outline-offset-2 transition-colors duration-80 usable:hover:bg-hover unusable:opacity-60 aria-checked:bg-selected"
          >
            <span className="grid min-w-0 grow">
              <span dir="auto" data-tip-cut className="truncate type-strong">
                {run.name}
              </span>
              <span className="truncate text-secondary type-caption">
                {[run.agentLabel, widgetDateLabel(run.endedAt)].filter(Boolean).join(' · ')}
              </span>
            </span>
            <LeadingCheck visible={run === chosen} />
          </button>
        ))}
      </div>
      <AttemptFooter
        {...{ pending, error }}
        disabled={!chosen}
        onStart={() => chosen && start((signal) => onInsert(chosen.id, { signal }))}
      />
    </>
  )
}
