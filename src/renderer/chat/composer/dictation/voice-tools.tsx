/*
 * Shows the dictation state as controls: a microphone button that turns into a stop button while
 * recording, and a line that tells the progress or the failure. Nothing here changes the state. A
 * press goes out through `onPress`, and the new state comes back in through `dictation`. While a
 * recording runs, its `startedAt` feeds the clock in the line.
 */
import { AudioLines, Mic } from 'lucide-react'
import type { MouseEventHandler } from 'react'
import { formatClock } from '../../../../bridge/time/format-clock'
import { IconButton } from '../../../shared/controls/icon-button'
import { StopIcon } from '../../../shared/conversation/conversation-icons'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { useElapsedSeconds } from '../../../shared/recorder/use-elapsed-seconds'
import { CHAT_COPY } from '../../chat-copy'
import { DICTATION_COPY } from './dictation-copy'
import type { Dictation, DictationState } from './use-dictation'

/**
 * Why the button can't be pressed. `idle` and `recording` have no entry, so the lookup gives
 * undefined for the two states in which a press starts or stops something.
 */
const OFF_REASONS: Partial<Record<DictationState['status'], string>> = {
  off: DICTATION_COPY.off,
  starting: DICTATION_COPY.transcribing,
  transcribing: DICTATION_COPY.transcribing,
}

type Props = { readonly dictation: Dictation }

export function VoiceTools({ dictation: { state }, onPress }: Props & { readonly onPress: MouseEventHandler }) {
  const isRecording = state.status === 'recording'
  return (
    <>
      <IconButton
        size="icon-small"
        label={isRecording ? DICTATION_COPY.stop : DICTATION_COPY.dictate}
        aria-pressed={isRecording}
        disabledReason={OFF_REASONS[state.status]}
        onClick={onPress}
      >
        <span className={isRecording ? 'text-live' : undefined}>
          {isRecording ? <StopIcon /> : <StripIcon icon={Mic} size={16} />}
        </span>
      </IconButton>
      <IconButton size="icon-small" label={CHAT_COPY.voiceMode} disabledReason={CHAT_COPY.voiceModeOff}>
        <StripIcon icon={AudioLines} size={16} />
      </IconButton>
    </>
  )
}

/** What dictation is doing, or why it failed. */
export function DictationLine({ dictation: { state } }: Props) {
  // An idle state without a note falls through to the null below, as do `starting` and `off`,
  // which are told by the button's reason.
  if (state.status === 'idle' && state.note) {
    return (
      <p role="alert" className="text-destructive type-caption">
        {state.note}
      </p>
    )
  }
  if (state.status !== 'recording' && state.status !== 'transcribing') return null
  return (
    <p role="status" className="flex items-center gap-2 text-secondary type-caption">
      {state.status === 'recording' ? <Listening startedAt={state.startedAt} /> : DICTATION_COPY.transcribing}
    </p>
  )
}

function Listening({ startedAt }: { readonly startedAt: number }) {
  // The state keeps milliseconds since the epoch, while the hook is given an ISO string.
  const seconds = useElapsedSeconds(new Date(startedAt).toISOString())
  // The clock is hidden from screen readers, or the status line around it could be read out at
  // each tick.
  return (
    <>
      <span aria-hidden className="size-2 rounded-full bg-live" />
      {DICTATION_COPY.listening}
      <span aria-hidden className="text-muted tabular-nums">
        {formatClock(seconds)}
      </span>
    </>
  )
}
