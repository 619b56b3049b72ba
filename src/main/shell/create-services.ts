/*
 * Builds the services that pages call, and wraps the three that answer in pieces as streams. What
 * several services need is made first, each step taking the results of the ones before it: the
 * recorder, then the native notch, the floating window, the reminders, the clips, the kept texts
 * and the updates. The table then lists these beside the services that depend only on the shell,
 * the backend or the kept texts. Its order is part of the behaviour, because a change of the
 * sign-in goes through it from top to bottom.
 */
import type { Services, Streams } from '../../bridge/contract'
import { startTimer } from '../../bridge/time/start-timer'
import { createAppAccountSettings } from '../account/create-app-account-settings'
import { createDrafts } from '../backend/create-drafts'
import { logger } from '../backend/logger'
import { createWorkspaceArea } from '../backend/workspace/create-workspace-area'
import { createAppAsk, createAskWindows } from '../calls/create-app-ask'
import { createAppCallAnalyzer, createAppCalls, createAppCallTags, createAppPlaylists } from '../calls/create-app-calls'
import { createAppChat, createChatWindows } from '../chat/create-app-chat'
import { createAppClips } from '../clips/create-app-clips'
import { createAppCortex, createCortexWindows } from '../cortex/create-app-cortex'
import { createAppDashboards } from '../dashboards/create-app-dashboards'
import { createAppFloating } from '../floating/create-app-floating'
import { createAppNativeNotch } from '../floating/native/create-app-native-notch'
import { createAppInbox } from '../inbox/create-app-inbox'
import { createAppEmail } from '../inbox/email/create-app-email'
import { createAppMeetingReminders } from '../meetings/create-app-meeting-reminders'
import { createAppMenu } from '../menu/create-app-menu'
import { createAppNotifications } from '../notifications/create-app-notifications'
import { createAppRecorder } from '../recorder/create-app-recorder'
import type { ChosenEngine } from '../recorder/recorder-for'
import { createAppKeptBriefs } from '../tasks/briefs/create-app-kept-briefs'
import { createAppTasks } from '../tasks/create-app-tasks'
import { createTray } from '../tray/create-app-tray'
import { type ChosenUpdater, createAppUpdates } from '../updates/create-app-updates'
import { createUpdatesArea } from '../updates/create-updates'
import { createAppArea } from './create-app-area'
import type { Shell } from './create-shell'
import type { SignInFollower } from './lifecycle/follow-sign-in'
import { noticeBriefPaused } from './notice-brief-paused'
import { createSettingsService } from './settings/create-settings-service'

/** Start-up calls `setActive` on every service in the table that has it. */
export type Service = object & { readonly setActive?: SignInFollower }

/**
 * The table of services, in the order in which a change of the sign-in reaches them. A service takes one line here;
 * longer wiring goes into its domain's `create-app-*.ts`. One that another needs is a `const` above the table.
 */
export function createServices(shell: Shell, recordingEngine: ChosenEngine, updater: ChosenUpdater) {
  const { backend } = shell
  // Comes first because the notch, the floating window, the reminders, the updates and the tray
  // all take this one recorder. `soundOnly` goes to the settings service further down.
  const { recorder, devices: recordingDevices, soundOnly } = createAppRecorder(shell, recordingEngine)
  const notifications = createAppNotifications()
  const app = createAppArea(shell)
  // Made above the table because the notch needs two of its functions. The same object is the
  // `app` entry, so the notch and the pages share one way to open the main window and one live
  // call request.
  const { openMainWindow, showLiveCall } = app
  const nativeNotch = createAppNativeNotch({ ...shell.quitHooks, recorder, openMainWindow, showLiveCall })
  // Takes the notch as it is, even when there is none, so the notch has to be made before it.
  const floating = createAppFloating(shell, recorder, nativeNotch)
  const { reminders, cards } = createAppMeetingReminders(shell, {
    recorder,
    onReminderRefused: notifications.reminderRefused,
    floating,
  })
  // The reminders need `floating`, and `floating` needs the notch, so the notch can't be given the
  // cards when it is made. They are handed over here instead. Without a native notch this does
  // nothing.
  nativeNotch?.followReminders(cards)
  const clips = createAppClips(shell, nativeNotch)
  // One store, shared by the cortex, inbox, drafts, e-mail and task services. A second one would
  // split what they keep and register its own shutdown work.
  const keptTexts = createAppKeptBriefs({
    auth: shell.auth,
    // `bringToFront` is passed rather than `open`, since it returns no promise and logs its own
    // failure.
    onPaused: () => noticeBriefPaused(shell.mainWindow.bringToFront),
    onShutdown: shell.quitHooks.onShutdown,
  })
  // The menu and the tray use this object directly. Pages get the area that `createUpdatesArea`
  // makes from it.
  const updates = createAppUpdates(shell, { recorder, clips }, updater)

  // Objects keep their string keys in the order of insertion, so moving a line changes when its
  // service hears of a sign-in: `recorder` before `calls`, for instance. `satisfies` checks the
  // table against the contract but keeps the exact type of each entry, which the stream wrappers
  // below can then use.
  const services = {
    // The recorder, then meeting reminders
    recorder,
    recordingDevices,
    floating,
    meetings: reminders,
    meetingCard: cards,
    notifications,

    // Calls, asking about a call, chat, call tags, playlists, the call analyzer
    calls: createAppCalls(backend),
    ask: createAppAsk(backend),
    chat: createAppChat(backend, shell.build),
    callTags: createAppCallTags(backend),
    playlists: createAppPlaylists(backend),
    callAnalyzer: createAppCallAnalyzer(backend),

    // Dashboards, the knowledge base, the account
    dashboards: createAppDashboards(backend),
    cortex: createAppCortex(shell, keptTexts),
    account: createAppAccountSettings(backend),

    // The inbox, tasks, e-mail drafts, clips
    inbox: createAppInbox(shell, keptTexts),
    drafts: createDrafts({
      unsent: { kept: keptTexts, startTimer, now: Date.now },
      onShutdown: shell.quitHooks.onShutdown,
      log: logger.create('drafts'),
    }),
    email: createAppEmail(shell, keptTexts),
    tasks: createAppTasks(shell, keptTexts),
    clips,

    // The app itself
    app,
    auth: shell.auth,
    menu: createAppMenu(shell, updates),
    openAtLogin: shell.loginItem,
    settings: createSettingsService(shell.settings, soundOnly),
    tray: createTray(shell, { recorder, meetings: reminders, updates, clips, showRecordingWindow: floating.show }),
    updates: createUpdatesArea(updates),
    workspace: createWorkspaceArea({ ...backend, log: logger.create('workspace') }),
  } satisfies Services & Record<string, Service>

  // Built from the entries of the finished table, so a stream and the plain operations of its area
  // work on the same service instance.
  const streams: Streams = {
    // One line for each area that answers in pieces
    ask: createAskWindows(services.ask),
    chat: createChatWindows(services.chat),
    cortex: createCortexWindows(services.cortex),
  }

  return { services, streams }
}
