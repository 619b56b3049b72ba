import type { BuildSettings } from '../build-settings'
import { secureOrigin } from '../links/secure-origin'

/** Null where a build names no backend, or one that can't be trusted with a password. */
export function readSupabaseConfig({ VEMRA_BACKEND_URL: url, VEMRA_BACKEND_KEY: anonKey }: BuildSettings) {
  return secureOrigin(url) && anonKey ? { url, anonKey } : null
}
