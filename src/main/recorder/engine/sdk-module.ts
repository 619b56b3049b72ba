import type { AudioDirection } from '../../../bridge/recorder/recording-devices-state'

/** A meeting window, or the recording of the computer's sound. Its facts arrive bit by bit. */
export type SdkWindow = {
  readonly id: string
  readonly title?: string | null
  readonly link?: string | null
  readonly platform?: string | null
}

export type SdkEvents = {
  'meeting-detected': { window: SdkWindow }
  'meeting-updated': { window: SdkWindow }
  'meeting-closed': { window: SdkWindow }
  'recording-started': { window: SdkWindow }
  'recording-ended': { window: SdkWindow }
  'realtime-event': { window: SdkWindow; event: string; data: unknown }
  'permission-status': { permission: string; granted: boolean }
  'compliance-message-status': { window: SdkWindow; status: string }
  'media-capture-status': { window: SdkWindow; type: 'audio' | 'video'; capturing: boolean }
  'provider-error': { provider: string }
  error: { window?: SdkWindow; message: string }
  shutdown: { code: number | null; signal: string | null }
}

export const SDK_EVENTS: readonly (keyof SdkEvents)[] = [
  'meeting-detected',
  'meeting-updated',
  'meeting-closed',
  'recording-started',
  'recording-ended',
  'realtime-event',
  'permission-status',
  'compliance-message-status',
  'media-capture-status',
  'provider-error',
  'error',
  'shutdown',
]

/** What Vemra expects of the module that `VEMRA_RECORDER_MODULE` names. */
export type SdkModule = {
  addEventListener<Name extends keyof SdkEvents>(name: Name, listener: (payload: SdkEvents[Name]) => void): void
  init(options: { apiUrl: string; acquirePermissionsOnStartup: string[] }): Promise<unknown>
  startRecording(options: { windowId: string; uploadToken: string }): Promise<unknown>
  stopRecording(options: { windowId: string }): Promise<unknown>
  pauseRecording(options: { windowId: string }): Promise<unknown>
  resumeRecording(options: { windowId: string }): Promise<unknown>
  prepareDesktopAudioRecording(): Promise<string>
  listDevices(): Promise<readonly unknown[]>
  setDesktopAudioDevice(deviceId: string | null, direction: AudioDirection): Promise<unknown>
  requestPermission(permission: string): Promise<unknown>
  shutdown(): Promise<unknown>
}

/** The SDK brings native code, so it is loaded at run time and never bundled. `name` is a package or a file URL. */
export async function loadSdkModule(name: string): Promise<SdkModule> {
  if (!name) throw new Error('VEMRA_RECORDER_MODULE is not set')
  const loaded = await import(/* @vite-ignore */ name)
  const sdk = loaded.default ?? loaded
  if (typeof sdk.init !== 'function') throw new Error('VEMRA_RECORDER_MODULE does not name a recording SDK')
  return sdk
}
