/*
 * Shows the recorder's state as a small capsule whose buttons unfold on hover or keyboard focus.
 * PillApp reads the state and the hover and has the capsule measured, so that the window's width
 * follows its content. PillContent then picks the recording, the failure, the loading text or the
 * ended state. What must outlive a change of call is kept above RecordingPill, which starts afresh
 * for every meeting.
 */
import { type LucideIcon, Maximize2, Pause, Play, X } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import type { DesktopApi } from '../../bridge/contract'
import { clampPillWidth, PILL_INSET } from '../../bridge/recorder/pill-size'
import { pauseLabel, RECORDING_COPY } from '../../bridge/recorder/recorder-copy'
import type { RecordingState } from '../../bridge/recorder/recorder-state'
import { Button } from '../shared/controls/button'
import { holdPresses } from '../shared/controls/hold-presses'
import { isFirstClick } from '../shared/controls/is-first-click'
import { useJustReplaced } from '../shared/controls/use-just-replaced'
import { cx } from '../shared/cx'
import { StripIcon } from '../shared/icons/strip-icon'
import { useEscapeCloses } from '../shared/layout/use-escape-closes'
import { useFitWindow } from '../shared/layout/use-fit-card'
import { useAction } from '../shared/reads/use-action'
import { type RecorderView, useRecorderState } from '../shared/reads/use-remote-state'
import { Elapsed } from '../shared/recorder/elapsed'
import { RecordingDot } from '../shared/recorder/recording-badge'
import { usePauseRecording, useStopRecording } from '../shared/recorder/use-recording-actions'
import { FLOATING_COPY } from './floating-copy'
import { useHoverGrace } from './use-hover-grace'
import { useCloseRecordingWindow } from './window-requests'

/** As long as somebody may still press "Shrink" again, whose window this one has replaced. */
const JUST_OPENED_MS = 5_000

/**
 * The measured width passes through the clamp before fitPill sends it to the window.
 */
const capsuleWidth = ({ width }: DOMRect) => clampPillWidth(width)
const fitPill = (bridge: DesktopApi, width: number) => bridge.floating.fitPill(width)
const useFitPill = () => useFitWindow(capsuleWidth, fitPill, 'floating.fit_pill_failed')

/** The root of the pill's window, which is transparent and follows the capsule's width. */
export function PillApp() {
  const recorder = useRecorderState()
  const { hovered, onMouseEnter, onMouseLeave } = useHoverGrace()
  return (
    <main style={{ padding: PILL_INSET }} className="flex h-screen select-none items-center justify-end">
      <h1 className="sr-only">{FLOATING_COPY.title}</h1>
      <Capsule ref={useFitPill()} onMouseEnter={onMouseEnter} onMouseLeave={onMouseLeave}>
        <PillContent recorder={recorder} hovered={hovered} />
      </Capsule>
    </main>
  )
}

function Capsule(props: ComponentProps<'div'>) {
  // `w-max` and `shrink-0` let the content alone set the width, even while the window is still
  // narrower. Otherwise the measurement would only return the window's old size. The ref arrives
  // with the props, and `group` is what the folded buttons' `group-hover` answers to.
  return (
    <div
      {...props}
      className="group flex h-10 w-max shrink-0 items-center rounded-dialog border border-border bg-elevated pe-1.5 shadow-pill"
    />
  )
}

function PillContent({ recorder, hovered }: { recorder: RecorderView; hovered: boolean }) {
  // This must run above the early returns, as hooks need a fixed order. It can't move into
  // RecordingPill either: that is mounted anew for each meeting and wouldn't know the previous id.
  const isNewCall = useJustReplaced(recorder.status === 'recording' ? recorder.meeting.id : null)
  if (recorder.status === 'recording') {
    // The key drops everything tied to the last call, such as its errors, a pending stop and
    // `openedAt`.
    return <RecordingPill key={recorder.meeting.id} recording={recorder} hovered={hovered} isNewCall={isNewCall} />
  }
  if (recorder.status === 'error') return <LoadFailed />
  // Any status left over at this point, 'preparing' and 'call-detected' included, gets the ended
  // pill.
  return recorder.status === 'loading' ? (
    <StatusHandle tone="quiet">{FLOATING_COPY.loading}</StatusHandle>
  ) : (
    <EndedPill />
  )
}

type RecordingPillProps = { recording: RecordingState; hovered: boolean; isNewCall: boolean }

function RecordingPill({ recording, hovered, isNewCall }: RecordingPillProps) {
  const { paused, startedAt } = recording
  // Set once, when the pill for this meeting mounts. performance.now() doesn't jump when the
  // system's clock is changed, so the age worked out from it holds.
  const [openedAt] = useState(() => performance.now())
  const stop = useStopRecording()
  const pause = usePauseRecording()
  const expand = useExpand()
  // Covers a stop requested from this pill as well as one that the recorder's state already
  // reports.
  const stopping = stop.stopping || recording.stopping
  const stopLabel = stopping ? RECORDING_COPY.stopping : RECORDING_COPY.stop

  // The buttons unfold by the `hovered` state, by plain CSS hover or by visible keyboard focus,
  // and any of these is enough. The age check for "Stop" runs at render: opened at 10,000 ms and
  // hovered at 12,000, the age of 2,000 is under the limit and holdPresses is attached, while a
  // render at 16,000 leaves it off. The expand button stands outside the folded part and stays in
  // view.
  return (
    <>
      <StatusHandle tone={paused ? 'quiet' : 'recording'}>
        {paused ? FLOATING_COPY.paused : FLOATING_COPY.recording}
      </StatusHandle>
      <span className="pe-1.5">
        <Elapsed startedAt={startedAt} />
      </span>
      <PillError>{stop.error ?? pause.error ?? expand.error}</PillError>
      {/* Folded away rather than removed, so that the keyboard can still reach the buttons. */}
      <div
        data-shown={hovered}
        inert={isNewCall} // "Stop" may still be pressed for the last call.
        className="flex w-0 items-center gap-0.5 overflow-hidden has-focus-visible:w-auto group-hover:w-auto data-[shown=true]:w-auto"
      >
        <span aria-hidden className="mx-1 h-4 w-px shrink-0 bg-border" />
        <PillButton
          label={pauseLabel(paused, pause.busy)}
          icon={paused ? Play : Pause}
          blocked={stopping || pause.busy}
          onPress={() => pause.toggle(paused)}
        />
        <Button
          // It unfolds where "Shrink" was in the full window, and a second press there must not end the recording.
          ref={hovered && performance.now() - openedAt < JUST_OPENED_MS ? holdPresses : null}
          variant="quiet"
          size="small"
          aria-label={stopLabel}
          title={stopLabel}
          aria-disabled={stopping}
          onClick={() => stopping || stop.stop()}
          className="-outline-offset-2"
        >
          <span aria-hidden className="size-2 rounded-[2px] bg-live" />
          {stopping ? RECORDING_COPY.stopping : FLOATING_COPY.stop}
        </Button>
      </div>
      {expand.button}
    </>
  )
}

function EndedPill() {
  const close = useCloseRecordingWindow()
  // Bound only while this pill is mounted, so Escape closes the window after a recording but isn't
  // wired to anything during one.
  useEscapeCloses(close.onClose)
  return (
    <>
      <StatusHandle tone="quiet">{FLOATING_COPY.ended}</StatusHandle>
      <PillError>{close.error}</PillError>
      <PillButton label={close.label} icon={X} onPress={close.onClose} />
    </>
  )
}

function LoadFailed() {
  const expand = useExpand()
  // A failed expand replaces the load message, as the capsule has room for one.
  return (
    <div className="flex items-center ps-2">
      <PillError>{expand.error ?? FLOATING_COPY.loadFailed}</PillError>
      {expand.button}
    </div>
  )
}

/**
 * Hands back the button and its error separately, so that a caller can put the message elsewhere
 * in the row.
 */
function useExpand() {
  const { busy, error, run } = useAction(vemra.floating.expand, {
    failed: FLOATING_COPY.expandFailed,
    logName: 'floating.expand_failed',
  })
  return { error, button: <PillButton label={FLOATING_COPY.expand} icon={Maximize2} blocked={busy} onPress={run} /> }
}

/** Dragging it moves the window. */
function StatusHandle({ tone, children }: { tone: 'recording' | 'quiet'; children: string }) {
  // A drag region takes the mouse for moving the window, so buttons have to stay outside this
  // element to be clickable.
  return (
    <output
      className={cx(
        'flex h-full items-center gap-2 ps-3.5 pe-2 font-semibold [-webkit-app-region:drag]',
        tone === 'recording' ? 'text-destructive' : 'text-secondary',
      )}
    >
      <RecordingDot paused={tone === 'quiet'} />
      {children}
    </output>
  )
}

/**
 * Gives no element at all without a message, so its padding doesn't widen the capsule. A message
 * does widen it, up to its maximum, and the window follows.
 */
function PillError({ children }: { children: string | null }) {
  if (!children) return null
  return (
    <p role="alert" className="max-w-56 px-1.5 type-caption text-destructive">
      {children}
    </p>
  )
}

type PillButtonProps = { label: string; icon: LucideIcon; blocked?: boolean; onPress: () => void }

/** With the system's tooltip: ours has no room in this window. */
function PillButton({ label, icon, blocked = false, onPress }: PillButtonProps) {
  // The button stays focusable while blocked, since `aria-disabled` doesn't stop clicks. The check
  // in onClick is what holds them back.
  return (
    <Button
      variant="quiet"
      size="icon-small"
      aria-label={label}
      title={label}
      aria-disabled={blocked}
      onClick={(event) => !blocked && isFirstClick(event) && onPress()}
      className="-outline-offset-2"
    >
      <StripIcon icon={icon} size={16} />
    </Button>
  )
}
