import { onTestFinished } from 'vitest'
import { startPlatform } from '../../stand_in/platform/start-platform'
import { launchApp } from './launch-app'
import { signInAsMaren } from './sign-in-as'

type Options = {
  readonly platform?: Parameters<typeof startPlatform>[0]
  readonly app?: Parameters<typeof launchApp>[0]
}

/** A platform and an app for the current test alone. Both are stopped when the test ends. @public */
export async function signedOutApp(options: Options = {}) {
  const platform = await startPlatform(options.platform)
  onTestFinished(() => platform.stop())
  const app = await launchApp({ ...options.app, env: { ...platform.env, ...options.app?.env } })
  onTestFinished(() => app.stop())
  return { platform, app, page: app.page }
}

/** The same, with Maren signed in at Tidewell. */
export async function signedInApp(options: Options = {}) {
  const started = await signedOutApp(options)
  await signInAsMaren(started.page, started.platform)
  return started
}
