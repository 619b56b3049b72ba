import { expect, test } from 'vitest'
import { RECORDING } from '../../../tests/recorder-states'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { SIGN_OUT_COPY } from '../../bridge/recorder/sign-out-copy'
import { signOutLine } from '../shared/recorder/sign-out-note'

const KEPT = { ...RECORDING, signedOut: true }

test.each<{ name: string; state: RecorderState; line: string | null }>([
  { name: 'goes on after the sign-in was lost', state: KEPT, line: SIGN_OUT_COPY.kept },
  { name: 'is about to end', state: { ...KEPT, stopping: true }, line: null },
  { name: 'has ended since', state: { status: 'off', signedOutDuring: 'kept' }, line: SIGN_OUT_COPY.keptEnded },
  { name: 'was stopped', state: { status: 'off', signedOutDuring: 'stopped' }, line: SIGN_OUT_COPY.stopped },
  { name: 'never ran', state: { status: 'off', signedOutDuring: null }, line: null },
])('a recording that $name', ({ state, line }) => {
  expect(signOutLine(state)).toBe(line)
})
