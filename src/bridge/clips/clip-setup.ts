// The rules of the clip panel's setup, which its window and the notch both follow.
import { CLIP_SOURCE_KINDS, type ClipSourceKind } from './clip'
import { type ClipAreaState, pickedArea, type Rect } from './clip-area'
import { CLIP_PANEL_COPY } from './clip-panel-copy'
import {
  type ClipDevice,
  type ClipDevices,
  type ClipPermission,
  type ClipSourceChoice,
  type ClipStartAnswer,
  type ClipStartRequest,
  type ClipWindow,
  type ComputerSoundSupport,
  DEFAULT_CAMERA_ID,
  DEFAULT_MICROPHONE_ID,
  type PermissionRecheck,
} from './clip-recording'

/**
 * The same array as `CLIP_SOURCE_KINDS`, so a kind added there is offered here too and needs its
 * own case in `clipSourceOf`.
 */
export const SETUP_SOURCES = CLIP_SOURCE_KINDS
/**
 * An option id that means "record no voice". `clipStartRequestOf` turns it into null, so it
 * doesn't reach the request as a device id.
 */
export const NO_MICROPHONE = 'no-microphone'
export const CLIP_WINDOWS_CHECK_MS = 1500

/**
 * These can be recorded at once: a screen needs no further pick, so they resolve to a request with
 * the default microphone, no bubble and no computer sound.
 */
export const FIRST_CHOICES: SetupChoices = {
  kind: 'screen',
  windowId: '',
  cameraId: DEFAULT_CAMERA_ID,
  microphoneId: DEFAULT_MICROPHONE_ID,
  bubble: false,
  computerSound: false,
}

export type ClipPanelViewState = 'closed' | 'setup'
/** `available` is false when another app holds the shortcut. */
export type ClipShortcut = { readonly label: string; readonly available: boolean }

/**
 * Choices outlive the kind they apply to. `bubble` may stay true while `kind` is "camera"; the
 * request leaves it out, and it counts again after a switch back.
 */
export type SetupChoices = {
  readonly kind: ClipSourceKind
  /** Empty while none is picked. */
  readonly windowId: string
  readonly cameraId: string
  readonly microphoneId: string
  readonly bubble: boolean
  readonly computerSound: boolean
}

export type SetupProblem = {
  readonly message: string
  readonly permission: ClipPermission | null
  readonly reopen?: true
}

export type Listed<Items> =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly items: Items }

/**
 * Two answers in one: whether the check itself went through, and, once "ready", whether this
 * computer supports recording its sound.
 */
export type ComputerSoundCheck =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly support: ComputerSoundSupport }

export type Setup = {
  readonly choices: SetupChoices
  readonly windows: Listed<readonly ClipWindow[]>
  readonly devices: Listed<ClipDevices>
  readonly area: ClipAreaState
}

type Picks = SetupChoices & { readonly cameras: number; readonly area: Rect | null }

/** Holds the choices against what is there now. A window that has closed is no longer picked. */
export function resolvedSetup({ choices, windows, devices, area }: Setup) {
  // While the list is loading or has failed it counts as empty, so a picked window resolves to ''
  // and gives no request. `choices` itself is untouched, so the pick holds again once the list is
  // ready.
  const windowList = windows.status === 'ready' ? windows.items : []
  const cameras = devices.status === 'ready' ? devices.items.cameras : []
  const windowId = pickedId(windowList, choices.windowId, '')
  const cameraId = pickedId(cameras, choices.cameraId, DEFAULT_CAMERA_ID)
  // The resolved ids must come after the spread, or the stale ones in `choices` would win.
  const picks = { ...choices, windowId, cameraId, cameras: cameras.length, area: pickedArea(area) }
  return { windowList, cameras, windowId, cameraId, request: clipStartRequestOf(picks) }
}

/**
 * With items "a" and "b", the id "b" is kept, while "c" gives the fallback.
 */
export function pickedId(list: readonly { readonly id: string }[], id: string, fallback: string): string {
  return list.some((item) => item.id === id) ? id : fallback
}

/** Null while there is nothing to record. */
function clipStartRequestOf(picks: Picks): ClipStartRequest | null {
  const source = clipSourceOf(picks)
  if (!source) return null
  const recordsScreen = picks.kind !== 'camera'
  // The bubble and the computer's sound only go with a picture of the screen. With `kind` "camera"
  // and both switched on, `bubbleCameraId` is null and `computerSound` false.
  return {
    source,
    microphoneId: picks.microphoneId === NO_MICROPHONE ? null : picks.microphoneId,
    bubbleCameraId: picks.bubble && recordsScreen && picks.cameras > 0 ? picks.cameraId : null,
    computerSound: recordsScreen && picks.computerSound,
  }
}

function clipSourceOf({ kind, windowId, cameraId, cameras, area }: Picks): ClipSourceChoice | null {
  switch (kind) {
    case 'screen':
      return { kind }
    case 'window':
      return windowId ? { kind, windowId } : null
    case 'area':
      return area ? { kind } : null
    case 'camera':
      // The count decides, since `cameraId` falls back to the default id and so isn't empty even
      // when no camera is listed.
      return cameras > 0 ? { kind, cameraId } : null
  }
}

/** The line under a source's name: what is picked for it, or else how to pick it. */
export function sourceHint(kind: ClipSourceKind, setup: Setup): string {
  // Resolved first, so that a window that has closed gives the general hint and not its old name.
  const { windowList, windowId } = resolvedSetup(setup)
  const window = windowList.find(({ id }) => id === windowId)
  const area = pickedArea(setup.area)
  if (kind === 'window' && window) return window.name
  if (kind === 'area' && area) return CLIP_PANEL_COPY.areaSize(area.width, area.height)
  return CLIP_PANEL_COPY.hints[kind]
}

export function microphoneOptions(devices: Setup['devices']): ClipDevice[] {
  const { loading, defaultMicrophone, noMicrophone } = CLIP_PANEL_COPY
  return [
    { id: DEFAULT_MICROPHONE_ID, label: devices.status === 'loading' ? loading : defaultMicrophone },
    ...(devices.status === 'ready' ? devices.items.microphones : []),
    { id: NO_MICROPHONE, label: noMicrophone },
  ]
}

/** Why the computer's sound can't be switched on, or null. */
export function computerSoundBlocked(check: ComputerSoundCheck, recordsScreen: boolean): string | null {
  if (!recordsScreen) return CLIP_PANEL_COPY.soundNeedsScreen
  if (check.status === 'ready') return check.support.status === 'available' ? null : check.support.message
  return check.status === 'loading' ? CLIP_PANEL_COPY.soundChecking : CLIP_PANEL_COPY.soundCheckFailed
}

/** The shown windows that are still open, and whether an open one is missing among them. */
export function followOpenWindows(shown: readonly ClipWindow[], openIds: readonly string[]) {
  // Filtering `shown` keeps its order and its previews. With 1 and 2 shown and 2 and 3 open,
  // `kept` holds 2 and `hasNew` is true because of 3.
  const kept = shown.filter(({ id }) => openIds.includes(id))
  return { kept, hasNew: openIds.some((openId) => !shown.some(({ id }) => id === openId)) }
}

export function problemOfStart(answer: ClipStartAnswer): SetupProblem | null {
  if (answer.status === 'started') return null
  return { message: answer.message, permission: answer.status === 'needs-permission' ? answer.permission : null }
}

export function problemAfterRecheck(problem: SetupProblem, answer: PermissionRecheck): SetupProblem | null {
  if (answer.status === 'allowed') return null
  // "missing" hands back the same problem, so its message and permission stay. "reopen" drops the
  // permission, as a new start of the app is what is needed then.
  return answer.status === 'reopen' ? { message: answer.message, permission: null, reopen: true } : problem
}
