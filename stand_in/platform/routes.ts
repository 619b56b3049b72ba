import type { AccessTokens } from './access-tokens'
import { accountRoutes } from './account/account-routes'
import { callRoutes } from './calls/call-routes'
import { stillRoutes } from './calls/meeting-stills'
import type { NotetakerOptions } from './calls/notetaker-routes'
import { type RecordingLinks, recordingRoutes } from './calls/recording/recording-routes'
import type { Company } from './company/create-company'
import { membersOnly } from './members-only'
import type { ProductRoute, Route } from './route'
import { signInRoutes } from './sign_in/sign-in-routes'
import { pictureRoutes } from './storage/picture-routes'
import { resizerRoutes } from './web_app/resizer-routes'
import { webPageRoutes } from './web_app/web-page-routes'

/** What every service is built from. Each start makes it anew, so what a service remembers ends with its platform. */
export type World = {
  readonly company: Company
  readonly tokens: AccessTokens
  readonly now: () => number
  readonly backendUrl: string
  readonly apiUrl: string
  /** How many years' worth of calls stand in the one year. */
  readonly callCopies: number
  readonly transcriptLines: number
  readonly recordings: RecordingLinks
  readonly notetaker: NotetakerOptions
}

/** Each service has one line here. The first route that fits a request answers it. */
export function platformRoutes(world: World): { backend: Route[]; api: Route[] } {
  const backend: Route[] = [
    ...signInRoutes(world),
    ...pictureRoutes(world),
    ...stillRoutes(world),
    ...recordingRoutes(world.recordings),
  ]
  const product: ProductRoute[] = [...accountRoutes(world), ...callRoutes(world)]
  return { backend, api: [...product.map(membersOnly(world)), ...resizerRoutes(world), ...webPageRoutes()] }
}
