/*
 * Connects the login item and the offer to move the app with Electron, the settings and one shared
 * log. Both work from the same facts about this copy of the app, which `thisInstallation` reads
 * afresh for each.
 */
import { app, shell } from 'electron'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import type { ShowMessageBox } from '../backend/message-box'
import type { StateSource } from '../backend/state-source'
import type { SettingsStore } from '../shell/settings/create-settings-store'
import { createLoginItem, type Installation } from './create-login-item'
import { offerMoveToApplications, shouldOfferMove } from './offer-move-to-applications'

const log = logger.create('login-item')

export function createAppLoginItem(settings: SettingsStore) {
  const loginItem = createLoginItem({
    ...thisInstallation(),
    host: app,
    execPath: process.execPath,
    settings,
    // Not `openOutside`, which drops the systems' own schemes. The address is fixed: no page chooses it.
    openExternal: (address) => shell.openExternal(address),
    log,
  })
  // A default that fails must not cost the caller the login item, whose state can still be read
  // and set.
  try {
    loginItem.applyDefaultIfNeeded()
  } catch (error) {
    log.error('open_at_login.default_failed', { error: errorMessage(error) }) // The next start tries again.
  }
  return loginItem
}

export async function offerMoveIfWanted(
  settings: SettingsStore,
  recorder: StateSource<RecorderState>,
  showMessageBox: ShowMessageBox,
) {
  // This reads the recorder before the question; `recorder` is also handed on, to be read again
  // after the answer.
  if (!shouldOfferMove(thisInstallation(), settings.get().moveToApplicationsDeclined, recorder.getState())) return
  await offerMoveToApplications({
    host: {
      moveToApplicationsFolder: (options) => app.moveToApplicationsFolder(options),
      showMessageBox,
    },
    settings,
    recorder,
    log,
  })
}

function thisInstallation(): Installation {
  const { platform } = process
  // `isInApplicationsFolder` exists on macOS only, so the platform has to be checked first.
  return { platform, isPackaged: app.isPackaged, inApplications: platform === 'darwin' && app.isInApplicationsFolder() }
}
