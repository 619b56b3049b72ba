import { PEOPLE } from '../../../stand_in/platform/company/people'
import { signInAs } from '../sign-in-as'
import { signedOutApp } from '../signed-in-app'

/** Daniel is an admin with a single workspace, which he never has to choose. */
export async function adminApp() {
  const launched = await signedOutApp({ app: { reducedMotion: true } })
  await signInAs(launched.page, PEOPLE.daniel)
  return launched
}
