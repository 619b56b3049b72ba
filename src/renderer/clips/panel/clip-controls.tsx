/*
 * Shows the part of the panel for a clip that is under way, chosen by `state.status`. A press goes
 * through one `useAction` to the bridge, and its failure appears below whichever part is up. No
 * status is changed here: the display moves on when a new `state` is passed in. Only the clock is
 * worked out here, so that it runs between two states.
 */
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import type { ClipUnderWay } from '../../../bridge/clips/clip-recording'
import { formatClock } from '../../../bridge/time/format-clock'
import { isFirstClick } from '../../shared/controls/is-first-click'
import { cx } from '../../shared/cx'
import { useNow } from '../../shared/dates/use-now'
import { NOTCH_BUTTON, NOTCH_ICON_BUTTON } from '../../shared/notch/notch-buttons'
import { NotchError, NotchIcon, RecordingDot } from '../../shared/notch/notch-pieces'
import { useAction } from '../../shared/reads/use-action'

/**
 * The clock shows whole seconds. With a tick as long as a second it could lag by almost one; this
 * keeps the lag near a quarter.
 */
const CLOCK_TICK_MS = 250

/**
 * Each name is also the name of the `vemra.clips` method that the press calls, so the two must
 * stay the same.
 */
type Press = 'cancel' | 'pause' | 'resume' | 'done'
type Running = Extract<ClipUnderWay, { status: 'recording' | 'paused' }>

/** The countdown, the running clip's controls, and the line while it is saved. */
export function ClipControls({ state }: { state: ClipUnderWay }) {
  const { error, run } = useAction((press: Press) => vemra.clips[press](), {
    failed: COPY.actionFailed,
    logName: 'clips.control_failed',
  })
  return (
    <div className="grid gap-2 p-3">
      {state.status === 'starting' && <Countdown seconds={state.countdown} onCancel={() => run('cancel')} />}
      {(state.status === 'recording' || state.status === 'paused') && <RecordingRow state={state} onPress={run} />}
      {state.status === 'saving' && (
        <p role="status" className="py-1 text-center type-strong">
          {COPY.saving}
        </p>
      )}
      {error && <NotchError>{error}</NotchError>}
    </div>
  )
}

/**
 * At zero an ellipsis takes the number's place until the status changes. The large number is
 * hidden from screen readers, which read the sentence under it instead.
 */
function Countdown({ seconds, onCancel }: { seconds: number; onCancel: () => void }) {
  return (
    <div className="grid w-54 justify-items-center gap-3 py-1">
      <div role="status" className="text-center">
        <p aria-hidden className="font-semibold text-5xl tabular-nums leading-tight">
          {seconds > 0 ? seconds : '…'}
        </p>
        <p className="text-notch-faint tabular-nums type-caption">{COPY.startsIn(seconds)}</p>
      </div>
      <button type="button" onClick={onCancel} className={NOTCH_BUTTON}>
        {COPY.cancel}
      </button>
    </div>
  )
}

/**
 * Pause and Resume are one button in one place, so the second half of a double click on Pause
 * lands on Resume. `isFirstClick` keeps it from undoing the pause. The line about the hidden
 * picture has no width of its own, so it wraps within the row and doesn't widen the panel.
 */
function RecordingRow({ state, onPress }: { state: Running; onPress: (press: Press) => void }) {
  const paused = state.status === 'paused'
  const elapsedMs = useClipElapsed(state)
  return (
    <>
      <div className="flex items-center gap-2 pl-2">
        <RecordingDot paused={paused} />
        <span
          role="timer"
          className={cx('min-w-11 tabular-nums type-title', paused ? 'text-notch-paused' : 'text-notch-record')}
        >
          {formatClock(elapsedMs / 1000)}
        </span>
        {/* Of one width, so that the buttons stay under the pointer. */}
        <span role="status" className="w-18 text-notch-faint type-caption">
          {paused ? COPY.paused : COPY.recording}
        </span>
        <button
          type="button"
          aria-label={paused ? COPY.resume : COPY.pause}
          onClick={(event) => isFirstClick(event) && onPress(paused ? 'resume' : 'pause')}
          className={NOTCH_ICON_BUTTON}
        >
          <NotchIcon name={paused ? 'play' : 'pause'} />
        </button>
        <button type="button" onClick={() => onPress('done')} className={NOTCH_BUTTON}>
          <span aria-hidden className="size-2.5 rounded-[2px] bg-notch-record" />
          {COPY.done}
        </button>
      </div>
      {state.pictureHidden && (
        <p role="status" className="w-0 min-w-full px-2 text-notch-paused type-caption">
          {COPY.pictureHidden}
        </p>
      )}
    </>
  )
}

/**
 * `elapsedMs` is the time kept from before the current stretch, and `runningSince` is when that
 * stretch began. With 60000 ms kept and a stretch that began 5000 ms ago, the result is 65000,
 * shown as 1:05. While paused, the kept time stands alone. `now` moves only with the ticks and can
 * be older than a `runningSince` that has just arrived; `Math.max` keeps the clock from stepping
 * back then.
 */
function useClipElapsed(state: Running): number {
  const now = useNow(CLOCK_TICK_MS)
  return state.elapsedMs + (state.status === 'recording' ? Math.max(0, now - state.runningSince) : 0)
}
