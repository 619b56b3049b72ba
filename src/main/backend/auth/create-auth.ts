import { join } from 'node:path'
import { app } from 'electron'
import type { Fetch } from '../api/create-net-fetch'
import type { BuildSettings } from '../build-settings'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import type { AuthService } from './auth-service'
import { createAuthService } from './create-auth-service'
import { OAUTH_CALLBACK_PORT } from './create-browser-sign-in'
import { createSessionStore } from './create-session-store'
import { createSignInClient } from './create-sign-in-client'
import { createUnavailableAuthService } from './create-unavailable-auth-service'
import { keychainCipher } from './keychain-cipher'
import { readSupabaseConfig } from './read-supabase-config'

type Deps = {
  readonly build: BuildSettings
  readonly fetch: Fetch
  readonly openExternal: (url: string) => Promise<void>
  readonly onBrowserSignInFinished: () => void
  readonly log: Log
}

/** The sign-in of this run. Without a backend in the build it says that there is none. */
export function createAuth({ build, fetch, log, ...deps }: Deps): AuthService {
  const config = readSupabaseConfig(build)
  if (!config) {
    log.warn('auth.not_configured', { expected: ['VEMRA_BACKEND_URL', 'VEMRA_BACKEND_KEY'] })
    return createUnavailableAuthService()
  }
  const cipher = keychainCipher() // Not waited for: the keychain may ask the person, who wants to see a window first.
  void cipher.then((found) => found ?? log.warn('auth.session_not_saved', { reason: 'no OS keychain available' }))
  const store = createSessionStore({
    filePath: join(app.getPath('userData'), 'session'),
    cipher,
    onUnreadable: (error) => log.warn('auth.saved_session_unreadable', { error: errorMessage(error) }),
  })
  const storage = {
    ...store,
    /** A full disk must keep nobody out: the session then lives as long as this run. */
    setItem: (key: string, value: string) =>
      store.setItem(key, value).catch((error) => log.warn('auth.session_not_saved', { reason: errorMessage(error) })),
  }
  return createAuthService({
    ...deps,
    client: createSignInClient({ ...config, storage, fetch }),
    backendUrl: config.url,
    log,
    callbackPort: app.isPackaged ? OAUTH_CALLBACK_PORT : 0,
  })
}
