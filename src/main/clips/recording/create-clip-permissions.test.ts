/*
 * Checks which permission is reported missing on each system, how a recheck answers, which page
 * may use which media, and where the computer's sound can be recorded. `permissionsOn` builds the
 * real permission object over fake system answers, so a case states only what differs from
 * granted. The last two tables call plain functions that hold no state.
 */
import { expect, test, vi } from 'vitest'
import { fakeLog } from '../../../../tests/fake-system'
import type { ClipPermission } from '../../../bridge/clips/clip-recording'
import { allowsCapturePermission, computerSoundSupport, createClipPermissions } from './create-clip-permissions'

const ALL = { screen: true, camera: true, microphone: true }

function permissionsOn(platform: string, statuses: Partial<Record<ClipPermission, string>>) {
  return createClipPermissions({
    platform,
    accessStatus: (permission) => statuses[permission] ?? 'granted',
    // Only the camera is granted on asking. With camera and microphone both undetermined, the
    // microphone is therefore what stays missing.
    askForAccess: async (device) => device === 'camera',
    // The rejection shows that a failed screen ask doesn't escape from `missing`: the status is
    // read again and still says denied.
    requestScreen: () => Promise.reject(new Error('Failed to get sources')),
    openExternal: vi.fn(),
    log: fakeLog(),
  })
}

test.each([
  ['darwin', { screen: 'denied', microphone: 'denied' }, 'screen'],
  ['darwin', { camera: 'not-determined', microphone: 'not-determined' }, 'microphone'],
  ['darwin', { camera: 'restricted' }, 'camera'],
  ['win32', { screen: 'denied', microphone: 'not-determined' }, null],
  ['win32', { microphone: 'denied' }, 'microphone'],
  ['linux', { screen: 'denied', camera: 'denied' }, null],
])('on %s with %o, what is missing is %s', async (platform, statuses, missing) => {
  expect(await permissionsOn(platform, statuses).missing(ALL)).toBe(missing)
})

test('a Mac is asked to reopen once the screen’s settings were opened', async () => {
  const permissions = permissionsOn('darwin', { screen: 'denied' })
  expect(permissions.recheck('screen').status).toBe('missing')
  await permissions.openSettings('screen')
  expect([permissions.recheck('screen').status, permissions.recheck('camera').status]).toEqual(['reopen', 'allowed'])
  // Windows has no settings address for the screen, so this rejects before anything is opened.
  await expect(permissionsOn('win32', {}).openSettings('screen')).rejects.toThrow('No system settings')
})

// The bubble row without media types matters: `every` holds for an empty list, so that request is
// refused by the length check alone.
test.each([
  ['capture', 'display-capture', [], true],
  ['capture', 'media', ['audio', 'video'], true],
  ['capture', 'geolocation', [], false],
  ['bubble', 'media', ['video'], true],
  ['bubble', 'media', ['video', 'audio'], false],
  ['bubble', 'media', [], false],
  ['bubble', 'display-capture', ['video'], false],
  ['other', 'media', ['video'], false],
])('the %s page asking for %s %o: %s', (page, permission, mediaTypes, isAllowed) => {
  const asker = { fromCaptureWindow: page === 'capture', fromBubble: page === 'bubble' }
  expect(allowsCapturePermission({ permission, mediaTypes, ...asker })).toBe(isAllowed)
})

test.each([
  ['darwin', '14.2.1', 'available'],
  ['darwin', '12.7', 'unavailable'],
  ['darwin', '', 'unavailable'],
  ['win32', '10.0', 'available'],
])('the computer’s sound on %s "%s" is %s', (platform, version, status) => {
  expect(computerSoundSupport(platform, version).status).toBe(status)
})
