/*
 * Holds the state of a new clip's setup, namely the choices, the current problem and whether a
 * start is pending, and turns it into the view that the notch draws. Messages come in through
 * `choose`, which checks switches and picks against the view it is given. `start` resolves the
 * choices, lists and area into a request for the recorder. The caller has to answer `onChanged` by
 * drawing `view` again and calling `watch`, because each timer is armed for one check only.
 */
import type { ClipSourceKind } from '../../../bridge/clips/clip'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import type { ClipPermission, ComputerSoundSupport, PermissionRecheck } from '../../../bridge/clips/clip-recording'
import {
  type ClipShortcut,
  FIRST_CHOICES,
  NO_MICROPHONE,
  problemAfterRecheck,
  problemOfStart,
  resolvedSetup,
  type SetupProblem,
} from '../../../bridge/clips/clip-setup'
import type { ClipMessage, ClipSetupView } from '../../backend/clip-notch-protocol'
import { errorMessage } from '../../backend/error-message'
import type { ClipArea } from '../overlays/create-clip-area'
import type { ClipRecorder } from '../recording/create-clip-recorder'
import { clipSetupViewOf, NO_MICROPHONE_OPTION } from './clip-setup-view'
import { createNotchLists, type ListDeps } from './create-notch-lists'

/** The notch never has the focus, so it can't tell when the person is back from the system's settings. */
const PERMISSION_RECHECK_MS = 1000

/**
 * Maps a row of the view to the field of `choices` that its pick is stored in.
 */
const PICKED_CHOICES = { window: 'windowId', camera: 'cameraId', microphone: 'microphoneId' } as const

export type SetupDeps = ListDeps & {
  readonly recorder: Pick<ClipRecorder, 'start' | 'quitAndReopen'> & {
    readonly getComputerSound: () => ComputerSoundSupport
    readonly recheckPermission: (permission: ClipPermission) => PermissionRecheck
    readonly openPermissionSettings: (permission: ClipPermission) => Promise<void>
  }
  readonly area: Pick<ClipArea, 'state' | 'pick' | 'cancel'>
}

/** The setup of a new clip in the notch: the person's choices, and what went wrong with them. */
export function createNotchSetup(deps: SetupDeps, onChanged: () => void) {
  const { recorder, area, log, later } = deps
  const lists = createNotchLists(deps, onChanged)
  let choices = FIRST_CHOICES
  let problem: SetupProblem | null = null
  let pending = false
  let stopPermissionCheck: (() => void) | null = null

  const setup = () => ({ choices, ...lists.current(), area: area.state() })

  // Runs an action and turns a throw into a problem without a permission, so no recheck is armed
  // for it. It reports the change either way, also when the action set `problem` itself.
  async function attempt(run: () => unknown, event: string, message: string) {
    try {
      await run()
    } catch (error) {
      log.error(event, { error: errorMessage(error) })
      problem = { message, permission: null }
    }
    onChanged()
  }

  function pickSource(kind: ClipSourceKind) {
    choices = { ...choices, kind }
    problem = null
    // Any other source also ends a pick of an area that may still be under way.
    void attempt(kind === 'area' ? area.pick : area.cancel, 'clips.native_panel_area_failed', COPY.actionFailed)
  }

  function checkPermission() {
    // The timer has fired, so its handle is cleared to let `watch` arm the next one. That happens
    // through `onChanged` as long as the problem still names a permission, also after a recheck
    // that threw.
    stopPermissionCheck = null
    if (!problem?.permission) return
    const { permission } = problem
    try {
      problem = problemAfterRecheck(problem, recorder.recheckPermission(permission))
    } catch (error) {
      log.warn('clips.native_panel_recheck_failed', { permission, error: errorMessage(error) })
    }
    onChanged()
  }

  return {
    readWindows: () => lists.readWindows(),
    readDevices: lists.readDevices,

    reset() {
      choices = FIRST_CHOICES
      problem = null
      pending = false
      // The first read of each list sets it to loading before it waits, so the next view doesn't
      // show the lists of an earlier setup.
      void lists.readWindows()
      void lists.readDevices()
    },

    view(shortcut: ClipShortcut) {
      const sound = { status: 'ready', support: recorder.getComputerSound() } as const
      return clipSetupViewOf({ ...setup(), sound, shortcut, problem, pending })
    },

    /** Arms or clears the checks that run while the setup shows. */
    watch(isShown: boolean) {
      lists.watchWindows(isShown && choices.kind === 'window')
      if (isShown && problem?.permission) {
        stopPermissionCheck ??= later(PERMISSION_RECHECK_MS, checkPermission)
      } else {
        stopPermissionCheck?.()
        stopPermissionCheck = null
      }
    },

    /** Takes a choice only if the view offers it. */
    choose(message: Exclude<ClipMessage, { type: 'clip-action' }>, view: ClipSetupView) {
      if (message.type === 'clip-source') return pickSource(message.source)
      const row = view.rows.find(({ id }) => id === message.row)
      if (message.type === 'clip-switch') {
        if (row?.kind !== 'switch' || !row.enabled) {
          return log.warn('clips.native_panel_switch_refused', { row: message.row })
        }
        choices = { ...choices, [message.row === 'bubble' ? 'bubble' : 'computerSound']: message.on }
      } else {
        const { option } = message
        // A row that is missing or of another kind gives an empty list, so its pick is refused
        // below.
        const options = (row?.kind === 'picker' && row.options) || (row?.kind === 'windows' && row.tiles) || []
        if (!options.some(({ id }) => id === option)) {
          return log.warn('clips.native_panel_pick_refused', { row: message.row })
        }
        choices = {
          ...choices,
          [PICKED_CHOICES[message.row]]: option === NO_MICROPHONE_OPTION ? NO_MICROPHONE : option,
        }
      }
    },

    async start() {
      const { request } = resolvedSetup(setup())
      // There is no request while the choices don't add up to one, and `pending` stops a second
      // press from starting a second clip.
      if (!request || pending) return
      pending = true
      problem = null
      const start = async () => {
        try {
          // A refusal that the recorder returns becomes a problem here, while one that it throws
          // goes on to `attempt` and gets the general message.
          problem = problemOfStart(await recorder.start(request))
        } finally {
          // This runs before `attempt` reports the change, so the view drawn then is no longer
          // pending, whether the start worked or not.
          pending = false
        }
      }
      await attempt(start, 'clips.native_panel_start_failed', COPY.startFailed)
    },

    /** The problem's one button: it restarts the app, or opens the system's settings. */
    async openSettings() {
      // Reopening comes first, even if the problem names a permission as well.
      if (problem?.reopen) return attempt(recorder.quitAndReopen, 'clips.native_panel_reopen_failed', COPY.reopenFailed)
      const permission = problem?.permission
      if (!permission) return
      const open = () => recorder.openPermissionSettings(permission)
      await attempt(open, 'clips.native_panel_settings_failed', COPY.openSettingsFailed)
    },
  }
}
