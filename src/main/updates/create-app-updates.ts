/*
 * Picks the updater for this run and connects the update state to the rest of the app.
 * `loadUpdater` has to finish first, because its result goes into `createAppUpdates`. That
 * function builds one `updates` object and hands it to the schedule, the notices, the menu and
 * tray checks and the night restart, so they all follow the same state. Without an updater there
 * is no schedule, but the rest is still connected.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app, autoUpdater as systemUpdater } from 'electron'
import type { ClipRecorderState } from '../../bridge/clips/clip-recording'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import type { StateSource } from '../backend/state-source'
import type { Shell } from '../shell/create-shell'
import { systemNotices } from '../shell/system-notices'
import { lookOnSchedule } from './check-rules'
import { chooseSimulatedUpdate, createSimulatedUpdater } from './create-simulated-updater'
import { createUpdates } from './create-updates'
import { followMenuCheck } from './follow-menu-check'
import { followNightRestart } from './follow-night-restart'
import { isReleaseFeed } from './is-release-feed'
import { followTrayCheck, followUpdateNotices } from './update-notices'
import type { Staging, Updater } from './updater'

const FIRST_CHECK_MS = 30_000
const SIMULATED_FIRST_CHECK_MS = 2_000

const log = logger.create('updates')

/**
 * A null `updater` makes the update state "unavailable". A null `staging` means that a finished
 * download counts as ready at once.
 */
export type ChosenUpdater = {
  readonly updater: Updater | null
  readonly staging: Staging | null
  readonly firstCheckMs: number
}

type Recorders = { readonly recorder: StateSource<RecorderState>; readonly clips: StateSource<ClipRecorderState> }

/** A step of its own because loading the library is asynchronous, and start-up can't wait once the window is open. */
export async function loadUpdater(): Promise<ChosenUpdater> {
  const simulated = chooseSimulatedUpdate(!app.isPackaged, process.env)
  if (simulated) {
    log.info('updates.simulated', simulated)
    const updater = createSimulatedUpdater({ ...simulated, quit: () => app.quit(), log })
    return { updater, staging: null, firstCheckMs: SIMULATED_FIRST_CHECK_MS }
  }
  const updater = await loadReleaseUpdater().catch((error) => {
    log.error('updates.not_loaded', { error: errorMessage(error) }) // Everything else works without it.
    return null
  })
  // This is Electron's built-in updater, not the one from electron-updater. Both have an event of
  // this name, and on a Mac the built-in one fires later, once the system's side has the update in
  // place.
  const staging: Staging = { onStaged: (listener) => void systemUpdater.on('update-downloaded', () => listener()) }
  return { updater, staging: updater && process.platform === 'darwin' ? staging : null, firstCheckMs: FIRST_CHECK_MS }
}

async function loadReleaseUpdater(): Promise<Updater | null> {
  // A file that can't be read counts as empty text, so the feed test below decides instead of an
  // exception.
  const config = await readFile(join(process.resourcesPath, 'app-update.yml'), 'utf8').catch(() => '')
  if (!isReleaseFeed(config)) {
    log.warn('updates.not_configured', { expected: 'a release build with an update feed' })
    return null
  }
  // Imported only after the feed test, so a run without a feed doesn't load the library.
  const { autoUpdater } = await import('electron-updater')
  autoUpdater.logger = null
  // A check therefore starts the download by itself, and no code here asks for one.
  autoUpdater.autoDownload = true
  autoUpdater.autoInstallOnAppQuit = true
  autoUpdater.channel = 'latest'
  autoUpdater.allowDowngrade = false // Setting the channel turns this on.
  return autoUpdater
}

/** The updates, with everything that follows them: the schedule, the notices and the night restart. */
export function createAppUpdates(shell: Shell, { recorder, clips }: Recorders, chosen: ChosenUpdater) {
  const { settings, mainWindow, reports, onWake } = shell
  const updates = createUpdates({ ...chosen, recorder, settings, quit: shell.quit, log })
  // Without an updater each scheduled check would only log that it was skipped.
  if (chosen.updater) {
    lookOnSchedule(updates.check, chosen.firstCheckMs)
    onWake(() => updates.check('wake')) // Timers stand still while the computer sleeps.
  }

  const noticeDeps = { updates, notices: systemNotices, openMainWindow: mainWindow.bringToFront, log }
  const readyNotices = followUpdateNotices({ ...noticeDeps, recorder, isMainWindowShowing: mainWindow.isShowing })
  mainWindow.onWentAway(readyNotices.windowChanged)
  app.on('before-quit', readyNotices.quitting)

  followNightRestart({
    updates,
    recorder,
    clips,
    // Passed as functions, so the night restart reads the setting and the unsaved work afresh at
    // every look.
    enabled: () => settings.get().nightUpdate,
    unsavedWork: () => reports.latest().unsavedWork,
    beforeRestart: shell.saveReopenNote,
    onEnabledChanged: settings.onChanged,
    onUnsavedWorkChanged: reports.onUnsavedWorkChanged,
    onWake,
    log,
  })

  return {
    ...updates,
    ...followMenuCheck({ updates, appVersion: app.getVersion(), showMessageBox: shell.showMessageBox, log }),
    ...followTrayCheck(noticeDeps),
  }
}
