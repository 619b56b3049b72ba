import { expect, test, vi } from 'vitest'
import { createRecordingSdk } from '../../../../stand_in/recording_sdk/recording-sdk'
import { SILENT } from '../machine/recorder-harness'
import { appNamed } from './app-named'
import { createRecallSdk } from './create-recall-sdk'
import type { EngineEvent } from './recording-engine'

const window = { id: 'w1' }

async function started(platform = 'win32') {
  const sdk = createRecordingSdk()
  const log = { ...SILENT, error: vi.fn() }
  const load = async () => sdk
  const engine = await createRecallSdk({ apiUrl: 'https://recorder.test', liveTranscript: true, platform, log, load })
  const events: EngineEvent[] = []
  await engine.start((event) => events.push(event))
  // `splice` empties the list while checking it, so the three permission events of the start don't
  // show up in a test's own expectations.
  expect(events.splice(0).map(({ type }) => type)).toEqual(['permission', 'permission', 'permission'])
  return { engine, events, log, computer: sdk.computer }
}

test("translates the SDK's events", async () => {
  const { computer, events } = await started()
  computer.openMeeting({ id: 'w1', title: ' Review ', platform: 'google-meet', link: 'https://meet.test/a' })
  // A "timeout" from the SDK must come out as "not-sent".
  computer.emit('compliance-message-status', { window, status: 'timeout' })
  computer.emit('media-capture-status', { window, type: 'audio', capturing: false })
  // Nothing in the expected list answers this one: a permission outside `RECORDER_PERMISSIONS` is
  // dropped.
  computer.emit('permission-status', { permission: 'camera', granted: false })
  computer.emit('error', { message: 'No disk' })
  computer.emit('meeting-closed', { window })
  expect(events).toEqual([
    {
      type: 'meeting-detected',
      meeting: { id: 'w1', title: 'Review', app: 'meet' },
      link: 'https://meet.test/a',
      platform: 'google-meet',
    },
    { type: 'notice', meetingId: 'w1', status: 'not-sent' },
    { type: 'media', meetingId: 'w1', media: 'audio', capturing: false },
    { type: 'error', meetingId: null, message: 'No disk' },
    { type: 'meeting-closed', meetingId: 'w1' },
  ])
})

test("rewrites each participant's line until it is final, and logs only the first unreadable event", async () => {
  const { computer, events, log } = await started()
  function say(event: 'partial' | 'final', participant: object, text: string, relative = 0) {
    const words = text ? text.split(' ').map((word) => ({ text: word, start_timestamp: { relative } })) : []
    computer.emit('realtime-event', { window, event: `transcript.${event}`, data: { data: { participant, words } } })
  }
  const maren = { id: 7, name: 'Maren' }
  // No words and no open line, so no transcript event may follow.
  say('partial', maren, '')
  // A start before zero is raised to 0.
  say('partial', maren, 'Good', -1)
  say('final', { id: 8, name: ' ' }, 'Hello', 2)
  // The line is already open, so it keeps its start of 0 and the 3 is ignored.
  say('partial', maren, 'Good morning', 3)
  // An empty final event closes the line with the text "Good morning".
  say('final', maren, '')
  say('partial', maren, 'So', 5)
  // A participant without an id fails the schema. The second such event must leave no further log
  // entry.
  say('partial', {}, 'Unreadable')
  say('partial', {}, 'Unreadable')

  // `Object.values` follows the order in which the reader writes its fields: id, startedAt, text,
  // speaker, final. Reordering them there breaks this comparison.
  expect(events.map((event) => event.type === 'transcript' && Object.values(event.line))).toEqual([
    ['7-1', 0, 'Good', 'Maren', false],
    ['8-2', 2, 'Hello', 'Unknown speaker', true],
    ['7-1', 0, 'Good morning', 'Maren', false],
    ['7-1', 0, 'Good morning', 'Maren', true],
    ['7-3', 5, 'So', 'Maren', false],
  ])
  expect(log.error.mock.calls).toEqual([
    ['recorder.live_transcript_unreadable', { event: 'transcript.partial', fieldPath: 'participant.id' }],
  ])
})

test('recovers from three crashes, and stops at the fourth', async () => {
  const { computer, events } = await started()
  for (let crash = 0; crash < 4; crash++) computer.crash()
  expect(events.map(({ type }) => type)).toEqual(['restarting', 'restarting', 'restarting', 'stopped'])
})

test('an orderly exit is no crash', async () => {
  const { computer, engine, events } = await started()
  // An exit code of 0, a SIGTERM and a requested shutdown each give "stopped" and use up no
  // restart.
  computer.exit({ code: 0, signal: null })
  computer.exit({ code: null, signal: 'SIGTERM' })
  await engine.shutdown()
  expect(events.map(({ type }) => type)).toEqual(['stopped', 'stopped', 'stopped'])
})

test('started again after a shutdown, it sends each event once and recovers from a crash', async () => {
  const { computer, engine, events } = await started()
  await engine.shutdown()
  await engine.start((event) => events.push(event))
  // Clears away what the shutdown and the second start sent. A single "restarting" then shows that
  // the listeners were not added twice and that the shutdown flag was taken back.
  events.length = 0
  computer.crash()
  expect(events).toEqual([{ type: 'restarting' }])
})

test('picks devices on Windows only, and skips those it cannot read', async () => {
  const { engine } = await started()
  expect((await engine.listAudioDevices()).map(({ id }) => id)).toEqual(['microphone', 'speakers'])
  expect([engine.picksDevices, (await started('darwin')).engine.picksDevices]).toEqual([true, false])
})

// Words are compared whole, so "zoomer" is not Zoom. "GoogleMeet" has no separator to split at and
// is matched as one lower-case word.
test.each([
  ['GoogleMeet', 'meet'],
  ['ms teams', 'teams'],
  ['msteams', 'teams'],
  ['zoom.us', 'zoom'],
  ['slack_huddle', 'slack'],
  ['zoomer', null],
])('the platform word "%s" names %s', (word, app) => {
  expect(appNamed(word)).toBe(app)
})
