import { z } from 'zod'
import { orNull } from '../or-null'

/** Field schemas that the call records share. */
/** Of any version: imported calls keep the ids that they came with. */
export const id = z.guid()
export const moment = z.iso.datetime({ offset: true })
/** A start below 0 lies before the recording began. */
export const milliseconds = z.number()
export const count = z.number().int().nonnegative()
export const shortText = z.string().max(1_000)
/** Some services write a whole call as one line. */
export const longText = z.string().max(1_000_000)
export const documentText = z.string().max(2_000_000)

/** Any https address: the page's content policy limits pictures to our storage. */
export const pictureAddress = z.url({ protocol: /^https$/ }).max(2_048)

/** A workspace member, reduced to their photo. */
export const member = z.object({ avatarUrl: z.string().nullish() })

export const tagSummary = z.object({ id, name: shortText, defaultKind: orNull(shortText) })
export type CallTagSummary = Readonly<z.infer<typeof tagSummary>>
export const tagSource = z.enum(['person', 'agent', 'rule'])
export const clientSource = z.enum(['person', 'proposed', 'rule'])
