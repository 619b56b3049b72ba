/*
 * Holds the argument schemas of several areas, one entry per operation. A tuple describes the
 * whole argument list, so a call such as `setTheme('dark')` is parsed as `['dark']`. `satisfies`
 * checks each table against its area while keeping the exact schema types.
 */
import { z } from 'zod'
import { INBOX_HELD_ANSWER_MAX } from '../../../bridge/inbox/inbox-answers'
import { NOTCH_CHOICES } from '../../../bridge/settings/settings-state'
import { type ArgumentSchemas, CHECKED_BY_SERVICE, idArgument } from '../../backend/argument-schemas'

/**
 * `CHECKED_BY_SERVICE` lets the arguments through unparsed, which leaves the checking to the
 * operation. In `reportWindow`, `area` may be null but not left out, and keys the object doesn't
 * name are dropped.
 */
export const APP_ARGUMENTS = {
  openWebPage: CHECKED_BY_SERVICE,
  pageAnswers: z.tuple([z.boolean()]),
  reportWindow: z.tuple([z.object({ area: z.string().nullable(), unsavedWork: z.boolean() })]),
} satisfies ArgumentSchemas<'app'>

export const AUTH_ARGUMENTS = {
  signInWithPassword: z.tuple([z.object({ email: z.string(), password: z.string() })]),
  verifyMfa: z.tuple([z.string()]),
  signOut: z.tuple([z.boolean().optional()]),
} satisfies ArgumentSchemas<'auth'>

/**
 * A text longer than the limit is refused, not cut short.
 */
export const DRAFTS_ARGUMENTS = {
  hold: z.tuple([idArgument, z.string().max(INBOX_HELD_ANSWER_MAX)]),
  held: z.tuple([idArgument]),
} satisfies ArgumentSchemas<'drafts'>

export const OPEN_AT_LOGIN_ARGUMENTS = { set: z.tuple([z.boolean()]) } satisfies ArgumentSchemas<'openAtLogin'>

export const SETTINGS_ARGUMENTS = {
  setRecordVideo: z.tuple([z.boolean()]),
  setMeetingReminders: z.tuple([z.boolean()]),
  setMenuBarMeeting: z.tuple([z.boolean()]),
  setNightUpdate: z.tuple([z.boolean()]),
  setRecordLocallyWarningSeen: z.tuple([z.boolean()]),
  setTheme: z.tuple([z.enum(['light', 'dark', 'system'])]),
  setNotchChoice: z.tuple([z.enum(NOTCH_CHOICES)]),
} satisfies ArgumentSchemas<'settings'>

export const UPDATES_ARGUMENTS = { dismiss: z.tuple([z.string()]) } satisfies ArgumentSchemas<'updates'>

export const WORKSPACE_ARGUMENTS = { choose: CHECKED_BY_SERVICE } satisfies ArgumentSchemas<'workspace'>
