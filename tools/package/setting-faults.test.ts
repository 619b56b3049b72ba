/*
 * Checks which settings are refused, by laying each row over a set that passes.
 */
import { expect, test } from 'vitest'
import { settingFaults } from './setting-faults'

const GOOD = {
  VEMRA_BACKEND_URL: 'https://backend.test',
  VEMRA_BACKEND_KEY: 'key',
  VEMRA_API_URL: 'https://app.test',
}
/**
 * Without an argument the key is left out altogether, not set to undefined.
 */
const withRecorder = (VEMRA_RECORDER_MODULE?: string) => ({
  VEMRA_RECORDER_URL: 'https://recorder.test',
  ...(VEMRA_RECORDER_MODULE !== undefined && { VEMRA_RECORDER_MODULE }),
})

// `sdk-two` isn't taken for `sdk`, since names are compared up to a slash.
test.each<[object, string[]]>([
  [{}, []],
  [{ VEMRA_API_URL: 'http://app.test', VEMRA_BACKEND_KEY: ' ' }, ['VEMRA_API_URL', 'VEMRA_BACKEND_KEY']],
  [{ VEMRA_BACKEND_URL: 'backend.test' }, ['VEMRA_BACKEND_URL']],
  [withRecorder(), ['VEMRA_RECORDER_MODULE']],
  [withRecorder('sdk'), []],
  [withRecorder('@acme/sdk/desktop'), []],
  [withRecorder('sdk-two'), ['VEMRA_RECORDER_MODULE']],
  [withRecorder('file:///sdk/index.js'), []],
])('with %j, these settings are refused: %j', (settings, refused) => {
  const faults = settingFaults({ ...GOOD, ...settings }, ['sdk', '@acme/sdk'])
  // Each fault starts with its setting's name, so the wording after it is free to change.
  expect(faults.map((fault) => fault.split(' ')[0])).toEqual(refused)
})
