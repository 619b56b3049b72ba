import { onSearchNeedsNewer } from '../../../src/web_parts/runtime/relay/search-family'
import { webFetch } from '../../../src/web_parts/runtime/relay/web-fetch'

/** Runs in the app's page, bundled by the journey, so that the app needs no hook for tests. */
const relay = { webFetch, onSearchNeedsNewer }

declare global {
  var testRelay: typeof relay
}
globalThis.testRelay = relay
