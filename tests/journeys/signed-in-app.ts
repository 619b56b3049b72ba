import { onTestFinished } from 'vitest'
import { launchWithPlatform, type SetUp } from './launch-with-platform'
import { signInAsMaren } from './sign-in-as'

/** A platform and an app for the current test alone, with Maren signed in at Tidewell. Both stop when the test ends. */
export async function signedInApp(setUp?: SetUp) {
  const launched = await signedOutApp(setUp)
  await signInAsMaren(launched.page, launched.platform)
  return launched
}

/** The same with nobody signed in. `signInAs` signs somebody else in. */
export async function signedOutApp(setUp?: SetUp) {
  const launched = await launchWithPlatform(setUp)
  onTestFinished(launched.stop)
  return launched
}
