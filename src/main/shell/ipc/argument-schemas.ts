/*
 * Maps channels to schemas for the arguments that a page sends. Each schema is a tuple, so it
 * checks the number of arguments as well as their values. The types at the end derive each tuple
 * from the contract, so a schema that doesn't fit its operation fails to compile.
 */
import { type ZodType, z } from 'zod'
import type { Channel, DesktopApi } from '../../../bridge/contract'

/**
 * Checks only that there is a text of 1 to 200 characters, not that anything with this id exists.
 */
const id = z.string().min(1).max(200)

/** For operations that write, open things or touch files. The others check their own arguments. */
export const ARGUMENT_SCHEMAS: { readonly [Name in Channel]?: ZodType<ArgumentsOf<Name>> } = {
  'calls.pauseBot': z.tuple([id]),
  'calls.resumeBot': z.tuple([id, z.string().min(1).max(100)]),
  'calls.stopBot': z.tuple([id]),
  'calls.approveItem': z.tuple([id]),
  'calls.rejectItem': z.tuple([id]),
  'calls.pushTodos': z.tuple([id, id]),
  'calls.setTag': z.tuple([id, id.nullable()]),
  'calls.setClient': z.tuple([id, id.nullable()]),
  'calls.deleteCall': z.tuple([id]),
  'calls.addMembers': z.tuple([id, id.array().min(1).max(1_000)]),
  'calls.removeMember': z.tuple([id, id]),
  'calls.setSharedWithTeam': z.tuple([id, z.boolean()]),
  'settings.setRecordVideo': z.tuple([z.boolean()]),
  'settings.setMeetingReminders': z.tuple([z.boolean()]),
  'settings.setMenuBarMeeting': z.tuple([z.boolean()]),
  'settings.setNightUpdate': z.tuple([z.boolean()]),
  'settings.setRecordLocallyWarningSeen': z.tuple([z.boolean()]),
  'settings.setTheme': z.tuple([z.enum(['light', 'dark', 'system'])]),
  'settings.setNotchChoice': z.tuple([z.enum(['auto', 'notch', 'floating'])]),
}

/**
 * With `never[]` as parameters, a function with any parameters matches.
 */
type Run = (...args: never[]) => unknown
/**
 * Splits `calls.setTag` at the dot into area and operation, and takes that function's parameters.
 * A name that doesn't fit gives `never`.
 */
type ArgumentsOf<Name> = Name extends `${infer Area extends keyof DesktopApi}.${infer Operation}`
  ? Parameters<Extract<DesktopApi[Area][Operation & keyof DesktopApi[Area]], Run>>
  : never
