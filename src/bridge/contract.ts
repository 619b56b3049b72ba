// biome-ignore-all lint/style/noExcessiveLinesPerFile: one table, so that the whole bridge can be read in one place
import type { createAccountSettings } from '../main/account/create-account-settings'
import type { AuthService } from '../main/backend/auth/auth-service'
import type { createDrafts } from '../main/backend/create-drafts'
import type { createWorkspaceArea } from '../main/backend/workspace/create-workspace-area'
import type { createAskWindows } from '../main/calls/create-app-ask'
import type { Ask } from '../main/calls/create-ask'
import type { createCallAnalyzer } from '../main/calls/create-call-analyzer'
import type { createCallTags } from '../main/calls/create-call-tags'
import type { createCalls } from '../main/calls/create-calls'
import type { createPlaylists } from '../main/calls/create-playlists'
import type { createChatWindows } from '../main/chat/create-app-chat'
import type { Chat } from '../main/chat/create-chat'
import type { createAppClips } from '../main/clips/create-app-clips'
import type { createCortexWindows } from '../main/cortex/create-app-cortex'
import type { Cortex } from '../main/cortex/create-cortex'
import type { createDashboards } from '../main/dashboards/create-dashboards'
import type { Floating } from '../main/floating/follow-recordings'
import type { createInbox } from '../main/inbox/create-inbox'
import type { createEmail } from '../main/inbox/email/create-email'
import type { LoginItem } from '../main/login/create-login-item'
import type { MeetingCards } from '../main/meetings/create-meeting-cards'
import type { MeetingReminders } from '../main/meetings/create-meeting-reminders'
import type { createNotifications } from '../main/notifications/create-notifications'
import type { RecordingDevices } from '../main/recorder/create-recording-devices'
import type { Recorder } from '../main/recorder/machine/create-recorder'
import type { createAppArea } from '../main/shell/create-app-area'
import type { createSettingsService } from '../main/shell/settings/create-settings-service'
import type { createAppTasks } from '../main/tasks/create-app-tasks'
import type { createUpdatesArea } from '../main/updates/create-updates'
import type { AnswerMessage } from './answers/stream-piece'
import type { CortexSearchPiece } from './cortex/cortex-search'
import type { ChannelOf, PageSide, Subscribe, WithStreams } from './page-side'
import type { StreamMessage } from './stream-message'

/** One line for each area that main serves, sorted. */
export type Services = {
  /**
   * The type is read off what `createAccountSettings` returns, so there is no second list of
   * operations to keep in step. The key is the part before the dot in the channel names:
   * "account.profile" is `profile` of this area.
   */
  readonly account: ReturnType<typeof createAccountSettings>
  /**
   * Besides plain calls this area has subscriptions, whose names start with "on". Their keys in
   * the table leave that out: `appWoke` stands for "app.onWake". Live call and settings requests
   * each have both a "take" operation and a subscription.
   */
  readonly app: ReturnType<typeof createAppArea>
  /**
   * This area is put together from three types: the service here, the operations in `Streams` that
   * replace those of the same name, and the `onPiece` subscription in `Pieces`. A change to how
   * answers arrive may touch all three.
   */
  readonly ask: Ask
  /**
   * A named type and not a `ReturnType`, which makes no difference to the channels: they depend on
   * the key `auth` and on the names of the operations. "auth.getState" reads the state and
   * "auth.onStateChanged" reports later ones.
   */
  readonly auth: AuthService
  /**
   * Shares operation names with other areas, such as `list` and `get`. They stay apart because the
   * area is part of the channel: "calls.list" and "playlists.list" are two different strings.
   */
  readonly calls: ReturnType<typeof createCalls>
  /**
   * An area of its own, not a part of `calls`, so its channels start with "callAnalyzer." and its
   * operations sit under that key on the page's side too.
   */
  readonly callAnalyzer: ReturnType<typeof createCallAnalyzer>
  /**
   * The table's keys join area and operation, as in `callTagsList`, but the check there accepts
   * any string as a key. It is the value, "callTags.list", that has to fit this type.
   */
  readonly callTags: ReturnType<typeof createCallTags>
  /**
   * Like `ask`, this service is completed by `Streams` and `Pieces`. An operation that takes the
   * sender belongs in `Streams`; one that answers in a single reply can stay here.
   */
  readonly chat: Chat
  /**
   * One area serves the clip library, sharing, the recorder, the picked area and the panel, so
   * names have to be unique across them. The "clip-capture-" channels aren't operations of this
   * type: a pattern of their own lets them into the table, so a misspelt ending there would still
   * compile.
   */
  readonly clips: ReturnType<typeof createAppClips>
  /**
   * The third area that also appears in `Streams` and `Pieces`. Only its search answers in pieces
   * to the page, through "cortex.onSearchPiece"; the name differs from the `onPiece` of `ask` and
   * `chat`.
   */
  readonly cortex: Cortex
  /**
   * Renaming an operation in what `createDashboards` returns makes its line in the table stop
   * compiling, because "dashboards.rename" and its neighbours are checked against this type.
   */
  readonly dashboards: ReturnType<typeof createDashboards>
  /**
   * Has two channels, "drafts.hold" and "drafts.held", which differ in one letter. Both are valid
   * names, so the compiler won't notice if one is used for the other in the table.
   */
  readonly drafts: ReturnType<typeof createDrafts>
  /**
   * An area beside `inbox`, though its module lies in the inbox folder. Channels follow the key
   * here and not the path, so they read "email.list" and not "inbox.email.list".
   */
  readonly email: ReturnType<typeof createEmail>
  /**
   * The key decides the channel prefix. The type comes from a module named after recordings, yet
   * pages reach these operations under `floating`, for example "floating.shrink".
   */
  readonly floating: Floating
  /**
   * An operation added to `createInbox` stays out of the pages' reach until it has a line in the
   * table, so a service may keep operations that only main uses.
   */
  readonly inbox: ReturnType<typeof createInbox>
  /**
   * Singular, unlike its type. The channels have to use the key as written, so "meetingCard.join"
   * belongs to this area and "meetings.join" to the next one.
   */
  readonly meetingCard: MeetingCards
  /**
   * Has `getState`, `join` and a state subscription just as `meetingCard` has. The prefix alone
   * tells them apart, so check it when copying a line in the table from one area to the other.
   */
  readonly meetings: MeetingReminders
  /**
   * The table pairs "notifications.getState" with "notifications.onStateChanged". Several areas
   * follow this pattern: one call for the present state and one subscription for changes.
   */
  readonly notifications: ReturnType<typeof createNotifications>
  /**
   * The key names the setting and the type names the system's login item. "openAtLogin.set"
   * changes it, and "openAtLogin.onStateChanged" is the subscription beside it.
   */
  readonly openAtLogin: LoginItem
  /**
   * "playlists.remove" and "playlists.removeCall" are separate operations with similar names. As
   * both exist in the table, mixing them up is an error in behaviour that the channel check can't
   * find.
   */
  readonly playlists: ReturnType<typeof createPlaylists>
  /**
   * Has two pairs of a getter and a subscription: `getState` with `onStateChanged`, and `getLive`
   * with `onLiveChanged`. A page that needs both kinds of news has to subscribe to both.
   */
  readonly recorder: Recorder
  /**
   * Kept apart from `recorder`, so the choice of devices has its own state and its own
   * "recordingDevices.onStateChanged". Following the recorder's state is a different subscription.
   */
  readonly recordingDevices: RecordingDevices
  /**
   * The table has one setter for each setting that pages may change, such as "settings.setTheme",
   * and no general one. A new setting therefore needs both an operation here and a line there.
   */
  readonly settings: ReturnType<typeof createSettingsService>
  /**
   * The area with the most channels, all in one flat list of names. That is why some names carry
   * their subject: "tasks.deleteTask", "tasks.deleteComment" and "tasks.deleteAttachment" would
   * collide if each were called `delete`.
   */
  readonly tasks: ReturnType<typeof createAppTasks>
  /**
   * The type is what `createUpdatesArea` returns. Being imported with `import type`, that function
   * leaves no import behind at run time, so this module doesn't load main's code into a page.
   */
  readonly updates: ReturnType<typeof createUpdatesArea>
  /**
   * The last area in the list. A new one needs a key here before its channels are accepted in the
   * table, since a string with an unknown prefix fits none of the allowed shapes.
   */
  readonly workspace: ReturnType<typeof createWorkspaceArea>
}

/** Operations that answer in pieces. They take the sender first, and replace the service's operation of that name. */
export type Streams = {
  /**
   * The key has to be the same as in `Services`, as the streamed operations take the place of
   * those the `ask` service has under the same names. Operations that aren't named here stay as
   * the service has them.
   */
  readonly ask: ReturnType<typeof createAskWindows>
  /**
   * Checked through `ChannelOf<Streams, true>`, apart from the plain services, because these
   * operations have the sender as an extra first argument. The page doesn't pass it.
   */
  readonly chat: ReturnType<typeof createChatWindows>
  /**
   * Covers only what `createCortexWindows` returns. The rest of the area, such as "cortex.tree",
   * still comes from the `Cortex` service.
   */
  readonly cortex: ReturnType<typeof createCortexWindows>
}

/** The subscriptions on which the pieces of `Streams` reach the window that asked. */
type Pieces = {
  /**
   * Added to the page's `ask` by an intersection, so it stands beside the operations and replaces
   * none. Its channel is "ask.onPiece", which the table lists as `askPiece`.
   */
  readonly ask: { readonly onPiece: Subscribe<AnswerMessage> }
  /**
   * Carries the same message type as `ask`, but on a channel of its own, "chat.onPiece", so a
   * listener for one area doesn't get the other's pieces.
   */
  readonly chat: { readonly onPiece: Subscribe<AnswerMessage> }
  /**
   * Search pieces have their own type inside the general `StreamMessage`, so code written for an
   * `AnswerMessage` can't simply be reused for them.
   */
  readonly cortex: { readonly onSearchPiece: Subscribe<StreamMessage<CortexSearchPiece>> }
}

/** All that pages may ask of main, sorted by area. A line makes the page's function, main's handler and their types. */
export const IPC_CHANNELS = {
  accountProfile: 'account.profile',
  accountTeam: 'account.team',
  accountFaces: 'account.faces',
  accountWorkspace: 'account.workspace',
  accountUsage: 'account.usage',
  accountBilling: 'account.billing',
  accountModels: 'account.models',

  appGetInfo: 'app.getInfo',
  appOpenLogsFolder: 'app.openLogsFolder',
  appOpenMainWindow: 'app.openMainWindow',
  appOpenWebPage: 'app.openWebPage',
  appShowLiveCall: 'app.showLiveCall',
  appTakeLiveCallRequest: 'app.takeLiveCallRequest',
  appLiveCallRequested: 'app.onLiveCallRequest',
  appTakeSettingsRequest: 'app.takeSettingsRequest',
  appSettingsRequested: 'app.onSettingsRequest',
  appWoke: 'app.onWake',
  appReportWindow: 'app.reportWindow',
  appAllSent: 'app.allSent',
  appPageRendered: 'app.pageRendered',
  appPageAnswers: 'app.pageAnswers',
  appPageSaved: 'app.pageSaved',
  appSaveAsked: 'app.onSaveAsked',
  appTakeReopenArea: 'app.takeReopenArea',

  askGetThread: 'ask.getThread',
  askStart: 'ask.start',
  askCancel: 'ask.cancel',
  askPiece: 'ask.onPiece',

  authGetState: 'auth.getState',
  authStateChanged: 'auth.onStateChanged',
  authSignInWithPassword: 'auth.signInWithPassword',
  authSignInWithGoogle: 'auth.signInWithGoogle',
  authCancelGoogleSignIn: 'auth.cancelGoogleSignIn',
  authVerifyMfa: 'auth.verifyMfa',
  authSignOut: 'auth.signOut',

  callsList: 'calls.list',
  callsGet: 'calls.get',
  callsGetMediaUrl: 'calls.getMediaUrl',
  callsRecordCall: 'calls.recordCall',
  callsRecordCallTitle: 'calls.recordCallTitle',
  callsBotLive: 'calls.botLive',
  callsPauseBot: 'calls.pauseBot',
  callsResumeBot: 'calls.resumeBot',
  callsStopBot: 'calls.stopBot',
  callsApproveItem: 'calls.approveItem',
  callsRejectItem: 'calls.rejectItem',
  callsPushTodos: 'calls.pushTodos',
  callsListLocations: 'calls.listLocations',
  callsSetTag: 'calls.setTag',
  callsSetClient: 'calls.setClient',
  callsClientOptions: 'calls.clientOptions',
  callsWorkspaceClients: 'calls.workspaceClients',
  callsDeleteCall: 'calls.deleteCall',
  callsMembers: 'calls.members',
  callsAddableMembers: 'calls.addableMembers',
  callsAddMembers: 'calls.addMembers',
  callsRemoveMember: 'calls.removeMember',
  callsSetSharedWithTeam: 'calls.setSharedWithTeam',

  callAnalyzerList: 'callAnalyzer.list',
  callAnalyzerGet: 'callAnalyzer.get',

  callTagsList: 'callTags.list',
  callTagsCreate: 'callTags.create',
  callTagsUpdate: 'callTags.update',
  callTagsRemove: 'callTags.remove',
  callTagsOlderCallsLeft: 'callTags.olderCallsLeft',
  callTagsTagOlderCalls: 'callTags.tagOlderCalls',

  chatStart: 'chat.start',
  chatAnswerCard: 'chat.answerCard',
  chatHandOff: 'chat.handOff',
  chatCancel: 'chat.cancel',
  chatPiece: 'chat.onPiece',
  chatListThreads: 'chat.listThreads',
  chatGetThread: 'chat.getThread',
  chatCreateThread: 'chat.createThread',
  chatRenameThread: 'chat.renameThread',
  chatDeleteThread: 'chat.deleteThread',
  chatListAgents: 'chat.listAgents',
  chatListClients: 'chat.listClients',
  chatListPeople: 'chat.listPeople',
  chatListMembers: 'chat.listMembers',
  chatListAddable: 'chat.listAddable',
  chatAddMember: 'chat.addMember',
  chatGetModel: 'chat.getModel',
  chatSetModel: 'chat.setModel',
  chatTranscribe: 'chat.transcribe',
  chatPreviewAttachment: 'chat.previewAttachment',
  chatOpenAttachment: 'chat.openAttachment',
  chatSlackPeople: 'chat.slackPeople',
  chatSlackChannels: 'chat.slackChannels',
  chatSlackPhoto: 'chat.slackPhoto',
  chatLinkPreview: 'chat.linkPreview',
  chatListAssignees: 'chat.listAssignees',
  chatChooseDecksFolder: 'chat.chooseDecksFolder',
  chatReadAction: 'chat.readAction',
  chatApproveAction: 'chat.approveAction',
  chatRejectAction: 'chat.rejectAction',
  chatEditAction: 'chat.editAction',

  clipCaptureCommand: 'clip-capture-command',
  clipCaptureReady: 'clip-capture-ready',
  clipCaptureChunk: 'clip-capture-chunk',
  clipCaptureReport: 'clip-capture-report',

  clipsLibrary: 'clips.library',
  clipsRename: 'clips.rename',
  clipsRemove: 'clips.remove',
  clipsShowInFolder: 'clips.showInFolder',
  clipsSharing: 'clips.sharing',
  clipsShare: 'clips.share',
  clipsCancelShare: 'clips.cancelShare',
  clipsShareChanged: 'clips.onShareChanged',
  clipsOpenClip: 'clips.openClip',
  clipsTakeClipToShow: 'clips.takeClipToShow',
  clipsClipToShow: 'clips.onClipToShow',

  clipsGetState: 'clips.getState',
  clipsStateChanged: 'clips.onStateChanged',
  clipsStart: 'clips.start',
  clipsPause: 'clips.pause',
  clipsResume: 'clips.resume',
  clipsDone: 'clips.done',
  clipsCancel: 'clips.cancel',
  clipsListWindows: 'clips.listWindows',
  clipsOpenWindowIds: 'clips.openWindowIds',
  clipsListDevices: 'clips.listDevices',
  clipsGetComputerSound: 'clips.getComputerSound',
  clipsGetPermissions: 'clips.getPermissions',
  clipsOpenPermissionSettings: 'clips.openPermissionSettings',
  clipsRecheckPermission: 'clips.recheckPermission',
  clipsQuitAndReopen: 'clips.quitAndReopen',

  clipsGetArea: 'clips.getArea',
  clipsAreaChanged: 'clips.onAreaChanged',
  clipsPickArea: 'clips.pickArea',
  clipsSetArea: 'clips.setArea',
  clipsCancelArea: 'clips.cancelArea',
  clipsGetPanelView: 'clips.getPanelView',
  clipsPanelViewChanged: 'clips.onPanelViewChanged',
  clipsOpenPanel: 'clips.openPanel',
  clipsClosePanel: 'clips.closePanel',
  clipsFitPanel: 'clips.fitPanel',
  clipsGetShortcut: 'clips.getShortcut',

  cortexTree: 'cortex.tree',
  cortexDocument: 'cortex.document',
  cortexEditorRequest: 'cortex.editorRequest',
  cortexRename: 'cortex.rename',
  cortexSetCategory: 'cortex.setCategory',
  cortexDelete: 'cortex.delete',
  cortexCreateDocument: 'cortex.createDocument',
  cortexCreateFolder: 'cortex.createFolder',
  cortexRenameFolder: 'cortex.renameFolder',
  cortexDeleteFolder: 'cortex.deleteFolder',
  cortexMove: 'cortex.move',
  cortexDuplicate: 'cortex.duplicate',
  cortexRemoveFromPlace: 'cortex.removeFromPlace',
  cortexUploadFile: 'cortex.uploadFile',
  cortexNoteUploads: 'cortex.noteUploads',
  cortexUploadsEnded: 'cortex.uploadsEnded',
  cortexCutOffUploads: 'cortex.cutOffUploads',
  cortexAddLink: 'cortex.addLink',
  cortexPicture: 'cortex.picture',
  cortexAddPicture: 'cortex.addPicture',
  cortexViewerRead: 'cortex.viewerRead',
  cortexDownloadOriginal: 'cortex.downloadOriginal',
  cortexPaneRequest: 'cortex.paneRequest',
  cortexBrandKitUpload: 'cortex.brandKitUpload',
  cortexWidgetRequest: 'cortex.widgetRequest',
  cortexShareRequest: 'cortex.shareRequest',
  cortexMirrorSync: 'cortex.mirrorSync',
  cortexSearchStart: 'cortex.searchStart',
  cortexSearchCancel: 'cortex.searchCancel',
  cortexSearchPiece: 'cortex.onSearchPiece',

  dashboardsList: 'dashboards.list',
  dashboardsGet: 'dashboards.get',
  dashboardsRename: 'dashboards.rename',
  dashboardsDelete: 'dashboards.delete',
  dashboardsOpenOnWeb: 'dashboards.openOnWeb',
  dashboardsOpenLink: 'dashboards.openLink',

  draftsHold: 'drafts.hold',
  draftsHeld: 'drafts.held',

  emailList: 'email.list',
  emailSave: 'email.save',
  emailSendReply: 'email.sendReply',
  emailDiscard: 'email.discard',
  emailWrites: 'email.writes',
  emailWriteShown: 'email.writeShown',
  emailHoldEdit: 'email.holdEdit',
  emailHeldEdits: 'email.heldEdits',

  floatingShrink: 'floating.shrink',
  floatingExpand: 'floating.expand',
  floatingClose: 'floating.close',
  floatingCloseOffer: 'floating.closeOffer',
  floatingFitPill: 'floating.fitPill',
  floatingFitOffer: 'floating.fitOffer',
  floatingIsPointerOverPill: 'floating.isPointerOverPill',
  floatingSetNotchInteractive: 'floating.setNotchInteractive',
  floatingNotchAtRest: 'floating.notchAtRest',

  inboxList: 'inbox.list',
  inboxCount: 'inbox.count',
  inboxApprove: 'inbox.approve',
  inboxReject: 'inbox.reject',
  inboxMarkMentionRead: 'inbox.markMentionRead',
  inboxAnswerQuestion: 'inbox.answerQuestion',
  inboxAnswerStates: 'inbox.answerStates',
  inboxHoldAnswer: 'inbox.holdAnswer',
  inboxHeldAnswers: 'inbox.heldAnswers',
  inboxTasks: 'inbox.tasks',
  inboxMarkTaskDone: 'inbox.markTaskDone',
  inboxReopenTask: 'inbox.reopenTask',
  inboxMyWork: 'inbox.myWork',

  meetingCardGetState: 'meetingCard.getState',
  meetingCardStateChanged: 'meetingCard.onStateChanged',
  meetingCardJoin: 'meetingCard.join',
  meetingCardRemindAtStart: 'meetingCard.remindAtStart',
  meetingCardDismiss: 'meetingCard.dismiss',
  meetingCardFitHeight: 'meetingCard.fitHeight',

  meetingsGetState: 'meetings.getState',
  meetingsStateChanged: 'meetings.onStateChanged',
  meetingsJoin: 'meetings.join',
  meetingsRefresh: 'meetings.refresh',

  notificationsGetState: 'notifications.getState',
  notificationsStateChanged: 'notifications.onStateChanged',
  notificationsOpenSettings: 'notifications.openSettings',
  notificationsSendTest: 'notifications.sendTest',
  notificationsDismissRefused: 'notifications.dismissRefused',

  openAtLoginGetState: 'openAtLogin.getState',
  openAtLoginStateChanged: 'openAtLogin.onStateChanged',
  openAtLoginSet: 'openAtLogin.set',
  openAtLoginOpenLoginItems: 'openAtLogin.openLoginItems',

  playlistsList: 'playlists.list',
  playlistsCreate: 'playlists.create',
  playlistsGet: 'playlists.get',
  playlistsRename: 'playlists.rename',
  playlistsRemove: 'playlists.remove',
  playlistsSetOrder: 'playlists.setOrder',
  playlistsAddCall: 'playlists.addCall',
  playlistsRemoveCall: 'playlists.removeCall',

  recorderGetState: 'recorder.getState',
  recorderStateChanged: 'recorder.onStateChanged',
  recorderGetLive: 'recorder.getLive',
  recorderLiveChanged: 'recorder.onLiveChanged',
  recorderChooseWorkspace: 'recorder.chooseWorkspace',
  recorderRecordCall: 'recorder.recordCall',
  recorderRecordAnyway: 'recorder.recordAnyway',
  recorderDismissCall: 'recorder.dismissCall',
  recorderRecordByHand: 'recorder.recordByHand',
  recorderKeepRecording: 'recorder.keepRecording',
  recorderPause: 'recorder.pause',
  recorderResume: 'recorder.resume',
  recorderStop: 'recorder.stop',
  recorderRequestPermission: 'recorder.requestPermission',

  recordingDevicesGetState: 'recordingDevices.getState',
  recordingDevicesStateChanged: 'recordingDevices.onStateChanged',
  recordingDevicesChoose: 'recordingDevices.choose',

  settingsGetState: 'settings.getState',
  settingsStateChanged: 'settings.onStateChanged',
  settingsSetRecordVideo: 'settings.setRecordVideo',
  settingsSetMeetingReminders: 'settings.setMeetingReminders',
  settingsSetMenuBarMeeting: 'settings.setMenuBarMeeting',
  settingsSetNightUpdate: 'settings.setNightUpdate',
  settingsSetRecordLocallyWarningSeen: 'settings.setRecordLocallyWarningSeen',
  settingsSetTheme: 'settings.setTheme',
  settingsSetNotchChoice: 'settings.setNotchChoice',

  tasksTree: 'tasks.tree',
  tasksArchivedSpaces: 'tasks.archivedSpaces',
  tasksCreateSpace: 'tasks.createSpace',
  tasksCreateFolder: 'tasks.createFolder',
  tasksCreateList: 'tasks.createList',
  tasksRename: 'tasks.rename',
  tasksRecolor: 'tasks.recolor',
  tasksSetSpaceIcon: 'tasks.setSpaceIcon',
  tasksSetListIcon: 'tasks.setListIcon',
  tasksReorderInTree: 'tasks.reorderInTree',
  tasksMoveFolder: 'tasks.moveFolder',
  tasksMoveList: 'tasks.moveList',
  tasksRemove: 'tasks.remove',
  tasksRestoreSpace: 'tasks.restoreSpace',
  tasksRestoreList: 'tasks.restoreList',

  tasksMembers: 'tasks.members',
  tasksAddable: 'tasks.addable',
  tasksAddMember: 'tasks.addMember',
  tasksSetMemberRole: 'tasks.setMemberRole',
  tasksRemoveMember: 'tasks.removeMember',
  tasksListGuests: 'tasks.listGuests',
  tasksInviteGuest: 'tasks.inviteGuest',
  tasksRemoveGuest: 'tasks.removeGuest',

  tasksView: 'tasks.view',
  tasksListMore: 'tasks.listMore',
  tasksBoardMore: 'tasks.boardMore',

  tasksSavedListView: 'tasks.savedListView',
  tasksSaveListView: 'tasks.saveListView',
  tasksSavedFilters: 'tasks.savedFilters',
  tasksSaveFilter: 'tasks.saveFilter',
  tasksTimelineVersions: 'tasks.timelineVersions',
  tasksNameTimelineVersion: 'tasks.nameTimelineVersion',
  tasksRestoreTimelineVersion: 'tasks.restoreTimelineVersion',

  tasksAddableLists: 'tasks.addableLists',
  tasksListPeople: 'tasks.listPeople',
  tasksCreate: 'tasks.create',
  tasksUpdate: 'tasks.update',
  tasksPlace: 'tasks.place',
  tasksUndo: 'tasks.undo',
  tasksDeleteTask: 'tasks.deleteTask',
  tasksDeferDelete: 'tasks.deferDelete',
  tasksCancelDelete: 'tasks.cancelDelete',
  tasksBulkUpdate: 'tasks.bulkUpdate',
  tasksBulkMove: 'tasks.bulkMove',
  tasksReorder: 'tasks.reorder',
  tasksChangeStatuses: 'tasks.changeStatuses',

  tasksDetail: 'tasks.detail',
  tasksListSubtasks: 'tasks.listSubtasks',
  tasksAddSubtask: 'tasks.addSubtask',
  tasksAddTime: 'tasks.addTime',
  tasksEditTime: 'tasks.editTime',
  tasksRemoveTime: 'tasks.removeTime',
  tasksPicture: 'tasks.picture',
  tasksListFields: 'tasks.listFields',
  tasksAddField: 'tasks.addField',
  tasksHistory: 'tasks.history',
  tasksMoveTask: 'tasks.moveTask',
  tasksSearchTasks: 'tasks.searchTasks',
  tasksListChanges: 'tasks.listChanges',

  tasksTaskLists: 'tasks.taskLists',
  tasksListPicker: 'tasks.listPicker',
  tasksAddToList: 'tasks.addToList',
  tasksRemoveFromList: 'tasks.removeFromList',
  tasksListMemberships: 'tasks.listMemberships',
  tasksLinks: 'tasks.links',
  tasksAddLink: 'tasks.addLink',
  tasksRemoveLink: 'tasks.removeLink',
  tasksFollowers: 'tasks.followers',
  tasksFollow: 'tasks.follow',
  tasksUnfollow: 'tasks.unfollow',
  tasksSetRepeat: 'tasks.setRepeat',
  tasksShares: 'tasks.shares',
  tasksShare: 'tasks.share',
  tasksUnshare: 'tasks.unshare',

  tasksConversation: 'tasks.conversation',
  tasksAddComment: 'tasks.addComment',
  tasksEditComment: 'tasks.editComment',
  tasksDeleteComment: 'tasks.deleteComment',
  tasksReact: 'tasks.react',
  tasksPinComment: 'tasks.pinComment',
  tasksAddCommentPicture: 'tasks.addCommentPicture',
  tasksCommentPicture: 'tasks.commentPicture',
  tasksAttachments: 'tasks.attachments',
  tasksAttachFile: 'tasks.attachFile',
  tasksAttachLink: 'tasks.attachLink',
  tasksOpenAttachment: 'tasks.openAttachment',
  tasksDeleteAttachment: 'tasks.deleteAttachment',

  tasksBrief: 'tasks.brief',
  tasksBriefRequest: 'tasks.briefRequest',
  tasksBriefMention: 'tasks.briefMention',
  tasksKeepBrief: 'tasks.keepBrief',
  tasksKeptBriefs: 'tasks.keptBriefs',

  tasksWebRequest: 'tasks.webRequest',
  tasksCanAutomate: 'tasks.canAutomate',

  tasksWebLink: 'tasks.webLink',
  tasksOpenOnWeb: 'tasks.openOnWeb',

  updatesGetState: 'updates.getState',
  updatesStateChanged: 'updates.onStateChanged',
  updatesCheck: 'updates.check',
  updatesRestart: 'updates.restart',
  updatesDismiss: 'updates.dismiss',

  workspaceGetState: 'workspace.getState',
  workspaceStateChanged: 'workspace.onStateChanged',
  workspaceChoose: 'workspace.choose',
  workspaceReadAgain: 'workspace.readAgain',
} as const

// A statement of its own: on the table it would make the type of a service that names a channel circular.
IPC_CHANNELS satisfies Record<
  string,
  ChannelOf<Services> | ChannelOf<Streams, true> | ChannelOf<Pieces> | `clip-capture-${string}`
>

/**
 * The union of the table's values, not of its keys: "ask.start" is in it and `askStart` isn't. It
 * needs the `as const` above, without which each value would widen to `string` and the union would
 * no longer name single channels.
 */
type Channel = (typeof IPC_CHANNELS)[keyof typeof IPC_CHANNELS]
/**
 * Built in steps: `WithStreams` puts the streamed operations in place of the services' own,
 * `Pieces` adds the subscriptions that carry their answers, and `PageSide` turns the result into
 * what a page sees, given the channels in the table. Since it is all derived, change a service or
 * the table and not this type.
 */
export type DesktopApi = PageSide<WithStreams<Services, Streams> & Pieces, Channel>
