import { z } from 'zod'
import { orNull } from '../or-null'
import { id, shortText } from './call-fields'

/** Somebody of the workspace who may see a call, or could. */
const sharePerson = z.object({ userId: id, name: orNull(shortText), email: orNull(shortText) })
export type SharePerson = Readonly<z.infer<typeof sharePerson>>

export const callMembers = z.object({ members: sharePerson.array(), sharedWithTeam: z.boolean() })
export const addableCallMembers = z.object({ members: sharePerson.array() })
/** Everybody who has access to the call after a change. */
export const callHolders = z.object({ userIds: id.array() })
export const teamSharing = z.object({ sharedWithTeam: z.boolean() })
