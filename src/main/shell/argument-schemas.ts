/*
 * Maps channels to the zod tuples for their arguments, and makes the compiler hold each tuple to
 * the parameters that the bridge contract declares.
 */
import { type ZodType, z } from 'zod'
import type { Channel, DesktopApi } from '../../bridge/contract'

/** For operations that write, open things or touch files. The others check their own arguments. */
export const ARGUMENT_SCHEMAS: { readonly [Name in Channel]?: ZodType<ArgumentsOf<Name>> } = {
  'settings.setRecordVideo': z.tuple([z.boolean()]),
  'settings.setMeetingReminders': z.tuple([z.boolean()]),
  'settings.setMenuBarMeeting': z.tuple([z.boolean()]),
  'settings.setNightUpdate': z.tuple([z.boolean()]),
  'settings.setRecordLocallyWarningSeen': z.tuple([z.boolean()]),
  'settings.setTheme': z.tuple([z.enum(['light', 'dark', 'system'])]),
  'settings.setNotchChoice': z.tuple([z.enum(['auto', 'notch', 'floating'])]),
}

type Run = (...args: never[]) => unknown
/**
 * Splits the channel at its dot: `settings.setTheme` becomes the area `settings` and the operation
 * `setTheme`, whose parameters are the result. `Extract` keeps only functions, as `Parameters`
 * accepts nothing else.
 */
type ArgumentsOf<Name> = Name extends `${infer Area extends keyof DesktopApi}.${infer Operation}`
  ? Parameters<Extract<DesktopApi[Area][Operation & keyof DesktopApi[Area]], Run>>
  : never
