import { type Platform, startPlatform } from '../../stand_in/platform/start-platform'
import { type LaunchOptions, launchApp } from './launch-app'

export type SetUp = {
  readonly platform?: Parameters<typeof startPlatform>[0]
  readonly app?: LaunchOptions
  /** Runs before the app starts, to add data or faults to the platform. */
  readonly prepare?: (platform: Platform) => unknown
}
export type AppWithPlatform = Awaited<ReturnType<typeof launchWithPlatform>>

/** The app with a local platform of its own, and nobody signed in. Journeys, pictures and benchmarks all start here. */
export async function launchWithPlatform(setUp: SetUp = {}) {
  const platform = await startPlatform(setUp.platform)
  const launch = (options?: LaunchOptions) =>
    launchApp({ ...setUp.app, ...options, env: { ...platform.env, ...setUp.app?.env, ...options?.env } })

  try {
    await setUp.prepare?.(platform)
    let app = await launch()
    return {
      platform,
      app,
      page: app.page,
      /** Starts the app again on the same data, after `app.quit()` or `app.kill()`. Go on with the app it returns. */
      async relaunch(options?: LaunchOptions) {
        await app.kill()
        app = await launch({ ...options, userData: app.userData })
        return app
      },
      async stop() {
        await app.stop()
        await platform.stop()
      },
    }
  } catch (error) {
    await platform.stop()
    throw error
  }
}
