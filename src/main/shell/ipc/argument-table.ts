import type { DesktopApi } from '../../../bridge/contract'
import type { ArgumentSchemas } from '../../backend/argument-schemas'
import {
  ASK_ARGUMENTS,
  CALL_ANALYZER_ARGUMENTS,
  CALL_TAGS_ARGUMENTS,
  CALLS_ARGUMENTS,
  PLAYLISTS_ARGUMENTS,
} from '../../calls/calls-arguments'
import { CHAT_ARGUMENTS } from '../../chat/chat-arguments'
import { CLIPS_ARGUMENTS } from '../../clips/clips-arguments'
import { CORTEX_ARGUMENTS } from '../../cortex/cortex-arguments'
import { DASHBOARDS_ARGUMENTS } from '../../dashboards/dashboards-arguments'
import { FLOATING_ARGUMENTS } from '../../floating/floating-arguments'
import { EMAIL_ARGUMENTS } from '../../inbox/email/email-arguments'
import { INBOX_ARGUMENTS } from '../../inbox/inbox-arguments'
import { MEETING_CARD_ARGUMENTS, MEETINGS_ARGUMENTS } from '../../meetings/meetings-arguments'
import { RECORDER_ARGUMENTS, RECORDING_DEVICES_ARGUMENTS } from '../../recorder/recorder-arguments'
import { TASKS_ARGUMENTS } from '../../tasks/tasks-arguments'
import {
  APP_ARGUMENTS,
  AUTH_ARGUMENTS,
  DRAFTS_ARGUMENTS,
  OPEN_AT_LOGIN_ARGUMENTS,
  SETTINGS_ARGUMENTS,
  UPDATES_ARGUMENTS,
  WORKSPACE_ARGUMENTS,
} from './shell-arguments'

/** One line for each area, sorted. An area whose operations take no arguments has `{}`. */
export const ARGUMENT_SCHEMAS: { readonly [Area in keyof DesktopApi]: ArgumentSchemas<Area> } = {
  account: {},
  app: APP_ARGUMENTS,
  ask: ASK_ARGUMENTS,
  auth: AUTH_ARGUMENTS,
  calls: CALLS_ARGUMENTS,
  callAnalyzer: CALL_ANALYZER_ARGUMENTS,
  callTags: CALL_TAGS_ARGUMENTS,
  chat: CHAT_ARGUMENTS,
  clips: CLIPS_ARGUMENTS,
  cortex: CORTEX_ARGUMENTS,
  dashboards: DASHBOARDS_ARGUMENTS,
  drafts: DRAFTS_ARGUMENTS,
  email: EMAIL_ARGUMENTS,
  floating: FLOATING_ARGUMENTS,
  inbox: INBOX_ARGUMENTS,
  meetingCard: MEETING_CARD_ARGUMENTS,
  meetings: MEETINGS_ARGUMENTS,
  notifications: {},
  openAtLogin: OPEN_AT_LOGIN_ARGUMENTS,
  playlists: PLAYLISTS_ARGUMENTS,
  recorder: RECORDER_ARGUMENTS,
  recordingDevices: RECORDING_DEVICES_ARGUMENTS,
  settings: SETTINGS_ARGUMENTS,
  tasks: TASKS_ARGUMENTS,
  updates: UPDATES_ARGUMENTS,
  workspace: WORKSPACE_ARGUMENTS,
}
