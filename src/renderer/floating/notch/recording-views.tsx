// The notch during a recording: compact on the ears, or open with the last lines and the controls.

import { callAppLabel, callName, givenTitle } from '../../../bridge/recorder/call-name'
import { lastLinesOf, speakersOf } from '../../../bridge/recorder/live-call'
import { pauseLabel, RECORDING_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecordingState } from '../../../bridge/recorder/recorder-state'
import { formatClock } from '../../../bridge/time/format-clock'
import { isFirstClick } from '../../shared/controls/is-first-click'
import { cx } from '../../shared/cx'
import { useEscapeCloses } from '../../shared/layout/use-escape-closes'
import { NOTCH_ICON_BUTTON, NOTCH_STOP_BUTTON } from '../../shared/notch/notch-buttons'
import { NotchError, NotchIcon, NotchTile, RecordingDot, Wave } from '../../shared/notch/notch-pieces'
import { useElapsedSeconds } from '../../shared/recorder/use-elapsed-seconds'
import type { LiveState } from '../../shared/recorder/use-live-call'
import { usePauseRecording, useStopRecording } from '../../shared/recorder/use-recording-actions'
import { useOpenVemra, useShowLiveCall } from '../window-requests'
import { NOTCH_COPY } from './notch-copy'
import { BODY, EARS, FAINT, TileRow, Title } from './notch-layout'
import type { OpenedBy } from './use-notch-view'

/**
 * speakersLine uses this both to cut the list and to count the rest, so the two agree: five
 * speakers give three names and more(2).
 */
const SPEAKERS_NAMED = 3

/**
 * Shared by CompactView and Timer, so a paused clock has the same colour in both views.
 */
const clockClass = (paused: boolean) => cx('tabular-nums', paused ? 'text-notch-paused' : 'text-notch-record')

/**
 * The whole view is a single button. A click made with Enter or Space has a `detail` of 0 and is
 * passed on as 'keyboard', while a mouse click counts from 1 and is passed on as 'pointer'. The
 * difference matters later: a view opened by keyboard gets the focus and doesn't shrink when the
 * pointer leaves.
 */
export function CompactView({ recording, onOpen }: { recording: RecordingState; onOpen: (by: OpenedBy) => void }) {
  const { meeting, paused, startedAt } = recording
  const clock = formatClock(useElapsedSeconds(startedAt))
  // Both entries are functions that take the clock and the app's label, so the spoken name carries
  // the same time as the visible text.
  const labelOf = paused ? NOTCH_COPY.openPausedRecording : NOTCH_COPY.openRecording
  return (
    <button
      type="button"
      aria-label={labelOf(clock, callAppLabel(meeting))}
      onClick={({ detail: clickCount }) => onOpen(clickCount === 0 ? 'keyboard' : 'pointer')}
      className={EARS}
    >
      <NotchTile size="ear" app={meeting.app} dot paused={paused} />
      <span className="flex items-center gap-1.5">
        <Wave bars={3} paused={paused} />
        <span className={clockClass(paused)}>{clock}</span>
      </span>
    </button>
  )
}

type OpenViewProps = { recording: RecordingState; live: LiveState; onShrink: () => void }

/**
 * The four actions come from hooks, and each brings its own error. Escape calls the same onShrink
 * that the caller supplies, so this component never decides by itself which view comes next.
 */
export function OpenView({ recording, live, onShrink }: OpenViewProps) {
  const { meeting, paused } = recording
  const stop = useStopRecording()
  const pause = usePauseRecording()
  const liveCall = useShowLiveCall()
  const openVemra = useOpenVemra()
  useEscapeCloses(onShrink)
  // True as soon as this view has asked for the stop, and also when the recorder's state reports
  // one that was started elsewhere.
  const stopping = stop.stopping || recording.stopping
  // There is room for one message. If several actions have failed, the first in this order wins,
  // so a failed stop hides a failed pause.
  const error = stop.error ?? pause.error ?? liveCall.error ?? openVemra.error
  // Kept in a variable because it serves as condition, text and tooltip. An empty result leaves
  // the title alone in the row.
  const line = subLine(recording, live)

  // While the recording stops, pause and stop are both blocked, but the middle button still works.
  // `pause.toggle` gets the `paused` value that was drawn, so the press does what its label said.
  return (
    <div className={BODY}>
      <TileRow app={meeting.app} size="large" end={<Timer recording={recording} />}>
        {line && (
          <p dir="auto" title={line} className={cx(FAINT, 'truncate')}>
            {line}
          </p>
        )}
        <Title>{callName(meeting)}</Title>
      </TileRow>
      <LiveLines recording={recording} live={live} />
      {error && <NotchError>{error}</NotchError>}
      <div className="flex gap-2">
        <Control
          icon={paused ? 'play' : 'pause'}
          label={pauseLabel(paused, pause.busy)}
          blocked={stopping || pause.busy}
          onPress={() => pause.toggle(paused)}
        />
        {recording.live ? (
          <Control icon="open" label={NOTCH_COPY.seeTranscript} onPress={liveCall.onShow} />
        ) : (
          <Control icon="open" label={openVemra.label} onPress={openVemra.onOpen} />
        )}
        <Control
          icon="stop"
          label={stopping ? RECORDING_COPY.stopping : RECORDING_COPY.stop}
          blocked={stopping}
          onPress={stop.stop}
        />
      </div>
    </div>
  )
}

/** Who has spoken. Until somebody has, the app, unless the call is named after it. */
function subLine({ meeting }: RecordingState, live: LiveState): string | null {
  // speakersLine gives null rather than an empty string when there is nobody to name, and `??`
  // relies on that to move on to the app.
  return speakersLine(live, meeting.id) ?? (givenTitle(meeting) && callAppLabel(meeting))
}

function speakersLine(live: LiveState, meetingId: string): string | null {
  // The live state can belong to another meeting. Without the id check, its speakers would appear
  // above this call's title.
  if (live.status !== 'ready' || live.live?.meetingId !== meetingId) return null
  const speakers = speakersOf(live.live.transcript)
  const named = speakers.slice(0, SPEAKERS_NAMED).join(', ')
  // Zero or negative when everybody fits: one speaker gives -2, three give 0, and both take the
  // branch without a count.
  const others = speakers.length - SPEAKERS_NAMED
  return others > 0 ? `${named} ${NOTCH_COPY.more(others)}` : named || null
}

/**
 * The elapsed time is read here and not in OpenView, so an update from that hook renders this
 * block again and leaves the transcript lines alone.
 */
function Timer({ recording: { startedAt, paused } }: { recording: RecordingState }) {
  return (
    <div className="grid justify-items-end gap-1">
      <p role="timer" className={cx('flex items-center gap-1.5 font-semibold', clockClass(paused))}>
        <RecordingDot paused={paused} />
        {formatClock(useElapsedSeconds(startedAt))}
      </p>
      <Wave bars={16} paused={paused} />
    </div>
  )
}

function LiveLines({ recording, live }: { recording: RecordingState; live: LiveState }) {
  const lines = live.status === 'ready' ? lastLinesOf(live.live, recording.meeting.id) : []
  // Both branches have the same minimum height. The open notch is as high as its content, so it
  // would otherwise jump when the first line arrives.
  if (lines.length === 0) return <div className="min-h-16">{emptyLine(recording, live)}</div>
  // With the line's id as key, a line whose text is still changing keeps its element, and only a
  // newly added last line plays the entrance.
  return (
    <div role="log" aria-label={NOTCH_COPY.liveLabel} className="min-h-16 text-[0.8125rem]">
      {lines.map((line) => (
        <p
          key={line.id}
          dir="auto"
          aria-busy={!line.final} // A screen reader waits for the whole line.
          className="truncate text-notch-old-line last:text-notch-new-line motion-safe:last:notch-line-in"
        >
          <strong className="font-semibold text-notch-text">{line.speaker}</strong> {line.text}
        </p>
      ))}
    </div>
  )
}

/**
 * The order matters: a recording without live text says so first, whatever the live state reports.
 * After that come failure, loading and, for a ready state with no lines, waiting.
 */
function emptyLine(recording: RecordingState, live: LiveState) {
  if (!recording.live) return <p className={FAINT}>{NOTCH_COPY.noLive}</p>
  if (live.status === 'failed') return <NotchError>{NOTCH_COPY.liveFailed}</NotchError>
  return <p className={FAINT}>{live.status === 'loading' ? NOTCH_COPY.liveLoading : NOTCH_COPY.liveWaiting}</p>
}

/**
 * `icon` also decides the look: 'stop' gets its own style and is pushed to the far end of the row.
 */
type ControlProps = { icon: 'play' | 'pause' | 'open' | 'stop'; label: string; blocked?: boolean; onPress: () => void }

/** It keeps the focus while it is blocked. */
function Control({ icon, label, blocked = false, onPress }: ControlProps) {
  // `aria-disabled` only announces the block and clicks still arrive, so the handler has to check
  // `blocked` itself before it calls onPress.
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      aria-disabled={blocked}
      onClick={(event) => !blocked && isFirstClick(event) && onPress()}
      className={icon === 'stop' ? cx(NOTCH_STOP_BUTTON, 'ms-auto') : NOTCH_ICON_BUTTON}
    >
      <NotchIcon name={icon} />
    </button>
  )
}
