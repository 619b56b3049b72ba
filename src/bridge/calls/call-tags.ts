import { z } from 'zod'
import { count, longText, shortText, tagSummary } from './call-fields'

const reader = z.object({ name: shortText })

const callTag = tagSummary.extend({
  description: longText.nullable(),
  /** `hiddenDashboard`: a dashboard that the person can't see reads the tag too. */
  readers: z.object({ dashboard: reader.nullable(), agents: reader.array(), hiddenDashboard: z.boolean() }),
  canDelete: z.boolean(),
  callCount: count,
})
/** @public */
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
  next: olderCursor.nullable(),
})
