/*
 * Translates action names sent by the helper into calls on the recorder, the app's windows or the
 * reminder cards. Both handlers look the name up, run the matching call and catch its failure,
 * whether thrown or rejected, so callers need not wait for them. Failures come back to the person
 * through `showNotice`.
 */
import {
  CARD_COPY,
  type CardAnswer,
  type MeetingCardState,
  PRESS_FAILED_COPY,
} from '../../../bridge/meetings/meeting-card'
import { ACTION_FAILED_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { StateSource } from '../../backend/state-source'

type CardPress = keyof typeof PRESS_FAILED_COPY

/**
 * A `Map`, so that a name such as 'constructor' finds nothing, as it would not with a plain
 * object.
 */
const REMINDER_ACTIONS = new Map<string, CardPress>([
  ['join', 'join'],
  ['remind-at-start', 'remindAtStart'],
  ['dismiss', 'dismiss'],
])

export type NotchCards = StateSource<MeetingCardState> &
  Readonly<Record<CardPress, (key: string) => CardAnswer | Promise<CardAnswer>>>

export type ActionDeps = {
  readonly recorder: StateSource<RecorderState> &
    Readonly<Record<'recordCall' | 'dismissCall', (meetingId: string) => unknown>> &
    Readonly<Record<'pause' | 'resume' | 'stop', () => unknown>>
  readonly openMainWindow: () => unknown
  readonly showLiveCall: () => unknown
  readonly log: Log
}
type Notices = {
  readonly showNotice: (text: string) => void
  readonly showsReminder: () => boolean
}
type CallAction = {
  /**
   * Without it, the action is allowed in any state.
   */
  readonly allowedWhile?: RecorderState['status']
  readonly run: (meetingId: string) => unknown
  readonly failed: string
}

/** What a press in the native notch does. A failure shows there as a notice. */
export function createHelperActions(deps: ActionDeps, { showNotice, showsReminder }: Notices) {
  const { recorder, openMainWindow, showLiveCall, log } = deps
  const callActions = new Map<string, CallAction>([
    ['record', { allowedWhile: 'call-detected', run: recorder.recordCall, failed: ACTION_FAILED_COPY.record }],
    ['not-now', { allowedWhile: 'call-detected', run: recorder.dismissCall, failed: ACTION_FAILED_COPY.dismiss }],
    ['pause', { allowedWhile: 'recording', run: () => recorder.pause(), failed: ACTION_FAILED_COPY.pause }],
    ['resume', { allowedWhile: 'recording', run: () => recorder.resume(), failed: ACTION_FAILED_COPY.resume }],
    ['stop', { allowedWhile: 'recording', run: () => recorder.stop(), failed: ACTION_FAILED_COPY.stop }],
    ['open-vemra', { run: () => openMainWindow(), failed: ACTION_FAILED_COPY.open }],
    ['see-transcript', { run: () => showLiveCall(), failed: ACTION_FAILED_COPY.showLiveCall }],
  ])

  // The state is read at the time of the press, because the helper may still show buttons of an
  // earlier one. An unknown name is logged and dropped.
  async function callAction(action: string) {
    const state = recorder.getState()
    const { status } = state
    log.info('notch_native.action', { action, status })
    const known = callActions.get(action)
    if (!known) return
    // For 'stop' during 'call-detected', 'recording' differs from the status and the press is
    // refused. Without `allowedWhile`, the status is compared with itself and passes.
    if ((known.allowedWhile ?? status) !== status) return log.warn('notch_native.action_refused', { action, status })
    try {
      // Awaited so that a rejected promise also reaches the catch. States without a meeting pass
      // an empty id.
      await known.run('meeting' in state ? state.meeting.id : '')
    } catch (error) {
      log.error('notch_native.action_failed', { action, error: errorMessage(error) })
      showNotice(known.failed)
    }
  }

  async function reminderAction(cards: NotchCards | null, action: string, key: string) {
    log.info('notch_native.reminder_action', { action })
    const press = REMINDER_ACTIONS.get(action)
    if (!press) return log.error('notch_native.reminder_action_failed', { action, error: 'Unknown action' })
    try {
      // Only 'ok' counts as success. With no cards followed yet, the result is undefined and is
      // handled like a stale card.
      if ((await cards?.[press](key))?.status === 'ok') return
      log.warn('notch_native.reminder_action_refused', { action })
      // Checked after the wait, since a call may have replaced the reminder by then and the notice
      // would appear in the wrong view.
      if (showsReminder()) showNotice(CARD_COPY.stale)
    } catch (error) {
      log.error('notch_native.reminder_action_failed', { action, error: errorMessage(error) })
      if (showsReminder()) showNotice(PRESS_FAILED_COPY[press])
    }
  }

  return { callAction, reminderAction }
}
