/*
 * Collects what to record and sends it to the bridge as one request. `ClipSetup` holds the raw
 * choices, and on each render `resolvedSetup` joins them with the windows, the devices and the
 * area into the ids to show and a request, if one can be made. Tiles and rows report back through
 * `change`. Picking an area, starting and fixing a problem go through `attempt`, which turns a
 * rejection into the `problem` on show.
 */
import { type Dispatch, type SetStateAction, useEffect, useRef, useState } from 'react'
import type { ClipSourceKind } from '../../../bridge/clips/clip'
import { pickedArea } from '../../../bridge/clips/clip-area'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import {
  FIRST_CHOICES,
  problemAfterRecheck,
  problemOfStart,
  resolvedSetup,
  SETUP_SOURCES,
  type Setup,
  type SetupChoices,
  type SetupProblem,
  sourceHint,
} from '../../../bridge/clips/clip-setup'
import { holdPresses } from '../../shared/controls/hold-presses'
import { cx } from '../../shared/cx'
import { NOTCH_BUTTON, NOTCH_RECORD_BUTTON } from '../../shared/notch/notch-buttons'
import { NotchError } from '../../shared/notch/notch-pieces'
import { useArea } from '../use-clip-states'
import { CloseButton, choiceClass } from './panel-pieces'
import { SetupRows } from './setup-rows'
import { useClipDevices, useClipWindows } from './use-clip-lists'
import { WindowTiles } from './window-tiles'

/** What to record, and with which camera and sound. It starts afresh each time it comes up. */
export function ClipSetup({ shortcutLabel, onClose }: { shortcutLabel: string | null; onClose: () => void }) {
  const [choices, setChoices] = useState(FIRST_CHOICES)
  const [pending, setPending] = useState(false)
  const [problem, setProblem] = useState<SetupProblem | null>(null)
  const windows = useClipWindows(choices.kind === 'window')
  const devices = useClipDevices()
  const area = useArea()
  /** The person is or was picking a part of the screen since the press. Escape ends that. */
  const [hasPicked, setHasPicked] = useState(false)
  // Set during the render, so React renders again before anything is painted; the test of
  // `hasPicked` stops it from looping. The flag outlives the picking itself. An area that is back
  // at `none` then reads as given up and shows `areaAgain`, where one that was never begun shows
  // `areaNote`.
  if (area.status === 'picking' && !hasPicked) setHasPicked(true)
  const setup = { choices, windows, devices, area }
  // The tiles and the rows get these resolved ids, not the ones in `choices`. Without a `request`
  // the start button is shown as disabled.
  const { windowId, cameraId, request } = resolvedSetup(setup)
  const permission = problem?.permission
  usePermissionRecheck(problem, setProblem)

  // Merges into the latest choices, so two changes before the next render don't overwrite each
  // other.
  const change = (changed: Partial<SetupChoices>) => setChoices((before) => ({ ...before, ...changed }))

  // It doesn't reject: a failure of `run` is logged and becomes the problem on show. Callers can
  // therefore go on after it, as `start` does to clear `pending`.
  async function attempt(run: () => Promise<unknown>, logged: string, message: string) {
    try {
      await run()
    } catch (error) {
      console.error(logged, error)
      setProblem({ message, permission: null })
    }
  }

  // Each press on the area calls `pickArea`, even when the area is already the chosen source, so
  // the person can pick again. Another source cancels an area that is being picked or is picked;
  // at `none` there is nothing to cancel, and no call is made.
  function pick(kind: ClipSourceKind) {
    change({ kind })
    setProblem(null)
    // Cleared before the picker is asked for; the render that sees `picking` sets it again.
    setHasPicked(false)
    if (kind !== 'area' && area.status === 'none') return
    const toggleArea = kind === 'area' ? vemra.clips.pickArea : vemra.clips.cancelArea
    void attempt(toggleArea, 'clip panel: the part of the screen did not open or close', COPY.actionFailed)
  }

  async function start() {
    // The button is only `aria-disabled`, so it keeps the focus and still takes clicks. This line
    // is what stops them, and with them a second request while the first is open.
    if (!request || pending) return
    setPending(true)
    setProblem(null)
    // A start can also be refused in its answer, as with a missing permission. `problemOfStart`
    // reads that case, while `attempt` catches a rejection.
    const ask = async () => setProblem(problemOfStart(await vemra.clips.start(request)))
    await attempt(ask, 'clip panel: the clip did not start', COPY.startFailed)
    setPending(false)
  }

  // A permission comes first: the settings are opened if the problem names one, and only otherwise
  // does the app quit and reopen. The button's label makes the same test, so the two have to
  // change together.
  function fixProblem() {
    if (!permission) {
      return attempt(vemra.clips.quitAndReopen, 'clip panel: Vemra did not quit and reopen', COPY.reopenFailed)
    }
    const open = () => vemra.clips.openPermissionSettings(permission)
    return attempt(open, 'clip panel: System Settings did not open', COPY.openSettingsFailed)
  }

  return (
    <div className="grid w-105 grid-cols-1 gap-3 p-4">
      <div className="flex items-center gap-3">
        <h1 className="flex-1 type-title">{COPY.title}</h1>
        {shortcutLabel && <p className="text-notch-faint type-caption">{COPY.fromAnywhere(shortcutLabel)}</p>}
        <CloseButton onClick={onClose} />
      </div>
      <SourceButtons setup={setup} onPick={pick} />
      {choices.kind === 'window' && (
        <WindowTiles windows={windows} pickedId={windowId} onPick={(id) => change({ windowId: id })} />
      )}
      <SetupRows choices={{ ...choices, cameraId }} devices={devices} onChange={change} />
      {choices.kind === 'area' && !pickedArea(area) && (
        <p className="text-notch-faint type-caption">
          {hasPicked && area.status === 'none' ? COPY.areaAgain : COPY.areaNote}
        </p>
      )}
      {problem && <NotchError>{problem.message}</NotchError>}
      {(permission || problem?.reopen) && (
        <button type="button" onClick={fixProblem} className={NOTCH_BUTTON}>
          {permission ? COPY.openSettings : COPY.reopen}
        </button>
      )}
      {/* It stays in sight where the panel scrolls. */}
      <div className="sticky bottom-0 -m-2 grid rounded-b-2xl bg-notch p-2">
        <button type="button" aria-disabled={!request || pending} onClick={start} className={NOTCH_RECORD_BUTTON}>
          {COPY.start}
        </button>
      </div>
    </div>
  )
}

function SourceButtons({ setup, onPick }: { setup: Setup; onPick: (kind: ClipSourceKind) => void }) {
  const group = useRef<HTMLFieldSetElement>(null)
  // The first source takes the focus on mount, so the keyboard works at once and Tab goes on from
  // there.
  useEffect(() => group.current?.querySelector('button')?.focus(), [])
  return (
    <fieldset ref={group} aria-label={COPY.group} className="grid min-w-0 grid-cols-2 gap-2">
      {SETUP_SOURCES.map((kind) => (
        <button
          key={kind}
          ref={holdPresses} // The second half of a double click on "New clip" lands here.
          type="button"
          aria-pressed={kind === setup.choices.kind}
          onClick={() => onPick(kind)}
          className={cx(choiceClass(kind === setup.choices.kind), 'px-3 py-2')}
        >
          <span className="block type-strong">{COPY.sources[kind]}</span>{' '}
          <span className="block truncate text-notch-new-line/70 type-caption">{sourceHint(kind, setup)}</span>
        </button>
      ))}
    </fieldset>
  )
}

/** A missing permission is checked again whenever the person comes back to the panel. */
function usePermissionRecheck(problem: SetupProblem | null, setProblem: Dispatch<SetStateAction<SetupProblem | null>>) {
  // The effect depends on the permission and not on the whole problem, so a new message for the
  // same permission keeps the listener in place.
  const permission = problem?.permission

  useEffect(() => {
    if (!permission) return
    // The answer can arrive after the problem has changed or gone. The updater looks at the
    // problem of that moment, and the answer counts only if the same permission is still on show;
    // otherwise a late answer could replace a newer problem.
    const recheck = () =>
      vemra.clips.recheckPermission(permission).then(
        (answer) =>
          setProblem((shown) => (shown?.permission === permission ? problemAfterRecheck(shown, answer) : shown)),
        (error) => console.error('clip panel: the permission could not be checked again', error),
      )
    window.addEventListener('focus', recheck)
    return () => window.removeEventListener('focus', recheck)
  }, [permission, setProblem])
}
