/*
 * Derives the whole setup view from its inputs on each call and keeps no state. The source and the
 * switches follow the choices, while the selected window and camera, and whether a start is
 * possible, come from `resolvedSetup`. Each row takes one of four forms: window tiles, a picker, a
 * switch, or a failure with a retry.
 */
import { pickedArea } from '../../../bridge/clips/clip-area'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import { DEFAULT_MICROPHONE_ID } from '../../../bridge/clips/clip-recording'
import {
  type ClipShortcut,
  type ComputerSoundCheck,
  computerSoundBlocked,
  microphoneOptions,
  NO_MICROPHONE,
  pickedId,
  resolvedSetup,
  SETUP_SOURCES,
  type Setup,
  type SetupProblem,
  sourceHint,
} from '../../../bridge/clips/clip-setup'
import { collapseWhiteSpace } from '../../../bridge/collapse-white-space'
import type { ClipSetupView, SetupRow } from '../../backend/clip-notch-protocol'

/** The option that stands for the choice `NO_MICROPHONE`. */
export const NO_MICROPHONE_OPTION = 'none'
/**
 * Counted in code points, with the ellipsis included.
 */
const SHOWN_MAX = 120

type SetupInputs = Setup & {
  readonly sound: ComputerSoundCheck
  readonly shortcut: ClipShortcut
  readonly problem: SetupProblem | null
  /** A start is on its way. */
  readonly pending: boolean
}

/** The setup as the native notch draws it. */
export function clipSetupViewOf(inputs: SetupInputs): ClipSetupView {
  const { choices, area, shortcut, problem, pending } = inputs
  return {
    kind: 'clip-setup',
    title: COPY.title,
    shortcut: shortcut.available ? COPY.fromAnywhere(shortcut.label) : null,
    group: COPY.group,
    sources: SETUP_SOURCES.map((kind) => ({
      kind,
      label: COPY.sources[kind],
      hint: shown(sourceHint(kind, inputs)),
      selected: kind === choices.kind,
    })),
    rows: rowsOf(inputs),
    note: choices.kind === 'area' && !pickedArea(area) ? COPY.areaNote : null,
    problem: problem?.message ?? null,
    settings: settingsLabel(problem),
    start: COPY.start,
    canStart: resolvedSetup(inputs).request !== null && !pending,
    close: COPY.close,
  }
}

function settingsLabel(problem: SetupProblem | null): string | null {
  // Checked first, so a problem that has both a permission and `reopen` gets the label for
  // reopening.
  if (problem?.reopen) return COPY.reopen
  return problem?.permission ? COPY.openSettings : null
}

function rowsOf(inputs: SetupInputs): SetupRow[] {
  const { choices, windows, devices, sound } = inputs
  const { windowId, cameraId } = resolvedSetup(inputs)
  const recordsScreen = choices.kind !== 'camera'
  // The order here is the order of the rows. A camera clip needs its camera and has no bubble to
  // switch; other clips show the camera only while the bubble is chosen. A window's clip with a
  // bubble therefore has five rows: window, bubble, camera, microphone and computer sound.
  return [
    ...(choices.kind === 'window' ? [windowRow(windows, windowId)] : []),
    ...(recordsScreen ? [switchRow('bubble', COPY.bubble, choices.bubble, null)] : []),
    ...(!recordsScreen || choices.bubble ? [cameraRow(devices, cameraId)] : []),
    microphoneRow(devices, choices.microphoneId),
    switchRow('computer-sound', COPY.computerSound, choices.computerSound, computerSoundBlocked(sound, recordsScreen)),
  ]
}

function windowRow(windows: Setup['windows'], windowId: string): SetupRow {
  const row = { id: 'window', label: COPY.window }
  // The failure has to come before the next check, which would show it as loading, without a
  // retry.
  if (windows.status === 'failed') return { ...row, ...failedRow(COPY.windowsFailed, 'retry-windows') }
  if (windows.status !== 'ready') return { ...row, ...disabledPicker(COPY.loading) }
  if (windows.items.length === 0) return { ...row, ...disabledPicker(COPY.noWindows) }
  const tiles = windows.items.map(({ id, app, name }) => ({
    id,
    name: shown(name),
    label: shown(COPY.windowTile(app, name)),
  }))
  // An empty id means that no window is selected, which the view states as null.
  return { ...row, kind: 'windows', tiles, selected: windowId || null }
}

function cameraRow(devices: Setup['devices'], cameraId: string): SetupRow {
  const row = { id: 'camera', label: COPY.camera }
  if (devices.status === 'failed') return { ...row, ...failedRow(COPY.devicesFailed, 'retry-devices') }
  if (devices.status !== 'ready') return { ...row, ...disabledPicker(COPY.loading) }
  const { cameras } = devices.items
  return { ...row, ...(cameras.length > 0 ? picker(cameras, cameraId) : disabledPicker(COPY.noCamera)) }
}

function microphoneRow(devices: Setup['devices'], microphoneId: string): SetupRow {
  const row = { id: 'microphone', label: COPY.microphone }
  if (devices.status === 'failed') return { ...row, ...failedRow(COPY.devicesFailed, 'retry-devices') }
  // Applied to the options and to the choice alike, since `pickedId` could not match the two if
  // only one were translated.
  const optionId = (choice: string) => (choice === NO_MICROPHONE ? NO_MICROPHONE_OPTION : choice)
  // Unlike the camera's row, this one stays an enabled picker while the devices load, with
  // whatever options there are by then.
  const options = microphoneOptions(devices).map(({ id, label }) => ({ id: optionId(id), label }))
  return { ...row, ...picker(options, pickedId(options, optionId(microphoneId), DEFAULT_MICROPHONE_ID)) }
}

function picker(options: readonly { readonly id: string; readonly label: string }[], selected: string) {
  // An id that isn't among the options gives an empty text instead of an error.
  const value = options.find(({ id }) => id === selected)?.label ?? ''
  return { kind: 'picker', value, options, selected, enabled: true } as const
}

function disabledPicker(value: string) {
  return { kind: 'picker', value, options: [], selected: null, enabled: false } as const
}

function failedRow(message: string, action: 'retry-windows' | 'retry-devices') {
  return { kind: 'failed', message, retry: { action, label: COPY.tryAgain } } as const
}

function switchRow(id: string, label: string, isChosen: boolean, reason: string | null): SetupRow {
  // A reason turns the switch off and locks it, even when it was chosen. The choice itself stays
  // as it was, so the switch is on again once the reason is gone.
  return { kind: 'switch', id, label, on: isChosen && reason === null, enabled: reason === null, reason }
}

/** A window's title is another app's text: it can be of any length, and hold line breaks. */
function shown(text: string): string {
  // Spreading splits the text by code points, so the cut can't halve a surrogate pair. A text of
  // 121 keeps its first 119 and gets the ellipsis, which makes 120.
  const letters = [...collapseWhiteSpace(text)]
  return letters.length > SHOWN_MAX ? `${letters.slice(0, SHOWN_MAX - 1).join('')}…` : letters.join('')
}
