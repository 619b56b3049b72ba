/*
 * Plays Electron's `app` on top of a Chromium process. The first `whenReady` starts Chromium,
 * connects windows and downloads to it, and then emits 'ready'. Quitting runs the other way:
 * 'before-quit', closing the windows, 'will-quit', 'quit', and the end of Chromium and of this
 * process. `stage` tells these paths apart, and falls back to 'ready' when a window or a listener
 * holds the quit back.
 */
import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import type { App } from 'electron'
import { type Chromium, startChromium } from '../chromium'
import { inHome, recordOnly, system } from '../system'
import { attachWindows, closeAllWindows, handleUnknownTarget, windowEvents } from './browser-window'
import { preventable } from './electron-objects'
import { setDisplays } from './screen'
import { followDownloads } from './session'

const APP_FOLDER = process.cwd()
const { version, productName } = JSON.parse(readFileSync(join(APP_FOLDER, 'package.json'), 'utf8'))

const events = new EventEmitter()
const paths = new Map<string, string>()
/**
 * Holds the promise rather than its result, so calls made while Chromium is still starting share
 * that one start.
 */
let chromium: Promise<Chromium> | null = null
let stage: 'starting' | 'ready' | 'quitting' = 'starting'

async function start(): Promise<Chromium> {
  const profile = join(app.getPath('userData'), 'Chromium') // What pages store belongs to the person's data.
  mkdirSync(profile, { recursive: true })
  const started = await startChromium({
    ...system,
    profile,
    onUnknownTarget: (target) => void handleUnknownTarget(target),
    onExit(reason) {
      // While quitting, Chromium is expected to exit. At any other time the host can't go on
      // without it.
      if (stage === 'quitting') return
      console.error(reason)
      process.exit(1)
    },
  })
  if (started.workArea) setDisplays({ id: 1, bounds: started.workArea })
  const downloads = app.getPath('temp')
  mkdirSync(downloads, { recursive: true })
  // Windows must be attached before 'ready' goes out, because creating one throws until then.
  await Promise.all([attachWindows(started), followDownloads(started.browser, downloads)])
  process.send?.({ debuggingAddress: started.debuggingAddress })
  // Set before the event, so that `isReady` is already true for its listeners.
  stage = 'ready'
  events.emit('ready', {}, {})
  return started
}

async function shutDown(exitCode: number) {
  stage = 'quitting'
  events.emit('quit', {}, exitCode)
  // A start that is still under way is awaited first, so its Chromium is ended too. One that
  // failed counts as nothing to end, and the process still exits.
  await (await chromium?.catch(() => null))?.quit()
  process.exit(exitCode)
}

function quit() {
  if (stage === 'quitting') return
  const before = preventable({})
  events.emit('before-quit', before)
  if (before.defaultPrevented) return
  // Set before any window closes: closing the last one emits 'all-closed', which would otherwise
  // be taken for the person closing it and start a second quit.
  stage = 'quitting'
  void closeWindowsAndExit()
}

async function closeWindowsAndExit() {
  if (!(await closeAllWindows())) {
    // A window stayed open, so the app runs on and a later `quit` starts from the beginning.
    stage = 'ready'
    return
  }
  const last = preventable({})
  events.emit('will-quit', last)
  if (last.defaultPrevented) stage = 'ready'
  else void shutDown(Number(process.exitCode ?? 0))
}

export const app = Object.assign(events, {
  name: productName,
  isPackaged: false,
  accessibilitySupportEnabled: false,
  getName: () => productName,
  getVersion: () => version,
  getAppPath: () => APP_FOLDER,
  getLocale: () => 'en-US',
  getSystemLocale: () => 'en-US',
  getPreferredSystemLanguages: () => ['en-US'],
  // Paths that were set win over the defaults. The defaults of 'userData' and 'temp' are worked
  // out on each call, so setting 'appData' also moves 'userData'.
  getPath: (name) => paths.get(name) ?? defaultPath(name),
  setPath(name, path) {
    if (!existsSync(path)) throw new Error('Failed to set path')
    paths.set(name, path)
  },
  isReady: () => stage !== 'starting',
  /** Chromium starts on the first call: by then the app has set its data folder. */
  async whenReady() {
    chromium ??= start()
    await chromium
  },
  quit,
  /** Exits synchronously if Chromium hasn't started yet. */
  exit: (exitCode = 0) => (chromium ? void shutDown(exitCode) : process.exit(exitCode)),
  // The lock belongs to the data folder: hosts with different folders run side by side. A signal
  // from a later one emits 'second-instance' only after this one is ready.
  requestSingleInstanceLock: () =>
    isFirstInstance(app.getPath('userData'), () => void app.whenReady().then(() => events.emit('second-instance'))),
  setAsDefaultProtocolClient: () => true,
  getLoginItemSettings: () => ({ openAtLogin: false }) as Electron.LoginItemSettings,
  getAppMetrics: () => [],
  getGPUInfo: async () => ({}),
  commandLine: { appendSwitch() {}, hasSwitch: () => false } as unknown as App['commandLine'],
  ...recordOnly('app', ['focus', 'relaunch', 'setLoginItemSettings']),
} satisfies Partial<App>) as unknown as App

function defaultPath(name: Parameters<App['getPath']>[0]): string {
  if (name === 'userData') return join(app.getPath('appData'), productName)
  if (name === 'temp') return system.folder ? inHome('', 'temp') : tmpdir()
  if (name === 'home') return inHome(homedir())
  if (name === 'appData') return inHome(homedir(), '.config')
  // The other names become folders in the home folder with a capital: 'downloads' gives
  // `Downloads`.
  return inHome(homedir(), name[0]?.toUpperCase() + name.slice(1))
}

/** Whether this is the only process using that folder. If not, the first one is signalled. */
function isFirstInstance(userData: string, onSecondInstance: () => void): boolean {
  const file = join(userData, 'first-instance')
  const first = runningHost(file)
  if (first) {
    // The signal is all that the first process gets; no arguments of the second one reach it.
    process.kill(first, 'SIGUSR2')
    return false
  }
  mkdirSync(userData, { recursive: true })
  writeFileSync(file, String(process.pid))
  process.on('SIGUSR2', onSecondInstance)
  return true
}

/** The pid may have been reused by another program, which the signal would kill. */
function runningHost(file: string): number | null {
  try {
    const id = readFileSync(file, 'utf8')
    // Linux lists a process's command line here. A pid counts only if that line contains
    // 'register-host'; a process that is gone has no such file, and reading it throws.
    return readFileSync(`/proc/${id}/cmdline`, 'utf8').includes('register-host') ? Number(id) : null
  } catch {
    return null // No earlier instance, or it has exited.
  }
}

windowEvents.on('created', (window) => events.emit('browser-window-created', {}, window))
windowEvents.on('all-closed', () => {
  // `emit` returns false when nobody listens, and then closing the last window quits the app. With
  // a listener, the app decides.
  if (stage !== 'quitting' && !events.emit('window-all-closed')) quit()
})
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, quit)
