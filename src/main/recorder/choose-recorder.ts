import type { SoundOnlyAvailability } from '../../bridge/settings/settings-state'
import type { BuildSettings } from '../backend/build-settings'
import { appNamed } from './engine/app-named'
import { SIMULATED_DEVICES, type SimulationOptions } from './engine/create-simulated-sdk'

/** The first macOS that records the computer's sound without its screen. */
const SOUND_ONLY_MACOS = { major: 14, minor: 2 }
const MACOS_VERSION = /^(\d+)(?:\.(\d+))?/

type SimulatedChoice = SimulationOptions & {
  readonly kind: 'simulated'
  readonly byHandCheckInMs: number | null
  readonly askForWorkspace: boolean
  readonly uploadsFromVemra: boolean
}
export type SdkChoice = {
  readonly kind: 'recall'
  readonly config: { readonly apiUrl: string; readonly moduleName: string }
  /** For trying the SDK in development: its events are written to a folder, and one given token is used. */
  readonly probe: { readonly captureDir: string; readonly uploadToken: string } | null
}
export type RecorderChoice =
  SimulatedChoice | SdkChoice | { readonly kind: 'inert'; readonly status: 'unsupported' | 'not-configured' }

type System = { readonly platform: string; readonly arch: string; readonly systemVersion: string }
type RecorderSettings = Pick<BuildSettings, 'VEMRA_RECORDER_URL' | 'VEMRA_RECORDER_MODULE'>
type Facts = Pick<System, 'platform' | 'arch'> & {
  /** The environment counts only in an app that isn't packaged. */
  readonly dev: boolean
  readonly env: NodeJS.ProcessEnv
  readonly build: RecorderSettings
}

/** Which engine this run gets, if any. */
export function chooseRecorder({ dev, env, build, platform, arch }: Facts): RecorderChoice {
  if (dev && env.VEMRA_SIMULATE_RECORDER === '1') return readSimulation(env)
  if (!isRecordingSupported(platform, arch)) return { kind: 'inert', status: 'unsupported' }
  const config = readRecorderConfig(build)
  if (!config) return { kind: 'inert', status: 'not-configured' }
  return { kind: 'recall', config, probe: dev ? readProbeConfig(env) : null }
}

export function soundOnlyAvailability(choice: RecorderChoice, system: System): SoundOnlyAvailability {
  const { platform, arch, systemVersion } = system
  if (choice.kind === 'simulated' || canRecordSoundOnly(platform, arch, systemVersion)) return 'available'
  return isAppleSilicon(platform, arch) ? 'needs-newer-macos' : 'cannot-record'
}

function readSimulation(env: NodeJS.ProcessEnv): SimulatedChoice {
  const secondsAsMs = (text: string | undefined) => (Number(text) > 0 ? Number(text) * 1000 : null)
  return {
    kind: 'simulated',
    byHandCheckInMs: secondsAsMs(env.VEMRA_SIMULATE_CHECK_IN_SECONDS),
    untilCallStartsMs: secondsAsMs(env.VEMRA_SIMULATE_CALL_AFTER_SECONDS) ?? undefined,
    askForWorkspace: env.VEMRA_SIMULATE_WORKSPACES === '1',
    losesPicture: env.VEMRA_SIMULATE_SOUND_ONLY === '1',
    devices: SIMULATED_DEVICES.find((mode) => mode === env.VEMRA_SIMULATE_DEVICES) ?? 'windows',
    unscheduled: env.VEMRA_SIMULATE_UNSCHEDULED === '1',
    app: simulatedAppOf(env.VEMRA_SIMULATE_APP),
    uploadsFromVemra: env.VEMRA_SIMULATE_UPLOADS_FROM_VEMRA === '1',
  }
}

/** A word that names no known app simulates a call in an unknown one. */
function simulatedAppOf(word: string | undefined) {
  return word ? appNamed(word) : 'meet'
}

function isRecordingSupported(platform: string, arch: string): boolean {
  return platform === 'win32' || isAppleSilicon(platform, arch)
}

function isAppleSilicon(platform: string, arch: string): boolean {
  return platform === 'darwin' && arch === 'arm64'
}

function readRecorderConfig({ VEMRA_RECORDER_URL: apiUrl, VEMRA_RECORDER_MODULE: moduleName }: RecorderSettings) {
  return apiUrl ? { apiUrl, moduleName } : null
}

function readProbeConfig({ VEMRA_PROBE_DIR: captureDir, VEMRA_PROBE_UPLOAD_TOKEN: uploadToken }: NodeJS.ProcessEnv) {
  return captureDir && uploadToken ? { captureDir, uploadToken } : null
}

function canRecordSoundOnly(platform: string, arch: string, systemVersion: string): boolean {
  if (platform === 'win32') return true
  const version = MACOS_VERSION.exec(systemVersion)
  if (!isAppleSilicon(platform, arch) || !version) return false
  const major = Number(version[1])
  const minor = Number(version[2] ?? 0)
  return major > SOUND_ONLY_MACOS.major || (major === SOUND_ONLY_MACOS.major && minor >= SOUND_ONLY_MACOS.minor)
}
