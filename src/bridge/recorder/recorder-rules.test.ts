import { expect, test } from 'vitest'
import { computerSystem } from '../computer-system'
import { byHandMeetNote } from './by-hand-meet-note'
import { callName } from './call-name'
import { applyLiveCallUpdate, type LiveCall } from './live-call'

const line = (id: string, text: string) => ({ id, text, startedAt: 0, speaker: 'Maren', final: false })
const item = { id: 'i', kind: 'action', title: 'Send the drawing', at: 4 } as const

test('a line that comes again keeps its place, and an item is raised once', () => {
  const live: LiveCall = { meetingId: 'a', transcript: [line('1', 'Good'), line('2', 'Hello')], raised: [item] }
  const rewritten = applyLiveCallUpdate(live, { type: 'line', line: line('1', 'Good morning') })
  const longer = applyLiveCallUpdate(rewritten, { type: 'line', line: line('3', 'So') })
  expect(longer?.transcript.map(({ text }) => text)).toEqual(['Good morning', 'Hello', 'So'])
  expect(applyLiveCallUpdate(live, { type: 'raised', item })).toBe(live)
  expect(applyLiveCallUpdate({ ...live, raised: null }, { type: 'raised', item })?.raised).toBeNull()
  expect(applyLiveCallUpdate(null, { type: 'line', line: line('1', 'Good') })).toBeNull()
})

test.each([
  [' Review ', 'zoom', 'Review'],
  ['Zoom Meeting', 'zoom', 'Zoom call'],
  [null, 'slack', 'Slack huddle'],
  [' ', null, 'Untitled call'],
] as const)('the title %j in %s is called "%s"', (title, app, name) => {
  expect(callName({ id: 'a', title, app })).toBe(name)
})

test.each([
  ['darwin', 'Chrome, Safari, Arc, Brave, Comet or Dia'],
  ['win32', 'Chrome or Edge'],
  ['linux', 'a browser Vemra notices'],
])('the note on %s names %s', (platform, browsers) => {
  expect(byHandMeetNote(computerSystem(platform))).toContain(`open it in ${browsers} instead`)
})
