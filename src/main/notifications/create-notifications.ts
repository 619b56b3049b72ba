/*
 * Holds the state of the notifications area and tells listeners when it changes. A refused
 * reminder raises a notice in that state, and a dismissal or a test notification that shows takes
 * it down. The test notification waits for a show, a failure or a time limit, whichever comes
 * first. The settings address is worked out once from the system, and decides both
 * `canOpenSettings` and whether `openSettings` throws.
 */
import { type ComputerSystem, computerSystem } from '../../bridge/computer-system'
import { createListeners } from '../../bridge/create-listeners'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { APP_ID } from '../backend/build-settings'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { NotificationHost } from '../backend/notification-host'

const TEST_NOTIFICATION = { title: 'Vemra', body: "This is how Vemra's meeting reminders look." }
const TEST_ANSWER_WAIT_MS = 5_000

export type TestOutcome = 'shown' | 'refused' | 'no-answer' | 'unsupported'

export type NotificationsState = {
  readonly status: 'ready'
  readonly system: ComputerSystem
  readonly canOpenSettings: boolean
  /** The notice that the system refused a meeting reminder is up. */
  readonly reminderRefused: boolean
}

type Deps = {
  /** Node's name for the system. */
  readonly platform: string
  readonly host: NotificationHost
  readonly openExternal: (address: string) => Promise<void>
  readonly log: Log
  readonly schedule?: StartTimer
}

/** The bridge area `notifications`. */
export function createNotifications({ platform, host, openExternal, log, schedule = startTimer }: Deps) {
  const system = computerSystem(platform)
  const address = notificationSettingsAddress(system)
  const listeners = createListeners<NotificationsState>()
  let state: NotificationsState = { status: 'ready', system, canOpenSettings: address !== null, reminderRefused: false }
  // Separate from `reminderRefused`, because it has to stay true after the notice is taken down.
  let wasRaised = false

  function setRefused(reminderRefused: boolean) {
    // Listeners hear only real changes. A test that shows while no notice is up ends here.
    if (reminderRefused === state.reminderRefused) return
    // A new object, so a state handed out earlier doesn't change under its holder.
    state = { ...state, reminderRefused }
    listeners.notify(state)
  }

  // A refusal or a missing answer is a normal outcome. The promise rejects only when creating or
  // showing the notification throws.
  async function sendTest(): Promise<TestOutcome> {
    if (!host.isSupported()) {
      log.warn('notifications.test_unsupported')
      return 'unsupported'
    }
    const { outcome, error } = await showTest()
    if (outcome === 'shown') log.info('notifications.test_shown')
    else if (outcome === 'refused') log.warn('notifications.test_refused', { error })
    else log.info('notifications.test_no_answer')
    return outcome
  }

  /** The first outcome counts. A test that shows late still proves that reminders can show. */
  function showTest() {
    // Stands in until the wait has started. If `create` throws before that, `finally` still has
    // something to call.
    let cancelWait = () => {}
    return new Promise<{ outcome: TestOutcome; error?: string }>((resolve, reject) => {
      const notice = host.create(TEST_NOTIFICATION)
      // Started before `show`, so the limit covers the whole attempt. After 5 seconds without an
      // event the outcome is 'no-answer', and later calls to `resolve` have no effect.
      cancelWait = schedule(TEST_ANSWER_WAIT_MS, () => resolve({ outcome: 'no-answer' }))
      notice.onFailed((error) => resolve({ outcome: 'refused', error }))
      notice.onShow(() => {
        setRefused(false)
        resolve({ outcome: 'shown' })
      })
      try {
        notice.show()
      } catch (cause) {
        reject(new Error(`The test notification could not be shown: ${errorMessage(cause)}`, { cause }))
      }
    }).finally(() => cancelWait())
  }

  return {
    getState: () => state,
    onStateChanged: listeners.add,
    sendTest,
    async openSettings() {
      // The same null decides `canOpenSettings`, so a caller that checks it first doesn't get
      // here.
      if (address === null) throw new Error(`This system has no notification settings Vemra can open: ${platform}`)
      await openExternal(address)
      // Logged only once the system has accepted the address; a rejection from `openExternal` goes
      // to the caller instead.
      log.info('notifications.settings_opened')
    },
    /** Raises the notice once per run: somebody who has closed it knows. */
    reminderRefused() {
      if (wasRaised) return
      // Not set back anywhere, so neither a dismissal nor a successful test lets a later refusal
      // raise the notice again.
      wasRaised = true
      log.info('notifications.reminder_refused_notice')
      setRefused(true)
    },
    dismissRefused: () => setRefused(false),
  }
}

/**
 * Systems other than macOS and Windows get null: 'linux' counts as 'other', which turns
 * `canOpenSettings` off.
 */
function notificationSettingsAddress(system: ComputerSystem): string | null {
  if (system === 'mac') return `x-apple.systempreferences:com.apple.Notifications-Settings.extension?id=${APP_ID}`
  return system === 'windows' ? 'ms-settings:notifications' : null
}
