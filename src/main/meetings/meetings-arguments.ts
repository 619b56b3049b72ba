import { z } from 'zod'
import type { ArgumentSchemas } from '../backend/argument-schemas'

// A calendar's ids can be far longer than our own. Both are only compared with what main already holds.
const key = z.tuple([z.string()])

export const MEETINGS_ARGUMENTS = { join: key } satisfies ArgumentSchemas<'meetings'>

export const MEETING_CARD_ARGUMENTS = {
  join: key,
  remindAtStart: key,
  dismiss: key,
  fitHeight: z.tuple([z.number().positive()]),
} satisfies ArgumentSchemas<'meetingCard'>
