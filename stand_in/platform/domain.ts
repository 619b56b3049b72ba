import type { ProductRoute, Route } from './route'
import type { PlatformState } from './state'

/** What a domain adds to the platform. Declare it with `satisfies Domain`, so that its options keep their names. */
export type Domain = {
  /** Routes of the product API, for signed-in members of a workspace. */
  readonly productRoutes?: (state: PlatformState) => ProductRoute[]
  /** Routes on the API's origin that check no sign-in, such as the web app's pages. */
  readonly publicRoutes?: (state: PlatformState) => Route[]
  /** Routes on the backend's origin: sign-in and storage. They check their own credentials. */
  readonly backendRoutes?: (state: PlatformState) => Route[]
  readonly commands?: readonly Command[]
  /** Numeric start options, each with its line of help: `npm start -- --calls 10000`, `startPlatform({ calls })`. */
  readonly options?: Readonly<Record<string, string>>
}

/** A line typed into the terminal of `npm start`, or passed to `runCommand` by a test. */
export type Command = {
  /** The command's name, then its arguments: "slow <ms>". */
  readonly usage: string
  readonly help: string
  /** Returns the message to print, or null when the arguments don't fit the usage. */
  readonly run: (args: readonly string[], state: PlatformState) => string | null
}
