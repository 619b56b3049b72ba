import { z } from 'zod'
import { orNull } from '../or-null'
import { count, longText, shortText, tagSummary } from './call-fields'

const reader = z.object({ name: shortText })

const callTag = tagSummary.extend({
  description: orNull(longText),
  /** `hiddenDashboard`: a dashboard that the person can't see reads the tag too. */
  readers: z.object({ dashboard: orNull(reader), agents: reader.array(), hiddenDashboard: z.boolean() }),
  canDelete: z.boolean(),
  callCount: count,
})
export type CallTag = Readonly<z.infer<typeof callTag>>

export const tagsRead = z.object({ tags: callTag.array(), noTagCount: count, dashboardsEnabled: z.boolean() })

/** The platform's own: it is sent back exactly as it came. */
export const olderCursor = z.object({ createdAt: shortText, id: shortText })
export type OlderCursor = Readonly<z.infer<typeof olderCursor>>

export const olderBatch = z.object({
  examined: count,
  tagged: count,
  noTag: count,
  failed: count,
  remaining: count,
  next: orNull(olderCursor),
})
