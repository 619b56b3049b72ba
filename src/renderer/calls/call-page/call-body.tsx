import type { CallPageData } from '../../../bridge/calls/call-record'
import { RecordingCard } from '../recording/recording-card'
import { AgentPane } from '../summary/agent-pane'
import { type LiveView, useCallTranscript } from '../transcript/use-call-transcript'
import { PaneDivider } from './panes/pane-divider'
import { PANE_ROW_CLASS, useCallPanes } from './panes/use-call-panes'

type CallBodyProps = {
  readonly call: CallPageData
  readonly live?: LiveView
  readonly onReadCallAgain: () => void
}

/** What the agents made of the call, beside its recording. */
export function CallBody({ call, live, onReadCallAgain }: CallBodyProps) {
  const hasMinutes = false // Not on this page yet.
  const { mediaRef, onPlayableChange, transcript } = useCallTranscript(call.dto, hasMinutes, live)
  const { leftPaneId, attachRow, leftPaneStyle, dragging, separatorProps } = useCallPanes()
  return (
    <div ref={attachRow} className={PANE_ROW_CLASS}>
      <div id={leftPaneId} style={leftPaneStyle} className="min-w-0 shrink-0 @3xl/call-page:overflow-y-auto">
        <AgentPane call={call.dto} />
      </div>
      <PaneDivider {...{ separatorProps, dragging }} className="hidden @3xl/call-page:block" />
      <div className="min-w-0 flex-1">
        <RecordingCard {...{ call, mediaRef, onPlayableChange, onReadCallAgain, transcript }} />
      </div>
    </div>
  )
}
