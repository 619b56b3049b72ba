import { join } from 'node:path'
import { app } from 'electron'
import type { BuildSettings } from '../backend/build-settings'
import { logger } from '../backend/logger'
import type { Shell } from '../shell/create-shell'
import { systemNotices } from '../shell/system-notices'
import { chooseRecorder, soundOnlyAvailability } from './choose-recorder'
import { followSignOutNotices } from './follow-sign-out-notices'
import { type ChosenEngine, engineFor, recorderFor } from './recorder-for'

const log = logger.create('recorder')

/**
 * The engine that this computer and this build allow; the choice holds for the run. It is a step of its own because
 * loading the SDK is asynchronous, and start-up can't wait once the main window is open.
 */
export async function loadRecordingEngine(build: BuildSettings): Promise<ChosenEngine> {
  const system = { platform: process.platform, arch: process.arch, systemVersion: process.getSystemVersion() }
  const choice = chooseRecorder({ dev: !app.isPackaged, env: process.env, build, ...system })
  const soundOnly = soundOnlyAvailability(choice, system)
  log.info('recorder.sound_only', { availability: soundOnly })
  return { choice, soundOnly, sdk: await engineFor(choice, system.platform, log) }
}

export function createAppRecorder({ backend, settings, mainWindow, quitHooks }: Shell, engine: ChosenEngine) {
  const { vemra, workspace, userData, createRequests } = backend
  const requests = createRequests({ log, subject: 'recorder' }) // Only for the end of the sign-in.
  const { signal } = requests
  const devicesFile = join(userData, 'recording-devices.json')
  const { recorder, devices } = recorderFor(engine, {
    ...quitHooks,
    ...{ vemra, workspace, settings, signal, devicesFile, log },
  })
  followSignOutNotices({ recorder, notices: systemNotices, openMainWindow: mainWindow.bringToFront, log })
  const setActive: typeof recorder.setActive = (signedIn, cause) => {
    requests.setActive(signedIn)
    recorder.setActive(signedIn, cause)
  }
  return { recorder: { ...recorder, setActive }, devices, soundOnly: engine.soundOnly }
}
