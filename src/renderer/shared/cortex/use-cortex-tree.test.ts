import { expect, test } from 'vitest'
import type { CortexTreeRead } from '../../../bridge/cortex/cortex-tree'
import { cortexTreeStateOf } from './use-cortex-tree'

// Only "failed" leaves a kept tree on screen. Somebody who has lost access must not go on seeing it.
test.each<[CortexTreeRead, object]>([
  [{ status: 'unavailable', retryAfterMs: null }, { status: 'failed' }],
  [{ status: 'forbidden' }, { status: 'blocked', reason: 'no-access' }],
  [{ status: 'workspace-archived' }, { status: 'blocked', reason: 'no-access' }],
  [{ status: 'signed-out' }, { status: 'blocked', reason: 'signed-out' }],
  [
    { status: 'not-available', webLink: 'https://example.com' },
    { status: 'not-available', webLink: 'https://example.com' },
  ],
])('%j shows as %j', (answer, state) => {
  expect(cortexTreeStateOf(answer)).toEqual(state)
})
