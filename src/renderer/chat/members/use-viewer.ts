/*
 * Turns the signed-in user into the chat's viewer, with a lower-case id and a name that falls back
 * to the email, then to “You”.
 */
import { useMemo } from 'react'
import type { AuthUser } from '../../../bridge/account/auth-state'
import type { Viewer } from './member-rows'
import { MEMBERS_COPY } from './members-copy'

export function useViewer({ id, name, email }: AuthUser): Viewer {
  return useMemo(() => ({ id: id.toLowerCase(), name: name || email || MEMBERS_COPY.you }), [id, name, email])
}
