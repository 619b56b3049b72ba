/*
 * Renders the recording page on a fake bridge and checks what the person would see. The tests
 * release bridge answers, failures and pushes by hand, which fixes the order of events. One test
 * covers which rows appear, the other how the microphone list takes pushes, picks and failed
 * reads.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { FrameKind } from '../../../bridge/app-info'
import type { RecordingDevicesState } from '../../../bridge/recorder/recording-devices-state'
import type { SettingsState, SoundOnlyAvailability } from '../../../bridge/settings/settings-state'
import { RecordingPage } from './recording-settings'

const SETTINGS: SettingsState = {
  status: 'ready',
  recordVideo: true,
  soundOnly: 'available',
  meetingReminders: true,
  menuBarMeeting: true,
  nightUpdate: false,
  recordLocallyWarningSeen: false,
  theme: 'system',
  notchChoice: 'auto',
}

/**
 * Each name also forms the id, so 'Headset' gets 'id Headset'. The output list stays empty, as the
 * tests look only at the microphone.
 */
function devices(...names: string[]): RecordingDevicesState {
  const input = { chosen: null, missing: false, options: names.map((name) => ({ id: `id ${name}`, name })) }
  return { status: 'ready', input, output: { ...input, options: [] } }
}
const microphone = () => screen.getByRole<HTMLSelectElement>('combobox', { name: 'Microphone' })
const options = () => [...microphone().options].map(({ text }) => text)

// The third case shows that `cannot-record` takes away the notch row even on a Mac, along with the
// advice on recording by hand.
test.each<[FrameKind, SoundOnlyAvailability, { locked: boolean; advice: boolean; notch: boolean }]>([
  ['mac', 'available', { locked: false, advice: true, notch: true }],
  ['mac', 'needs-newer-macos', { locked: true, advice: true, notch: true }],
  ['mac', 'cannot-record', { locked: true, advice: false, notch: false }],
  ['windows', 'available', { locked: false, advice: true, notch: false }],
])('the rows on %s where sound only is %s', async (system, soundOnly, expected) => {
  const bridge = fakeBridge({ settings: { getState: async () => ({ ...SETTINGS, soundOnly }) } })
  render(<RecordingPage recording={false} />)
  await screen.findByRole('switch')
  await bridge.answer('app.getInfo', { version: '1', logsFolder: '', webOrigin: null, system })
  expect({
    locked: screen.getByRole<HTMLInputElement>('switch').disabled,
    advice: screen.queryByText('Record by hand') !== null,
    notch: screen.queryByRole('combobox', { name: 'Recording controls' }) !== null,
  }).toEqual(expected)
})

test('a push wins over a read, a refused pick is taken back, and a failed refresh keeps the list', async () => {
  const bridge = fakeBridge()
  render(<RecordingPage recording={false} />)
  // The push comes before the first read is answered, so that read is out of date and 'Stale' is
  // dropped. The name ' ' is empty after trimming and shows as 'Unnamed microphone'.
  await bridge.emit('recordingDevices.onStateChanged', devices('Headset', ' '))
  await bridge.answer('recordingDevices.getState', devices('Stale'))
  expect(options()).toEqual(['Automatic', 'Headset', 'Unnamed microphone'])

  fireEvent.change(microphone(), { target: { value: 'id Headset' } })
  expect(microphone().value).toBe('id Headset')
  // The refusal starts a new read, which the next line fails. The three options stay, and the
  // select falls back to '', which is Automatic.
  await bridge.answer('recordingDevices.choose', { status: 'failed', message: 'It is gone.' })
  await bridge.fail('recordingDevices.getState')
  expect([screen.getByRole('alert').textContent, microphone().value, options().length]).toEqual(['It is gone.', '', 3])

  fireEvent.change(microphone(), { target: { value: 'id Headset' } })
  // The earlier refusal was cleared when this save began, so no alert is left once the pick is
  // accepted.
  await bridge.answer('recordingDevices.choose', { status: 'ok' })
  expect([screen.queryByRole('alert'), microphone().value]).toEqual([null, 'id Headset'])
})
