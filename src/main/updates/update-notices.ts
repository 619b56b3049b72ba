// System notices about updates, for a person who isn't looking at the main window.
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { type ReadyUpdate, type UpdateState, updateWaitsFor } from '../../bridge/updates/update-state'
import type { Log } from '../backend/logger'
import type { StateSource } from '../backend/state-source'
import type { systemNotices } from '../shell/system-notices'
import type { Updates } from './create-updates'

const UP_TO_DATE_NOTICE = 'Vemra is up to date.'
const CHECK_FAILED_NOTICE = "Couldn't check for updates. Vemra tries again later."
const foundNoticeText = (version: string) => `Vemra ${version} is downloading.`
const updateNoticeText = (version: string) => `Vemra ${version} is ready. Open Vemra to restart and install it.`

type Deps = {
  readonly updates: Updates
  readonly notices: typeof systemNotices
  readonly openMainWindow: () => void
  readonly log: Log
}
type ReadyDeps = Deps & { readonly recorder: StateSource<RecorderState>; readonly isMainWindowShowing: () => boolean }

/** Answers the tray's "Check for updates…" with a notice. */
export function followTrayCheck(deps: Deps) {
  const { updates, notices, log } = deps
  let isWaiting = false

  function answer(state: UpdateState) {
    if (state.status === 'checking') return
    isWaiting = false
    const text = checkNoticeText(state)
    if (!text) return
    if (notices.isSupported()) showNotice(text, deps)
    else log.info('updates.tray_check_not_shown', { because: 'notifications-unsupported' })
  }
  updates.onStateChanged((state) => isWaiting && answer(state))

  return {
    checkFromTray() {
      if (isWaiting) return log.info('updates.tray_check_ignored', { because: 'already-waiting' })
      isWaiting = true
      if (updates.check('tray')) return
      const state = updates.getState()
      if (state.status === 'checking' || state.status === 'failed') return answer(state)
      isWaiting = false
      log.info('updates.tray_check_ignored', { because: state.status })
    },
  }
}

function checkNoticeText(state: UpdateState): string | null {
  if (state.status === 'downloading') return foundNoticeText(state.version)
  if (state.status === 'up-to-date') return UP_TO_DATE_NOTICE
  return state.status === 'failed' ? CHECK_FAILED_NOTICE : null
}

/** Announces each ready version once, as soon as no window shows its card and no call would be disturbed. */
export function followUpdateNotices(deps: ReadyDeps) {
  const { updates, recorder, notices, isMainWindowShowing, log } = deps
  let toldVersion: string | null = null
  let isQuitting = false
  let hasWarned = false

  function shouldNotify({ version, dismissed }: ReadyUpdate): boolean {
    return !dismissed && version !== toldVersion && !isMainWindowShowing() && !updateWaitsFor(recorder.getState())
  }

  function notifyIfDue() {
    const state = updates.getState()
    if (isQuitting || updates.isRestarting() || state.status !== 'ready' || !shouldNotify(state)) return
    if (notices.isSupported()) {
      toldVersion = state.version
      showNotice(updateNoticeText(state.version), deps)
      log.info('updates.notified', { version: state.version })
    } else if (!hasWarned) {
      hasWarned = true
      log.warn('updates.notifications_unsupported')
    }
  }

  updates.onStateChanged(notifyIfDue)
  recorder.onStateChanged(notifyIfDue)
  notifyIfDue()
  return {
    windowChanged: notifyIfDue,
    quitting() {
      isQuitting = true
    },
  }
}

function showNotice(text: string, { notices, openMainWindow }: Deps) {
  const notice = notices.create(text)
  notice.onClick(openMainWindow)
  notice.show()
}
