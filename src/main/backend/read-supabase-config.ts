import type { BuildSettings } from './build-settings'

/** Null where a build names no backend, or one that can't be trusted with a password. */
export function readSupabaseConfig({ VEMRA_BACKEND_URL: url, VEMRA_BACKEND_KEY: anonKey }: BuildSettings) {
  const isSafe = URL.canParse(url) && new URL(url).protocol === 'https:'
  return isSafe && anonKey ? { url, anonKey } : null
}
