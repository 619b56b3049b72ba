/*
 * Asks whether to move the Mac app into the Applications folder, and moves it on a yes. Callers
 * check `shouldOfferMove` first, because `offerMoveToApplications` itself looks again only at the
 * recorder. Each way out logs its outcome, and all but a finished move return 'stayed'.
 */
import type { App } from 'electron'
import { busyRecording, type RecorderState } from '../../bridge/recorder/recorder-state'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { ShowMessageBox } from '../backend/message-box'
import type { SettingsStore } from '../shell/settings/create-settings-store'
import { type Installation, loginItemAvailability } from './create-login-item'

/**
 * Searched for in the error's text, the only thing here that tells a cancelled move from a failed
 * one.
 */
const CANCELLED_MOVE = 'User rejected the authorization request'

const MOVE_TO_APPLICATIONS_COPY = {
  question: 'Move Vemra to your Applications folder?',
  detail: 'From there it can open when you log in and keep itself up to date. Vemra restarts after the move.',
  move: 'Move to Applications',
  notNow: 'Not now',
  failed: "Couldn't move Vemra",
  failedDetail: 'Quit Vemra, drag it into your Applications folder and open it from there.',
  recording: 'Vemra is recording a call',
  recordingDetail: 'Moving it would end the recording. Vemra asks again the next time it starts.',
  ok: 'OK',
}

type Deps = {
  readonly host: Pick<App, 'moveToApplicationsFolder'> & { readonly showMessageBox: ShowMessageBox }
  readonly settings: Pick<SettingsStore, 'declineMoveToApplications'>
  readonly recorder: { readonly getState: () => RecorderState }
  readonly log: Log
}

/**
 * A busy recorder only puts the offer off, while `declined` ends it.
 */
export function shouldOfferMove(installation: Installation, declined: boolean | undefined, recorder: RecorderState) {
  return loginItemAvailability(installation) === 'outside-applications' && !declined && !busyRecording(recorder)
}

/** A Mac copy outside the Applications folder can't open at login. After a move the system restarts the app. */
export async function offerMoveToApplications({ host, settings, recorder, log }: Deps): Promise<'moved' | 'stayed'> {
  const copy = MOVE_TO_APPLICATIONS_COPY
  // The dialog answers with an index into this array, so the move must stay first.
  const buttons = [copy.move, copy.notNow]
  const chosen = await host.showMessageBox({ type: 'question', message: copy.question, detail: copy.detail, buttons })
  if (chosen !== 0) {
    log.info('move_to_applications.declined')
    settings.declineMoveToApplications()
    return 'stayed'
  }
  // Asked after the answer because a call can begin while the dialog is open. Nothing is saved
  // here, so a later start can ask again.
  if (busyRecording(recorder.getState())) {
    log.warn('move_to_applications.recording')
    await host.showMessageBox({
      type: 'info',
      message: copy.recording,
      detail: copy.recordingDetail,
      buttons: [copy.ok],
    })
    return 'stayed'
  }

  try {
    const isMoved = host.moveToApplicationsFolder({
      // Called when Applications already holds an app of this name; true lets Electron go on with
      // the move.
      conflictHandler(conflictType) {
        log.info('move_to_applications.conflict', { conflictType })
        return true
      },
    })
    // False goes on to the cancelled exit at the end, as does the matching error in the `catch`.
    if (isMoved) {
      log.info('move_to_applications.moved')
      return 'moved'
    }
  } catch (error) {
    if (!errorMessage(error).includes(CANCELLED_MOVE)) {
      log.error('move_to_applications.failed', { error: errorMessage(error) })
      await host.showMessageBox({
        type: 'warning',
        message: copy.failed,
        detail: copy.failedDetail,
        buttons: [copy.ok],
      })
      return 'stayed'
    }
  }
  log.warn('move_to_applications.cancelled') // Electron reports this either by throwing or by returning false.
  return 'stayed'
}
