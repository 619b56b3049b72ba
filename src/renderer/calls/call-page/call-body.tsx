/*
 * Lays out a loaded call as two panes with a divider, the agents' results on the left and the
 * recording on the right. `useCallTranscript` links them: it yields the moments for the left pane
 * and the media ref and transcript for the right one.
 */
import { useMemo } from 'react'
import type { CallPageData } from '../../../bridge/calls/call-record'
import { AgentPane } from '../agent-pane/agent-pane'
import { RecordingCard } from '../recording/recording-card'
import { hasSelectableMinute, reviewKindsOfCall } from '../review/review-kinds'
import { type LiveView, useCallTranscript } from '../transcript/use-call-transcript'
import { PaneDivider } from './panes/pane-divider'
import { PANE_ROW_CLASS, useCallPanes } from './panes/use-call-panes'

type CallBodyProps = {
  readonly call: CallPageData
  /**
   * `CallReady` passes the polled notetaker here, whose lines can be newer than those in the
   * record.
   */
  readonly live?: LiveView
  readonly onReadCallAgain: () => void
  /** Reads the call again quietly. */
  readonly refresh: () => Promise<boolean>
}

/** What the agents made of the call, beside its recording. */
export function CallBody({ call, live, onReadCallAgain, refresh }: CallBodyProps) {
  // Recomputed only when a reread brings a new record object, not on renders caused by live lines.
  const hasMinutes = useMemo(() => hasSelectableMinute(reviewKindsOfCall(call.dto)), [call.dto])
  const { mediaRef, onPlayableChange, moments, transcript } = useCallTranscript(call.dto, hasMinutes, live)
  const { leftPaneId, attachRow, leftPaneStyle, dragging, separatorProps } = useCallPanes()
  return (
    <div ref={attachRow} className={PANE_ROW_CLASS}>
      <div id={leftPaneId} style={leftPaneStyle} className="min-w-0 shrink-0">
        <AgentPane call={call.dto} moments={moments} callsAreaOff={call.callsAreaOff} onRefresh={refresh} />
      </div>
      <PaneDivider {...{ separatorProps, dragging }} className="hidden @3xl/call-page:block" />
      <div className="min-w-0 flex-1">
        <RecordingCard {...{ call, mediaRef, onPlayableChange, onReadCallAgain, transcript }} />
      </div>
    </div>
  )
}
