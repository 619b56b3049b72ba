/*
 * Checks which facts `callFacts` gives and in what order, with each case laying its own fields
 * over one base call.
 */
import { expect, test } from 'vitest'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { callFacts } from './call-facts'

/**
 * `recorderNeverJoined` is left out, so a call counts as missed only in the case that sets it.
 */
const CALL = {
  meetingSource: 'zoom',
  meetingPlatform: 'Zoom',
  durationMs: 41 * 60_000,
  recorderSourceKind: 'bot',
  recordedByVemraRecorder: true,
  provider: null,
  partial: false,
} as CallDetail // What the facts are made of.

// The second case has no duration either, yet keeps its notetaker fact: a missed call needs both a
// null duration and `recorderNeverJoined`.
test.each<{ of: string; call: Partial<CallDetail>; facts: readonly string[] }>([
  { of: 'a platform with a logo', call: {}, facts: ['noon', '41m', 'Recorded by the notetaker'] },
  {
    of: 'a platform without one',
    call: { meetingSource: 'generic', meetingPlatform: 'Conference phone', durationMs: null, partial: true },
    facts: ['Conference phone', 'noon', 'Recorded by the notetaker', 'Recorded in part'],
  },
  {
    of: 'an outside recorder',
    call: { recorderSourceKind: null, recordedByVemraRecorder: false, provider: 'fathom' },
    facts: ['noon', '41m', 'Imported from Fathom'],
  },
  { of: 'which the notetaker missed all', call: { recorderNeverJoined: true, durationMs: null }, facts: ['noon'] },
])('a call of $of', ({ call, facts }) => {
  expect(callFacts({ ...CALL, ...call }, 'noon')).toEqual(facts)
})
