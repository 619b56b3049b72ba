/*
 * Turns a check from the menu into one dialog about its outcome. `checkFromMenu` starts a check
 * and waits for the next state that isn't "checking", or answers from the current state if no
 * check started. For a ready update the dialog also offers the restart and reports why one didn't
 * happen. `stage` ties this together and keeps a second request from opening another dialog.
 */
import type { UpdateState } from '../../bridge/updates/update-state'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { MessageBox, ShowMessageBox } from '../backend/message-box'
import type { CheckFailure } from './check-rules'
import type { Updates } from './create-updates'

const FAILURE_DETAILS: Readonly<Record<CheckFailure, string>> = {
  'no-answer': "The update server didn't answer. Vemra tries again later.",
  offline: 'Check your connection, then try again.',
  server: 'The update server has a problem. Vemra tries again later.',
  other: 'Vemra tries again later.',
}

const MENU_CHECK_COPY = {
  upToDate: 'Vemra is up to date',
  upToDateDetail: (version: string) => `Version ${version} is the newest.`,
  downloading: (version: string) => `Downloading Vemra ${version}`,
  downloadingDetail: 'You can keep working. Vemra tells you when it is ready.',
  ready: (version: string) => `Vemra ${version} is ready`,
  readyDetail: 'Restart to install it now. Otherwise it is installed when you quit.',
  readyAfterFailedDetail: "The last restart didn't install it. Try again, or quit Vemra to install it.",
  failed: "Couldn't check for updates",
  failedDetail: (failure: CheckFailure) => FAILURE_DETAILS[failure],
  waitForCall: 'Vemra is recording a call',
  waitForCallDetail: "Vemra can restart once the call you're recording ends.",
  restartFailed: "Couldn't restart",
  restartFailedDetail: 'Quit Vemra to install the update.',
  restartNow: 'Restart now',
  later: 'Later',
  ok: 'OK',
}
const COPY = MENU_CHECK_COPY

type Deps = {
  readonly updates: Updates
  readonly appVersion: string
  readonly showMessageBox: ShowMessageBox
  readonly log: Log
}

/** Answers "Check for Updates…" with a dialog. */
export function followMenuCheck({ updates, appVersion, showMessageBox, log }: Deps) {
  // "waiting" lets the next outcome open the dialog. "answering" lasts until the last dialog is
  // closed, and state changes and menu clicks are ignored meanwhile.
  let stage: 'idle' | 'waiting' | 'answering' = 'idle'

  updates.onStateChanged((state) => stage === 'waiting' && void answer(state))

  async function answer(state: UpdateState) {
    if (state.status === 'checking') return
    // Set before the dialog opens. Otherwise an update that goes from "downloading" to "ready"
    // behind it would open a second one.
    stage = 'answering'
    const box = dialogFor(state, appVersion, updates.failure())
    const chosen = box && (await show(box))
    // OK is also button 0, so the state has to be tested as well. It is the state the dialog was
    // built from, and `restartToUpdate` tests the current one again.
    if (state.status === 'ready' && chosen === 0) await restart()
    stage = 'idle'
  }

  async function show(box: MessageBox): Promise<number | null> {
    try {
      return await showMessageBox(box)
    } catch (error) {
      log.error('updates.menu_check_dialog_failed', { error: errorMessage(error) })
      // Counts as no choice. Letting the error through would leave `stage` at "answering" and
      // block every later menu check.
      return null
    }
  }

  async function restart() {
    try {
      const outcome = await updates.restartToUpdate()
      // A refusal because nothing is ready any more closes without a word; only a call gets an
      // explanation.
      if (outcome.status === 'refused' && outcome.reason === 'call') {
        await show(okBox('info', COPY.waitForCall, COPY.waitForCallDetail))
      }
    } catch (error) {
      log.error('updates.menu_restart_failed', { error: errorMessage(error) })
      await show(okBox('warning', COPY.restartFailed, COPY.restartFailedDetail))
    }
  }

  return {
    checkFromMenu() {
      if (stage !== 'idle') return log.info('updates.menu_check_ignored', { because: 'already-answering' })
      // Has to come before the check, because the updater can send its first event during that
      // call.
      stage = 'waiting'
      // If another check is already running, the state is "checking" and `answer` returns at once.
      // The stage stays "waiting", so the outcome of that check opens the dialog.
      if (!updates.check('menu')) void answer(updates.getState())
    },
  }
}

function dialogFor(state: UpdateState, appVersion: string, failure: CheckFailure | null): MessageBox | null {
  switch (state.status) {
    case 'up-to-date':
      return okBox('info', COPY.upToDate, COPY.upToDateDetail(appVersion))
    case 'downloading':
      return okBox('info', COPY.downloading(state.version), COPY.downloadingDetail)
    case 'failed':
      return okBox('warning', COPY.failed, COPY.failedDetail(failure ?? 'other'))
    case 'ready': {
      const detail = state.installFailed ? COPY.readyAfterFailedDetail : COPY.readyDetail
      // The order is fixed: `answer` takes index 0 as the restart.
      return { type: 'info', message: COPY.ready(state.version), detail, buttons: [COPY.restartNow, COPY.later] }
    }
    default:
      return null
  }
}

function okBox(type: MessageBox['type'], message: string, detail: string): MessageBox {
  return { type, message, detail, buttons: [COPY.ok] }
}
