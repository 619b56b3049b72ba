/*
 * Puts the ways to record a call in one row and lets one panel show at a time. The recorder's
 * state is reduced to a mode, which decides whether the by-hand button is there, usable, or
 * waiting with a reason. `open` and the by-hand start are held by the outer component, because the
 * notetaker's panel has to give way to both. A press on the by-hand button opens the warning panel
 * or starts at once, and a one-press start that fails ends in that same panel.
 */
import { type RefObject, useRef, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { useAnchoredPanel } from '../../shared/overlays/use-anchored-panel'
import { settingsArea } from '../../shared/reads/state-areas'
import { type RecorderView, useRemoteState } from '../../shared/reads/use-remote-state'
import { RecordingDot } from '../../shared/recorder/recording-badge'
import { SendNotetaker } from '../notetaker/send-notetaker'
import { RECORD_LOCALLY_COPY, RecordLocallyPanel } from './record-locally-panel'
import { type ByHandStart, useRecordByHand } from './use-record-by-hand'

/**
 * The modes in which the button is shown. 'hidden' is kept out, so the table of reasons needs no
 * entry for it.
 */
type LocalMode = 'ready' | 'call-noticed' | 'preparing' | 'recording' | 'paused'

const ONE_AT_A_TIME = 'Vemra records one call at a time.'
/** Why the button can't be used. */
const RECORD_LOCALLY_WAITS: Readonly<Record<LocalMode, string | null>> = {
  ready: null,
  'call-noticed': 'Answer the call that Vemra noticed first.',
  preparing: RECORD_LOCALLY_COPY.gettingReady,
  recording: ONE_AT_A_TIME,
  paused: ONE_AT_A_TIME,
}

type Heading = RefObject<HTMLElement | null>

type RecordCallButtonsProps = {
  readonly recorder: RecorderView
  readonly heading: Heading
  /** Given where the workspace has the notetaker. */
  readonly sendNotetaker?: { readonly visible: boolean; readonly onOpenCall: (callId: string) => void } | null
}

/** The ways to record a call, in one row. `heading` takes the focus when a button can't keep it. */
export function RecordCallButtons({ recorder, heading, sendNotetaker }: RecordCallButtonsProps) {
  const mode = recordLocallyMode(recorder)
  const recordByHand = useRecordByHand()
  const [open, setOpen] = useState(false)
  // Setting state during the render makes React render again before the children do. `open` is
  // false by then, so this doesn't loop.
  if (open && mode !== 'ready') setOpen(false) // For good: it doesn't come back when the recorder is ready again.
  // Without the notetaker a hidden mode leaves the row empty. With it, the row stays and drops
  // just the by-hand button.
  if (mode === 'hidden' && !sendNotetaker) return null
  return (
    <fieldset aria-label={RECORD_LOCALLY_COPY.group} className="flex flex-wrap items-center gap-2">
      {sendNotetaker && (
        <SendNotetaker
          {...sendNotetaker}
          visible={sendNotetaker.visible && !open && !recordByHand.starting} // One panel at a time.
          heading={heading}
          disabledReason={recordByHand.starting ? RECORD_LOCALLY_COPY.waitForStart : null}
          onOpen={() => setOpen(false)}
        />
      )}
      {mode !== 'hidden' && <RecordLocally {...{ mode, heading, open, setOpen, recordByHand }} />}
    </fieldset>
  )
}

/**
 * A failed or skipped call counts as ready, because its outcome doesn't keep the recorder busy. A
 * recording with `paused` true gives 'paused'. States not named here, such as 'loading' or
 * 'needs-permission', end as 'hidden'.
 */
function recordLocallyMode(recorder: RecorderView): LocalMode | 'hidden' {
  const { status } = recorder
  if (status === 'idle' || status === 'failed' || status === 'skipped') return 'ready'
  if (status === 'call-detected') return 'call-noticed'
  if (status === 'recording') return recorder.paused ? 'paused' : 'recording'
  return status === 'preparing' ? status : 'hidden'
}

type RecordLocallyProps = {
  readonly mode: LocalMode
  readonly heading: Heading
  readonly open: boolean
  readonly setOpen: (open: boolean) => void
  readonly recordByHand: ByHandStart
}

/** The first press ever opens a panel with a warning. From then on one press starts the recording. */
function RecordLocally({ mode, heading, open, setOpen, recordByHand }: RecordLocallyProps) {
  const warning = useRecordLocallyWarning()
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const startRef = useRef<HTMLButtonElement>(null)
  const { panelId, trigger } = useAnchoredPanel({
    open,
    // Opening by the trigger drops the error of an earlier start. `startAtOnce` calls `setOpen`
    // directly and so passes this by, or the panel would open without the error it has to show.
    onOpenChange(next) {
      if (next) recordByHand.clearError()
      setOpen(next)
    },
    locked: recordByHand.starting,
    buttonRef,
    panelRef,
    initialFocus: startRef,
    fallbackFocus: () => heading.current,
  })

  async function startAtOnce() {
    // The button is disabled while the start runs, so the focus moves to the heading first. It is
    // left alone if it is somewhere else.
    if (document.activeElement === buttonRef.current) heading.current?.focus()
    if (!(await recordByHand.start())) setOpen(true) // The panel shows the error.
  }

  // Tells a start by one press from one made in the panel. In the panel `open` is true, and its
  // own start button shows that it is busy.
  const isOnePressStart = recordByHand.starting && !open
  return (
    <>
      <Button
        ref={buttonRef}
        variant="secondary"
        size="bar"
        {...(warning.seen && !open ? { onClick: startAtOnce } : trigger)}
        disabledReason={isOnePressStart ? RECORD_LOCALLY_COPY.gettingReady : RECORD_LOCALLY_WAITS[mode]}
      >
        {mode === 'recording' || mode === 'paused' ? (
          <>
            <RecordingDot paused={mode === 'paused'} />
            {RECORD_LOCALLY_COPY[mode]}
          </>
        ) : (
          <>
            <CallsMockIcon name="rec" className="size-4" />
            {RECORD_LOCALLY_COPY.button}
          </>
        )}
      </Button>
      {open && (
        <RecordLocallyPanel
          id={panelId}
          {...{ panelRef, buttonRef, startRef, recordByHand }}
          onConfirmed={warning.markSeen}
          onStarted={() => setOpen(false)}
        />
      )}
    </>
  )
}

/**
 * Reads from the settings whether the warning was seen, and saves that once.
 */
function useRecordLocallyWarning() {
  const settings = useRemoteState(settingsArea)
  const isSaving = useRef(false)
  // Until the settings have been read the warning counts as not seen, so an early press opens the
  // panel instead of starting a recording.
  const seen = settings.status === 'ready' && settings.recordLocallyWarningSeen

  function markSeen() {
    // After a successful save `isSaving` stays true, so a second confirmation sends nothing even
    // if the settings state hasn't caught up. A failed save resets it, and the next confirmation
    // tries again.
    if (seen || isSaving.current) return
    isSaving.current = true
    vemra.settings.setRecordLocallyWarningSeen(true).catch((error) => {
      console.warn('settings.record_locally_warning_save_failed', error) // The next press opens the panel again.
      isSaving.current = false
    })
  }
  return { seen, markSeen }
}
