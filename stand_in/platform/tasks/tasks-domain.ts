import type { Domain } from '../domain'
import { briefRoutes } from './briefs/brief-routes'
import { mentionRoutes } from './briefs/mention-routes'
import { archiveRoutes } from './structure/archive-routes'
import { guestRoutes } from './structure/guest-routes'
import { memberRoutes } from './structure/member-routes'
import { moveRoutes } from './structure/move-routes'
import { placeRoutes } from './structure/place-routes'
import { taskPictureRoutes } from './task-pictures'
import { viewRoutes } from './views/view-routes'

export const tasksDomain = {
  productRoutes: (state) => [
    ...placeRoutes(state),
    ...moveRoutes(state),
    ...archiveRoutes(state),
    ...memberRoutes(state),
    ...guestRoutes(state),

    ...viewRoutes(state),

    ...briefRoutes(state),
    ...mentionRoutes(state),
  ],
  backendRoutes: taskPictureRoutes,
  options: {
    tasks: 'how many tasks the longest list has',
    lists: 'adds a space with this many lists',
  },
} satisfies Domain
