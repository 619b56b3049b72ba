import { expect, test } from 'vitest'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { SIGN_OUT_COPY } from '../../bridge/recorder/sign-out-copy'
import { followSignOutNotices } from './follow-sign-out-notices'
import { SILENT } from './machine/recorder-harness'

const KEPT = {
  status: 'recording',
  meeting: { id: 'a', title: null, app: null },
  startedAt: '2026-03-02T09:00:00.000Z',
  live: true,
  stopping: false,
  paused: false,
  byHand: false,
  stopsAt: null,
  notice: null,
  lost: null,
  signedOut: true,
} as const
const STOPPED = { status: 'off', signedOutDuring: 'stopped' } as const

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
  let push = (_state: RecorderState) => {}
  followSignOutNotices({
    recorder: {
      getState: () => ({ status: 'idle' }),
      onStateChanged(listener) {
        push = listener
        return () => {}
      },
    },
    notices: {
      isSupported: () => true,
      create: (text) => ({ onClick() {}, onClose() {}, show: () => shown.push(text) }),
    },
    openMainWindow() {},
    log: SILENT,
  })
  for (const state of states) push(state)
  expect(shown).toEqual(expected)
})
