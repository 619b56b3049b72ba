import { z } from 'zod'

/** Forms that the records of a call share. */
export const id = z.uuid()
export const moment = z.iso.datetime({ offset: true })
export const milliseconds = z.number().nonnegative()
export const count = z.number().int().nonnegative()
export const shortText = z.string().max(1_000)
export const longText = z.string().max(100_000)
export const documentText = z.string().max(2_000_000)

/** A picture that a page may load: our storage is checked by the page's own policy. */
export const pictureAddress = z.url({ protocol: /^https$/ }).max(2_048)

/** A member of the workspace, as far as their photo goes. */
export const member = z.object({ avatarUrl: z.string().nullish() })

export const tagSummary = z.object({ id, name: shortText, defaultKind: shortText.nullable() })
export type CallTag = Readonly<z.infer<typeof tagSummary>>
export const tagSource = z.enum(['person', 'agent', 'rule'])
export const clientSource = z.enum(['person', 'proposed', 'rule'])
