/*
 * Decides whether a clip may use screen, camera and microphone, and leads the person to the right
 * settings page when it may not. Before a clip, `missing` asks the system where it can and names
 * the first permission that is lacking; `recheck` then compares the present status with the last
 * one seen. The two share `lastSeen`, and `openSettings` leaves a mark that changes what a later
 * recheck of the screen answers. The functions outside the factory hold no state and judge
 * failures, sound support and media requests by their arguments.
 */
import type { CaptureFailure } from '../../../bridge/clips/capture-messages'
import {
  CLIP_PERMISSIONS,
  type ClipPermission,
  type ClipPermissionStatus,
  type ComputerSoundSupport,
  type PermissionRecheck,
} from '../../../bridge/clips/clip-recording'
import { computerSystem } from '../../../bridge/computer-system'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

const FIRST_MAC_MAJOR = 13

const MAC_SETTINGS = {
  screen: 'x-apple.systempreferences:com.apple.preference.security?Privacy_ScreenCapture',
  camera: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Camera',
  microphone: 'x-apple.systempreferences:com.apple.preference.security?Privacy_Microphone',
}
/**
 * The null means that there is no page to open: `openSettings` rejects, and `canOpenSettings` is
 * false.
 */
const WINDOWS_SETTINGS = {
  screen: null,
  camera: 'ms-settings:privacy-webcam',
  microphone: 'ms-settings:privacy-microphone',
}

const CLIP_PERMISSION_COPY = {
  mac: {
    screen: 'To record the screen, allow Vemra in System Settings, under Privacy & Security, Screen Recording.',
    camera: 'To use the camera, allow Vemra in System Settings, under Privacy & Security, Camera.',
    microphone: 'To use the microphone, allow Vemra in System Settings, under Privacy & Security, Microphone.',
  },
  windows: {
    screen: 'Windows didn’t let Vemra record the screen.',
    camera: 'To use the camera, let desktop apps access it in Settings, under Privacy & security, Camera.',
    microphone: 'To use the microphone, let desktop apps access it in Settings, under Privacy & security, Microphone.',
  },
  reopen: 'Once you have allowed screen recording, quit and reopen Vemra for it to take effect.',
}
const COMPUTER_SOUND_COPY = {
  elsewhere: 'The computer’s sound can be recorded on Mac and Windows only',
  oldMac: `Recording the computer’s sound needs macOS ${FIRST_MAC_MAJOR} or later`,
}

/**
 * A system word without an entry here becomes 'unknown' in `statusOf`, which on a Mac counts as
 * not allowed.
 */
const STATUS_WORDS: Readonly<Record<string, ClipPermissionStatus>> = {
  granted: 'allowed',
  denied: 'denied',
  restricted: 'restricted',
  'not-determined': 'not-asked',
}
/**
 * A failure without an entry has no settings page to offer, so `settingsPermissionFor` answers
 * null for it.
 */
const REFUSED_PERMISSIONS: Partial<Record<CaptureFailure, ClipPermission>> = {
  'display-refused': 'screen',
  'camera-refused': 'camera',
  'microphone-refused': 'microphone',
}

export type ClipPermissions = ReturnType<typeof createClipPermissions>

type Deps = {
  readonly platform: string
  readonly accessStatus: (permission: ClipPermission) => string
  readonly askForAccess: (device: 'camera' | 'microphone') => Promise<boolean>
  /** Makes a Mac ask the person for screen recording. */
  readonly requestScreen: () => Promise<unknown>
  readonly openExternal: (address: string) => Promise<void>
  readonly log: Log
}

/** What the system lets Vemra record, and the way to its settings. */
export function createClipPermissions({
  platform,
  accessStatus,
  askForAccess,
  requestScreen,
  openExternal,
  log,
}: Deps) {
  const system = computerSystem(platform)
  const lastSeen = new Map<ClipPermission, ClipPermissionStatus>()
  // Nothing sets this back, so it holds for as long as this object lives.
  let wasScreenSettingsOpened = false

  const statusOf = (permission: ClipPermission) => STATUS_WORDS[accessStatus(permission)] ?? 'unknown'
  // Folds in the looser rule of `isAllowed`: an undetermined microphone on Windows is 'allowed'
  // here, though `statusOf` says 'not-asked'.
  const statusNow = (permission: ClipPermission) => (isAllowed(permission) ? 'allowed' : statusOf(permission))
  const message = (permission: ClipPermission) =>
    CLIP_PERMISSION_COPY[system === 'windows' ? system : 'mac'][permission]

  function isAllowed(permission: ClipPermission): boolean {
    // A Mac needs an explicit grant, so an unknown status blocks. On Windows only a denied camera
    // or microphone does, and on other systems nothing does.
    if (system === 'mac') return statusOf(permission) === 'allowed'
    return system === 'other' || permission === 'screen' || statusOf(permission) !== 'denied'
  }

  async function ask(permission: ClipPermission): Promise<boolean> {
    if (isAllowed(permission)) return true
    if (system !== 'mac') return false
    // A camera or microphone that was already denied or restricted isn't asked for again; the
    // person has to change it in the settings.
    if (permission !== 'screen') return statusOf(permission) === 'not-asked' && askForAccess(permission)
    // The outcome of the request itself isn't used. A rejection is only logged, and the status
    // read afterwards decides.
    await requestScreen().catch((error) =>
      log.warn('clips.screen_permission_ask_failed', { error: errorMessage(error) }),
    )
    return isAllowed(permission)
  }

  return {
    message,

    /** The first needed permission that is missing after the system has asked the person, where it does. */
    async missing(needs: Readonly<Record<ClipPermission, boolean>>): Promise<ClipPermission | null> {
      // Goes one by one in the order of the list and waits for each answer, so two questions never
      // overlap. It stops at the first one missing, and the later ones aren't asked for until the
      // next try.
      for (const permission of CLIP_PERMISSIONS) {
        if (!needs[permission] || (await ask(permission))) continue
        // Gives `recheck` a status to compare with, so that it logs a change and not the same
        // refusal again.
        lastSeen.set(permission, statusNow(permission))
        return permission
      }
      return null
    },

    recheck(permission: ClipPermission): PermissionRecheck {
      const before = lastSeen.get(permission) ?? null
      const now = statusNow(permission)
      if (now !== before) log.info('clips.permission_rechecked', { permission, before, now })
      lastSeen.set(permission, now)
      if (now === 'allowed') return { status: 'allowed' }
      // A Mac goes on reporting the old status of the screen until the app is started again.
      if (permission === 'screen' && wasScreenSettingsOpened) {
        // Until the settings were opened from here, a missing screen permission is reported as
        // 'missing', like the others.
        return { status: 'reopen', message: CLIP_PERMISSION_COPY.reopen }
      }
      return { status: 'missing', message: message(permission) }
    },

    async openSettings(permission: ClipPermission) {
      const address = settingsAddress(permission, platform)
      if (!address) throw new Error(`No system settings for ${permission} on ${platform}`)
      // Only the screen needs the mark, because a changed camera or microphone status shows up
      // without a restart.
      if (permission === 'screen') wasScreenSettingsOpened = true
      await openExternal(address)
    },

    statuses() {
      if (system === 'other') return { system: null, permissions: [] }
      // Shows the system's own status, not the looser one of `statusNow`, so an undetermined
      // camera on Windows is listed as 'not-asked' although it doesn't block a clip.
      const permissions = CLIP_PERMISSIONS.map((permission) => ({
        permission,
        status: system === 'windows' && permission === 'screen' ? 'allowed' : statusOf(permission),
        canOpenSettings: hasSystemSettings(permission, platform),
      }))
      return { system, permissions }
    },
  }
}

function settingsAddress(permission: ClipPermission, platform: string): string | null {
  if (platform === 'darwin') return MAC_SETTINGS[permission]
  return platform === 'win32' ? WINDOWS_SETTINGS[permission] : null
}

function hasSystemSettings(permission: ClipPermission, platform: string): boolean {
  return settingsAddress(permission, platform) !== null
}

/** The permission whose settings page may set a failure right. */
export function settingsPermissionFor(reason: CaptureFailure, platform: string): ClipPermission | null {
  const permission = REFUSED_PERMISSIONS[reason]
  // A refused display on Windows maps to 'screen', which has no settings page there, so the answer
  // is null.
  return permission && hasSystemSettings(permission, platform) ? permission : null
}

export function computerSoundSupport(platform: string, systemVersion: string): ComputerSoundSupport {
  if (platform === 'win32') return { status: 'available' }
  if (platform !== 'darwin') return { status: 'unavailable', message: COMPUTER_SOUND_COPY.elsewhere }
  // Compares the major number only: '14.2.1' gives 14 and passes, '12.7' gives 12 and doesn't. A
  // version that isn't a number gives NaN, which also fails the comparison.
  const isRecent = Number(systemVersion.split('.')[0]) >= FIRST_MAC_MAJOR
  return isRecent ? { status: 'available' } : { status: 'unavailable', message: COMPUTER_SOUND_COPY.oldMac }
}

type MediaRequest = {
  readonly permission: string
  readonly mediaTypes?: readonly string[]
  readonly fromCaptureWindow: boolean
  readonly fromBubble?: boolean
}

/** The capture page may have screen, camera and microphone, the bubble the camera, and any other page nothing. */
export function allowsCapturePermission(request: MediaRequest): boolean {
  const { permission, mediaTypes = [], fromCaptureWindow, fromBubble = false } = request
  // Judged before the media types, which play no part in a display request.
  if (permission === 'display-capture') return fromCaptureWindow
  if (permission !== 'media') return false
  if (fromCaptureWindow) return mediaTypes.every((type) => type === 'audio' || type === 'video')
  // The length check keeps out a request that names no type, since `every` is true for an empty
  // list. One 'audio' among the types refuses the whole request.
  return fromBubble && mediaTypes.length > 0 && mediaTypes.every((type) => type === 'video')
}
