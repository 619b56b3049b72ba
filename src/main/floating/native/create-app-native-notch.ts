/*
 * Builds the native notch for this app: it checks the platform and the executable, then passes
 * `createNativeNotch` a way to start a supervised helper process. Each start or restart goes
 * through `spawnHelper`, which ties the child's life to the app's.
 */
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'
import { logger } from '../../backend/logger'
import { notchPlatform } from '../../shell/windows/notch-platform'
import { createNativeNotch, type NativeNotch, type NativeNotchDeps } from './create-native-notch'
import { superviseNotchHelper } from './supervise-notch-helper'

const HELPER_NAME = 'notch-helper'
const MAX_RESTARTS = 3

const log = logger.create('notch')

type Deps = Pick<NativeNotchDeps, 'recorder' | 'openMainWindow' | 'showLiveCall' | 'onShutdown' | 'onStayOpen'>

/** Null anywhere but on a Mac, and where the helper's executable is missing. */
export function createAppNativeNotch(deps: Deps): NativeNotch | null {
  if (notchPlatform() !== 'darwin') return null
  const executable = helperPath()
  if (!existsSync(executable)) {
    log.error('notch_native.missing', { packaged: app.isPackaged })
    return null
  }
  return createNativeNotch({
    ...deps,
    locale: app.getLocale(),
    log,
    startHelper: (events) =>
      superviseNotchHelper({ ...events, spawn: () => spawnHelper(executable), restarts: MAX_RESTARTS, log }),
  })
}

function helperPath(): string {
  // Outside a packaged app, the environment variable takes precedence over the helper in the app's
  // own folder.
  if (app.isPackaged) return join(process.resourcesPath, HELPER_NAME)
  return process.env.VEMRA_NOTCH_HELPER ?? join(app.getAppPath(), 'native', HELPER_NAME)
}

/** It also goes when the app exits without running its shutdown tasks. */
function spawnHelper(executable: string) {
  const child = spawn(executable)
  const kill = () => child.kill('SIGKILL')
  process.once('exit', kill)
  // Without this, each restarted helper would leave another exit listener on `process`.
  child.once('exit', () => process.off('exit', kill))
  return child
}
