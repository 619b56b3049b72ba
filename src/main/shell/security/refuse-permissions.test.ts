/*
 * Asks for the microphone as three different requesters, through both handlers that
 * refusePermissions installs on a mocked default session, and expects a yes only for the app's own
 * top-level page.
 */
import { expect, test, vi } from 'vitest'
import { APP_URL } from './app-page'
import { refusePermissions } from './refuse-permissions'

const defaultSession = vi.hoisted(() => ({ setPermissionRequestHandler: vi.fn(), setPermissionCheckHandler: vi.fn() }))
vi.mock('electron', () => ({ session: { defaultSession } }))

test.each([
  { who: 'our own page', isMainFrame: true, requestingUrl: APP_URL, mayHave: true },
  { who: 'a frame in it', isMainFrame: false, requestingUrl: APP_URL, mayHave: false },
  { who: 'another page', isMainFrame: true, requestingUrl: 'https://example.com/', mayHave: false },
])('the microphone for $who: $mayHave', async ({ mayHave, ...requester }) => {
  refusePermissions()
  const answer = vi.fn()
  // The mocks are shared by the cases, so `lastCall` picks the handler that this case has just
  // installed.
  const [request] = defaultSession.setPermissionRequestHandler.mock.lastCall ?? []
  request(null, 'media', answer, { ...requester, mediaTypes: ['audio'] })
  // Polled, because a granted request is answered only after a promise about the system's own
  // permission.
  await expect.poll(() => answer.mock.calls).toEqual([[mayHave]])
  const [check] = defaultSession.setPermissionCheckHandler.mock.lastCall ?? []
  expect(check(null, 'media', '', { ...requester, mediaType: 'audio' })).toBe(mayHave)
})
