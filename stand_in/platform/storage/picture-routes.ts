import type { Person } from '../company/people'
import type { Domain } from '../domain'
import { file, type Route, refuse } from '../route'
import type { PlatformState } from '../state'
import { drawPortrait } from './draw-portrait'

const PHOTOS = '/storage/v1/object/public/avatars'

/** Where the storage keeps a person's photo; null for the few who never chose one. */
export function photoAddress(backendUrl: string, person: Person): string | null {
  return person.portrait ? `${backendUrl}${PHOTOS}/${person.id}.png` : null
}

export const storageDomain = { backendRoutes: pictureRoutes } satisfies Domain

function pictureRoutes({ company }: PlatformState): Route[] {
  return [
    {
      method: 'GET',
      path: `${PHOTOS}/:name`,
      answer({ params }) {
        const portrait = company.people.find(({ id }) => `${id}.png` === params.name)?.portrait
        return portrait ? file(drawPortrait(portrait), 'image/png') : refuse(404, 'not_found')
      },
    },
  ]
}
