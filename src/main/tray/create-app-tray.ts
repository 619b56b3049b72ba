import { join } from 'node:path'
import { app, Menu, type MenuItemConstructorOptions, nativeImage, Tray } from 'electron'
import type { AuthState } from '../../bridge/account/auth-state'
import { type ClipRecorderState, isClipRecording } from '../../bridge/clips/clip-recording'
import { computerSystem } from '../../bridge/computer-system'
import type { MeetingsState } from '../../bridge/meetings/upcoming-meeting'
import type { UpdateState } from '../../bridge/updates/update-state'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import type { StateSource } from '../backend/state-source'
import type { Shell } from '../shell/create-shell'
import { type ActionDeps, createTrayActions, type TrayRecorder } from './create-tray-actions'
import { createTrayPainter } from './create-tray-painter'
import { trayStatus, trayUpdate } from './tray-status'

const log = logger.create('tray')

type Deps = {
  readonly recorder: TrayRecorder
  readonly clips: StateSource<ClipRecorderState> & ActionDeps['clips']
  readonly showRecordingWindow: () => void
  readonly meetings: StateSource<MeetingsState> & ActionDeps['meetings']
  readonly updates: StateSource<UpdateState> & ActionDeps['updates'] & { readonly checkFromTray: () => void }
}

/** The tray icon, or on a Mac the menu bar item. It lives until the app quits. */
export function createTray(shell: Shell, { recorder, meetings, updates, clips, showRecordingWindow }: Deps) {
  const { auth, settings, mainWindow, showMessageBox, onWake } = shell
  const system = computerSystem(process.platform)
  const isMac = system === 'mac'
  // A Mac recolours a picture whose name ends in "Template" to match its menu bar.
  const pictures = { idle: trayPicture(isMac ? 'idleTemplate' : 'idle'), recording: trayPicture('recording') }
  const tray = new Tray(pictures.idle)
  const actions = createTrayActions({
    recorder,
    meetings,
    updates,
    clips,
    system,
    showMessageBox,
    openWindow: mainWindow.bringToFront,
    showRecordingWindow,
    checkForUpdates: updates.checkFromTray,
    quit: () => app.quit(),
    log,
  })
  const painter = createTrayPainter(
    {
      setTitle: (title, options) => tray.setTitle(title, options),
      setToolTip: (toolTip) => tray.setToolTip(toolTip),
      setContextMenu: (template) => tray.setContextMenu(createMenu(template)),
    },
    render,
    log,
  )
  let authState: AuthState | null = null
  let showsRecording = false
  let isMenuOpen = false

  function createMenu(template: MenuItemConstructorOptions[]) {
    const menu = Menu.buildFromTemplate(template)
    menu.on('menu-will-show', () => {
      isMenuOpen = true
    })
    menu.on('menu-will-close', () => {
      isMenuOpen = false
      setImmediate(render) // The chosen item acts only after this event, and needs its menu.
    })
    return menu
  }

  function meetingsToShow() {
    const state = meetings.getState()
    return state.status === 'on' && settings.get().menuBarMeeting ? state.meetings : []
  }

  function render() {
    if (tray.isDestroyed()) return painter.stop()
    const status = { ...trayStatus(authState, recorder.getState()), clipRecording: isClipRecording(clips.getState()) }
    if (status.recording !== showsRecording) tray.setImage(status.recording ? pictures.recording : pictures.idle)
    showsRecording = status.recording
    if (isMac && isMenuOpen) return // A Mac closes an open menu that is replaced.
    const update = trayUpdate(updates.getState(), recorder.getState())
    const locale = app.getSystemLocale()
    painter.paint({ status, update, meetings: meetingsToShow(), now: Date.now(), locale, isMac, actions })
  }

  function followAuth(state: AuthState) {
    authState = state
    render()
  }

  auth.onStateChanged(followAuth)
  auth.getState().then(
    (state) => followAuth(authState ?? state), // A state that was pushed meanwhile is newer.
    (error) => log.error('tray.auth_state_failed', { error: errorMessage(error) }),
  )
  const services = [recorder, meetings, updates, clips].map(({ onStateChanged }) => onStateChanged)
  for (const repaintOn of [...services, settings.onChanged, onWake]) repaintOn(render)
  // A Mac opens the menu by itself. Elsewhere a click shows the meetings to somebody who wants them in the tray.
  if (!isMac) tray.on('click', () => (settings.get().menuBarMeeting ? tray.popUpContextMenu() : actions.openWindow()))
  render()
  return tray
}

/** The build draws them beside the bundle, each with a twin of double resolution that Electron finds by its name. */
function trayPicture(name: string) {
  return nativeImage.createFromPath(join(import.meta.dirname, 'tray', `${name}.png`))
}
