/*
 * Runs the real auth service against a local platform, with Electron replaced by a mock and the
 * session file in a temporary folder. After a password sign-in it makes that file impossible to
 * write or delete, then checks that refreshes still work while a sign-out reports failure.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { LOCAL_PASSWORD, PEOPLE } from '../../../../stand_in/platform/company/people'
import { startPlatform } from '../../../../stand_in/platform/start-platform'
import { fakeLog } from '../../../../tests/fake-system'
import { createWorkUnderWay } from '../api/create-work-under-way'
import { readBuildSettings } from '../build-settings'
import { fakeQuit } from '../fake-quit'
import { createAuth } from './create-auth'

/**
 * Vitest moves vi.mock above the imports, so what its factory uses must be hoisted too. The test
 * fills in the folder before createAuth asks for the path.
 */
const computer = vi.hoisted(() => ({ folder: '' }))
vi.mock('electron', () => ({
  app: { getPath: () => computer.folder },
  safeStorage: {
    isAsyncEncryptionAvailable: async () => true,
    // On Linux, keychainCipher returns null for 'basic_text', and nothing would then be saved.
    getSelectedStorageBackend: () => 'gnome_libsecret',
    encryptStringAsync: async (text: string) => Buffer.from(text),
  },
}))

test('new tokens that can’t be saved keep the person signed in, but a sign-out that can’t be saved has failed', async () => {
  computer.folder = mkdtempSync(join(tmpdir(), 'vemra-auth-'))
  const platform = await startPlatform({ plain: true })
  onTestFinished(async () => {
    await platform.stop()
    rmSync(computer.folder, { recursive: true })
  })
  const url = 'https://backend.example.com' // Only one with encryption is trusted.
  const { onShutdown, onStayOpen } = fakeQuit().hooks
  const auth = createAuth({
    build: readBuildSettings({ packaged: false, env: { VEMRA_BACKEND_URL: url, VEMRA_BACKEND_KEY: 'key' } }),
    // The client sees only the https address, while requests go to the local platform.
    fetch: (address, options) => fetch(String(address).replace(url, platform.backendUrl), options),
    openExternal: async () => {},
    onBrowserSignInFinished() {},
    work: createWorkUnderWay(),
    ...{ onShutdown, onShutdownEnd: onShutdown, onStayOpen },
    log: fakeLog(),
  })
  await auth.signInWithPassword({ email: PEOPLE.maren.email, password: LOCAL_PASSWORD })
  rmSync(join(computer.folder, 'session'))
  mkdirSync(join(computer.folder, 'session')) // Nothing can replace or delete it as a file.
  for (const _hour of [1, 2]) expect(await auth.refreshAccessToken()).toEqual(expect.any(String))
  expect(await auth.getState()).toMatchObject({ status: 'signed-in' })
  // A failed removal under the session's own key isn't swallowed as a failed save is, so it
  // reaches signOut.
  expect(await auth.signOut()).toMatchObject({ status: 'failed' })
})
