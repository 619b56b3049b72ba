/*
 * Pushes sequences of recorder states through followSignOutNotices and compares the shown texts
 * with the expected ones. The fake notice adds its text to a list when shown, so a missing notice
 * fails the test just as a repeated one does.
 */
import { expect, test } from 'vitest'
import { fakeLog, fakeSource } from '../../../tests/fake-system'
import { IDLE, RECORDING } from '../../../tests/recorder-states'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { SIGN_OUT_COPY } from '../../bridge/recorder/sign-out-copy'
import { followSignOutNotices } from './follow-sign-out-notices'

const KEPT = { ...RECORDING, signedOut: true }
const STOPPED = { status: 'off', signedOutDuring: 'stopped' } as const

// A stop that fails goes from kept to stopping and back to kept with one notice. A sign-in that
// returned in between makes the next loss a new event, so that row expects two.
test.each<[string, RecorderState[], string[]]>([
  ['a pause', [KEPT, { ...KEPT, paused: true }], [SIGN_OUT_COPY.kept]],
  ['a stop that fails', [KEPT, { ...KEPT, stopping: true }, KEPT], [SIGN_OUT_COPY.kept]],
  ['a second loss', [KEPT, { ...KEPT, signedOut: false }, KEPT], [SIGN_OUT_COPY.kept, SIGN_OUT_COPY.kept]],
  [
    'a loss while stopping',
    [
      { ...KEPT, stopping: true },
      { status: 'off', signedOutDuring: 'kept' },
    ],
    [],
  ],
  ['a sign-out', [STOPPED, STOPPED], [SIGN_OUT_COPY.stopped]],
])('tells each event once: %s', (_name, states, expected) => {
  const shown: string[] = []
  const recorder = fakeSource<RecorderState>(IDLE)
  followSignOutNotices({
    recorder,
    notices: {
      isSupported: () => true,
      create: (text) => ({ onClick() {}, show: () => shown.push(text) }),
    },
    openMainWindow() {},
    log: fakeLog(),
  })
  for (const state of states) recorder.push(state)
  expect(shown).toEqual(expected)
})
