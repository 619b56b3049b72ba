/*
 * Lays out the brief parts side by side in fixed states: the update check, its outcomes, the
 * conflict notice, a mark's card and a diff. The data is made up here and most handlers do
 * nothing. Only the second check button plays something through, with a dispatcher and a fetcher
 * that share one end time.
 */
import { useState } from 'react'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../kit/web-part-root'
import { type AgentRun, MANUAL_SOURCE } from '../runs/agent-run'
import { InstructionDiffView } from './diff/instruction-diff-view'
import { BriefErrorBody, BriefHandoffBody, BriefReadyBody } from './manager/brief-run-bodies'
import { RunManagerAgentButton } from './manager/run-manager-agent-button'
import { AgentMarkPopover } from './marks/agent-mark-popover'
import { BriefConflictNotice } from './saving/brief-conflict-notice'

/**
 * Half of this, 2,000 ms, becomes `softenMs`, so that it falls within the run.
 */
const SCRIPTED_RUN_MS = 4_000
const RUN: AgentRun = { id: 'run', source: MANUAL_SOURCE, status: 'succeeded', findingsEmitted: 3 }
/**
 * The diff specimen changes row 10 alone. With two lines of context, rows 1 to 7 fold into one
 * gap, and rows 8 to 12 stay in view.
 */
const SEATS = Array.from({ length: 12 }, (_, row) => `Row ${row + 1}: 1.9 s`).join('\n')

const nothing = () => {}
/**
 * Specimens put their own props after this spread, so that theirs win.
 */
const READY = { recovery: 'none', findingsOverwritten: false, onShowUpdates: nothing, onCheckAgain: nothing } as const

export const TITLE = 'Briefs'

export function Section() {
  // State keeps the first script. A new one on each render would forget when the current run ends.
  const [script] = useState(scriptedRun)
  return (
    <WebPartRoot className="grid grid-cols-1 gap-8">
      <Specimen title="Check for updates: without an agent, and playing a run">
        <div className="flex h-36 w-full items-start justify-center gap-3">
          <RunManagerAgentButton spaceId="space" agentId={null} />
          <RunManagerAgentButton spaceId="space" agentId="agent" agentName="Brief manager" overrides={script} />
        </div>
      </Specimen>
      <Specimen title="What a check comes to">
        <div className="grid w-full grid-cols-[repeat(auto-fill,minmax(18rem,1fr))] items-start gap-6">
          <BriefReadyBody {...READY} findingsEmitted={0} />
          <BriefReadyBody {...READY} findingsEmitted={1} findingsOverwritten />
          <BriefReadyBody {...READY} findingsEmitted={3} recovery="outOfSync" />
          <BriefReadyBody {...READY} findingsEmitted={2} recovery="conflict" />
          <BriefHandoffBody onCheckAgain={nothing} isCheckingAgain={false} />
          <BriefErrorBody
            dispatchError={null}
            result={{ ...RUN, errorCategory: 'connector_source' }}
            onRetry={nothing}
          />
        </div>
      </Specimen>
      <Specimen title="The editor’s own conflict notice">
        <BriefConflictNotice isDirty onKeepMine={nothing} />
      </Specimen>
      <Specimen title="A mark’s card">
        <AgentMarkPopover
          agentName="Brief manager"
          confidence={0.8}
          sourceRefs={[{ type: 'call', value: 'Kick-off' }]}
        />
      </Specimen>
      <Specimen title="A diff with every change">
        <div className="w-full max-w-lg">
          <InstructionDiffView
            baseContent={SEATS}
            proposedContent={SEATS.replace('10: 1.9', '10: 2.4')}
            showEveryChange
          />
        </div>
      </Specimen>
    </WebPartRoot>
  )
}

/** A run that starts at once, takes a few seconds, and adds three findings. */
function scriptedRun() {
  // Until a dispatch sets the end, no time reaches it, and the fetcher gives null.
  let endsAt = Number.POSITIVE_INFINITY
  return {
    intervalMs: 500,
    softenMs: SCRIPTED_RUN_MS / 2,
    // Each dispatch sets a new end, so the run can be played again.
    async dispatcher() {
      endsAt = Date.now() + SCRIPTED_RUN_MS
      return { ok: true, status: 202 }
    },
    // Dispatched at 10,000 ms, the run is null up to 13,999 and finished from 14,000 on.
    fetcher: async () => (Date.now() >= endsAt ? RUN : null),
  }
}
