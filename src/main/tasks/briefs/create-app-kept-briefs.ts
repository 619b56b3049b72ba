/*
 * Wires the kept briefs to the running app: an encrypted file in the user data folder, the sign-in
 * state, the shutdown hook and the system clock. The store does the reading and writing, and
 * `createKeptBriefs` decides what goes into it.
 */
import { join } from 'node:path'
import { app } from 'electron'
import { errorName } from '../../../bridge/error-name'
import type { AuthService } from '../../backend/auth/auth-service'
import { keychainCipher } from '../../backend/auth/create-auth'
import { createSessionStore } from '../../backend/auth/create-session-store'
import { logger } from '../../backend/logger'
import type { OnShutdown } from '../../backend/quit-hooks'
import { createKeptBriefs } from './create-kept-briefs'

type Deps = {
  readonly auth: Pick<AuthService, 'getState'>
  readonly onPaused: () => void
  readonly onShutdown: OnShutdown
}

/** The texts that people have typed and that aren't saved or sent yet, in one encrypted file for all services. */
export function createAppKeptBriefs({ auth, onPaused, onShutdown }: Deps) {
  const log = logger.create('tasks')
  const filePath = join(app.getPath('userData'), 'unsaved-briefs')
  const cipher = keychainCipher()
  // The cipher goes to the store as a promise, so nothing here waits for the keychain. This branch
  // merely logs that none was found.
  void cipher.then((found) => {
    if (!found) log.warn('tasks.kept_briefs_in_memory', { reason: 'no OS keychain available' })
  })

  const store = createSessionStore({
    filePath,
    cipher,
    onUnreadable: (error) => log.error('tasks.kept_briefs_unreadable', { error: errorName(error) }),
    setUnreadableAside: {
      onFailed: (error) => log.error('tasks.kept_briefs_not_put_by', { error: errorName(error) }),
    },
  })

  return createKeptBriefs({
    store,
    onDisk: store.isOnDisk,
    // Null unless the state is `signed-in`, which makes `list` refuse and `dropDescription` do
    // nothing.
    async userId() {
      const state = await auth.getState()
      return state.status === 'signed-in' ? state.user.id : null
    },
    onPaused,
    onShutdown,
    log,
    now: Date.now,
  })
}
