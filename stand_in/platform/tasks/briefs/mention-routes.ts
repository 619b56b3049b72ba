/*
 * Answers the list of people whom a text can mention: everybody whom workspacePeople gives for the
 * caller's workspace, with a guest's role renamed to external_collaborator and the other roles
 * passed on as they are.
 */
import { json, type ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { photoAddress } from '../../storage/picture-routes'
import { workspacePeople } from '../task-access'

/** The people that a text can mention. */
export function mentionRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: '/api/desktop/mentions/members',
      answer({ workspace }) {
        const members = workspacePeople(state, workspace).map(({ person, role }) => ({
          userId: person.id,
          name: person.name,
          email: person.email,
          role: role === 'guest' ? 'external_collaborator' : role,
          avatarUrl: photoAddress(state.backendUrl, person),
        }))
        return json({ members })
      },
    },
  ]
}
