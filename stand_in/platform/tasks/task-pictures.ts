/*
 * Makes the signed addresses of task pictures and answers them. Both sides derive the token from
 * the picture's id through the same function, so nothing is stored between them; if one side
 * derived it otherwise, each picture would be refused with a 400.
 */
import { stableId } from '../company/stable-id'
import { file, type Route, refuse } from '../route'
import type { PlatformState } from '../state'
import { drawSharedScreen, SHARED_SCREENS } from '../storage/draw-shared-screen'

const PICTURES = '/storage/v1/object/sign/task-pictures'

const tokenFor = (pictureId: string) => stableId('task-picture-token', pictureId)

export function taskPictureUrl({ backendUrl }: PlatformState, pictureId: string): string {
  return `${backendUrl}${PICTURES}/${pictureId}?token=${tokenFor(pictureId)}`
}

/** The seeded pictures: measured curves and floor plans, picked by the picture's id. */
export function taskPictureRoutes(): Route[] {
  return [
    {
      method: 'GET',
      path: `${PICTURES}/:id`,
      answer({ params: { id = '' }, query }) {
        if (query.get('token') !== tokenFor(id)) return refuse(400, 'invalid_signature')
        // The remainder keeps the index below `SHARED_SCREENS`, and the same id gets the same
        // drawing each time.
        return file(drawSharedScreen([], id.charCodeAt(0) % SHARED_SCREENS), 'image/png')
      },
    },
  ]
}
