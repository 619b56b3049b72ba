import { z } from 'zod'
import { shortText } from './call-fields'
import { liveLine, pauseStart } from './call-record'
import { RECORDER_LIVE_STATES } from './call-values'

/** The notetaker's state in a running meeting, and the transcript lines since the last poll. */
export const botLive = z.object({
  state: z.enum(RECORDER_LIVE_STATES),
  failureReason: shortText.nullable().default(null),
  neverJoined: z.boolean().default(false),
  stoppable: z.boolean().default(false),
  pausable: z.boolean().default(false),
  pauseStartedAt: pauseStart.nullable().default(null),
  /** It had to leave the meeting, because it could not pause in it. */
  leftForPause: z.boolean().default(false),
  lines: liveLine.array(),
  /** More lines exist than fit into one answer. */
  hasMore: z.boolean().default(false),
})
export type BotLive = Readonly<z.infer<typeof botLive>>
