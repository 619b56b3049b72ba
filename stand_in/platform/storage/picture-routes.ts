import type { Person } from '../company/people'
import { portraitRoute } from '../company/portrait-route'
import type { Domain } from '../domain'

const PHOTOS = '/storage/v1/object/public/avatars'

/** Where the storage keeps a person's photo; null for the few who never chose one. */
export function photoAddress(backendUrl: string, person: Person): string | null {
  return person.portrait ? `${backendUrl}${PHOTOS}/${person.id}.png` : null
}

export const storageDomain = { backendRoutes: (state) => [portraitRoute(state, PHOTOS)] } satisfies Domain
