/*
 * Builds the buttons and messages of a running recording and leaves their layout to the caller.
 * `RecordingControls` joins the recorder's state, which comes in as props, with the progress and
 * errors of the person's own stop and pause actions, and hands three pieces to its `children`
 * function. Both buttons share `ControlButton`, which decides which clicks count. The check-in
 * runs an action of its own, so its failure shows inside its own box.
 */
import type { ReactNode } from 'react'
import { pauseLabel, RECORDING_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecordingState } from '../../../bridge/recorder/recorder-state'
import { localTime } from '../../../bridge/time/local-time'
import { Button } from '../controls/button'
import { FormError } from '../fields/form-error'
import { useAction } from '../reads/use-action'
import { usePauseRecording, useStopRecording } from './use-recording-actions'

const LOST_COPY = {
  sound: "Vemra isn't getting any sound from this call. Check your microphone and speakers.",
  picture: "Vemra can't see the call's window, so it records only the sound for now.",
}
const NOTICE_COPY = {
  sent: "Vemra told everyone that it's recording.",
  notSent: "Vemra couldn't tell the others that the call is being recorded. Let them know yourself.",
}
const STILL_RECORDING_COPY = {
  question: 'Still recording?',
  stopsAt: 'Vemra stops recording at',
  unless: 'unless you keep it going.',
  keep: 'Keep recording',
  keeping: 'Keeping…',
  failed: "Couldn't keep the recording going. Try again.",
}

type RecordingControlsProps = Pick<RecordingState, 'stopping' | 'paused' | 'stopsAt' | 'notice' | 'lost'> & {
  readonly compact?: boolean
  /** Lays the pieces out. */
  readonly children: (pieces: { notices: ReactNode; pause: ReactNode; stop: ReactNode }) => ReactNode
}

/** The pause and stop buttons of a recording, and all that has to be said about it. */
export function RecordingControls(props: RecordingControlsProps) {
  const { paused, stopsAt, notice, lost, compact = false, children } = props
  const stop = useStopRecording()
  const pause = usePauseRecording()
  // Either source is enough: the local action covers the time before main reports the stop, and
  // the prop covers a stop that began elsewhere.
  const stopping = props.stopping || stop.stopping

  // A stop disables both buttons, while a pause under way disables only its own, so the recording
  // can still be stopped then. `toggle` gets the current state: with `paused` true it resumes.
  return children({
    notices: (
      <>
        {lost && <LostLine lost={lost} />}
        <NoticeLine notice={notice} />
        {stop.error && <FormError>{stop.error}</FormError>}
        {pause.error && <FormError>{pause.error}</FormError>}
        {stopsAt && <StillRecording stopsAt={stopsAt} compact={compact} />}
      </>
    ),
    pause: (
      <ControlButton compact={compact} disabled={stopping || pause.busy} onPress={() => pause.toggle(paused)}>
        {pauseLabel(paused, pause.busy)}
      </ControlButton>
    ),
    stop: (
      <ControlButton compact={compact} disabled={stopping} onPress={stop.stop}>
        <span aria-hidden className="size-2 rounded-[2px] bg-live" />
        {stopping ? RECORDING_COPY.stopping : RECORDING_COPY.stop}
      </ControlButton>
    ),
  })
}

type ControlButtonProps = { compact: boolean; disabled: boolean; onPress: () => void; children: ReactNode }

/**
 * It keeps the focus while it is disabled. It ignores the second click of a double click, whose first one may have
 * opened the view and put the stop button under the pointer.
 */
function ControlButton({ compact, disabled, onPress, children }: ControlButtonProps) {
  // `aria-disabled` doesn't keep clicks away as `disabled` would, so the handler has to check
  // `disabled` itself.
  return (
    <Button
      variant="secondary"
      size={compact ? 'bar' : 'form'}
      aria-disabled={disabled}
      onClick={({ detail: clickCount, currentTarget }) => {
        // The click count is 0 for a press by keyboard, which keeps its focus. A double click
        // arrives as 1 and then 2: both drop the focus, but only the first acts.
        if (clickCount > 0) currentTarget.blur() // Whoever writes on would press "Resume" with the next space.
        if (!disabled && clickCount <= 1) onPress()
      }}
    >
      {children}
    </Button>
  )
}

/**
 * Lost sound interrupts a screen reader as an alert, since the call itself is being missed. A lost
 * picture waits its turn as a status, because the sound is still recorded.
 */
function LostLine({ lost }: { lost: keyof typeof LOST_COPY }) {
  return (
    <p role={lost === 'sound' ? 'alert' : 'status'} className="text-warning">
      {LOST_COPY[lost]}
    </p>
  )
}

function NoticeLine({ notice }: { notice: string | null }) {
  // In a very low window the transcript needs the room more than this good news does.
  if (notice === 'sent') return <p className="text-muted [@media(height<21rem)]:sr-only">{NOTICE_COPY.sent}</p>
  // With no notice this gives `false`, which renders nothing.
  return notice === 'not-sent' && <FormError>{NOTICE_COPY.notSent}</FormError>
}

/** The check-in of a recording by hand. */
function StillRecording({ stopsAt, compact }: { stopsAt: string; compact: boolean }) {
  // Success doesn't hide the box here. It stays for as long as the props carry a `stopsAt`.
  const keep = useAction(() => vemra.recorder.keepRecording(), {
    failed: STILL_RECORDING_COPY.failed,
    logName: 'recorder.keep_recording_failed',
  })
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-2 rounded-card px-4 py-3 tone-amber">
      <div className="min-w-48 flex-1">
        <p role="alert" className="text-secondary">
          <strong className="type-strong text-primary">{STILL_RECORDING_COPY.question}</strong>{' '}
          {STILL_RECORDING_COPY.stopsAt} <time dateTime={stopsAt}>{localTime(stopsAt)}</time>{' '}
          {STILL_RECORDING_COPY.unless}
        </p>
        {keep.error && <FormError>{keep.error}</FormError>}
      </div>
      <Button variant="secondary" size={compact ? 'small' : 'bar'} busy={keep.busy} onClick={() => keep.run()}>
        {keep.busy ? STILL_RECORDING_COPY.keeping : STILL_RECORDING_COPY.keep}
      </Button>
    </div>
  )
}
