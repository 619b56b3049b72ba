import { join } from 'node:path'
import { app, safeStorage, session } from 'electron'
import type { Fetch } from '../api/create-net-fetch'
import type { WorkUnderWay } from '../api/create-work-under-way'
import type { BuildSettings } from '../build-settings'
import { errorMessage } from '../error-message'
import { secureOrigin } from '../links/secure-origin'
import type { Log } from '../logger'
import type { OnShutdown, OnStayOpen } from '../quit-hooks'
import type { AuthService } from './auth-service'
import { createAuthService } from './create-auth-service'
import { OAUTH_CALLBACK_PORT } from './create-browser-sign-in'
import { type Cipher, createSessionStore } from './create-session-store'
import { createSignInClient, STORAGE_KEY } from './create-sign-in-client'
import { createUnavailableAuthService } from './create-unavailable-auth-service'

type Deps = {
  readonly build: BuildSettings
  readonly fetch: Fetch
  readonly openExternal: (url: string) => Promise<void>
  readonly onBrowserSignInFinished: () => void
  readonly work: WorkUnderWay
  readonly onShutdown: OnShutdown
  /** For what must wait until no service needs the session any more. */
  readonly onShutdownEnd: OnShutdown
  readonly onStayOpen: OnStayOpen
  readonly log: Log
}

/** The app's sign-in service, or an inert one in a build without a backend. */
export function createAuth({ build, fetch, onShutdownEnd, onStayOpen, log, ...deps }: Deps): AuthService {
  const config = readSupabaseConfig(build)
  if (!config) {
    log.warn('auth.not_configured', { expected: ['VEMRA_BACKEND_URL', 'VEMRA_BACKEND_KEY'] })
    return createUnavailableAuthService()
  }
  const cipher = keychainCipher() // Not awaited: the keychain may prompt the person, and a window should be up first.
  void cipher.then((found) => found ?? log.warn('auth.session_not_saved', { reason: 'no OS keychain available' }))
  const store = createSessionStore({
    filePath: join(app.getPath('userData'), 'session'),
    cipher,
    onUnreadable: (error) => log.warn('auth.saved_session_unreadable', { error: errorMessage(error) }),
  })
  const logNotSaved = (error: unknown) => log.warn('auth.session_not_saved', { reason: errorMessage(error) })
  const storage = {
    ...store,
    /** A full disk must not block the sign-in: the session then lasts until the app quits. */
    setItem: (key: string, value: string) => store.setItem(key, value).catch(logNotSaved),
    /** With each new session the library removes other keys, too. Only a sign-out must know that it failed. */
    removeItem: (key: string) =>
      key === STORAGE_KEY ? store.removeItem(key) : store.removeItem(key).catch(logNotSaved),
  }
  const client = createSignInClient({ ...config, storage, fetch })
  onShutdownEnd(client.finishRefreshes)
  onStayOpen(client.allowRefreshes)
  return createAuthService({
    ...deps,
    client,
    backendUrl: config.url,
    clearPageCache: () => session.defaultSession.clearCache(),
    log,
    callbackPort: app.isPackaged ? OAUTH_CALLBACK_PORT : 0,
  })
}

/** Null where the system has no keychain, since everything would be stored in plain text. */
export async function keychainCipher(): Promise<Cipher | null> {
  const isPlainText = process.platform === 'linux' && safeStorage.getSelectedStorageBackend() === 'basic_text'
  if (isPlainText || !(await safeStorage.isAsyncEncryptionAvailable())) return null
  return {
    encrypt: (text) => safeStorage.encryptStringAsync(text),
    decrypt: async (bytes) => (await safeStorage.decryptStringAsync(bytes)).result,
  }
}

/** Null where a build names no backend, or one that can't be trusted with a password. */
function readSupabaseConfig({ VEMRA_BACKEND_URL: url, VEMRA_BACKEND_KEY: anonKey }: BuildSettings) {
  return secureOrigin(url) && anonKey ? { url, anonKey } : null
}
