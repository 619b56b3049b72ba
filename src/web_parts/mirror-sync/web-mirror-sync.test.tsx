/*
 * Presses the sync button twice in each case and checks the toast, the number of requests and the
 * calls to the host. `pressTwice` renders the web part on a fake bridge, and the test then decides
 * how, or whether, the bridge answers.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { type WebAnswer, webJson } from '../../bridge/web-answer'
import * as COPY from '../editor/viewer/google-copy'
import { WebMirrorSync } from './web-mirror-sync'

const synced = (outcome: string, googleSyncState: string | null = null) =>
  webJson(200, { outcome, documentId: 'd1', googleSyncState })

function pressTwice(canSync = true) {
  const bridge = fakeBridge()
  const host = { onSynced: vi.fn(), onNeedsNewer: vi.fn() }
  render(<WebMirrorSync slug="plan" canSync={canSync} {...host} />)
  const button = screen.getByRole('button', { name: /^Sync now/ })
  fireEvent.click(button)
  fireEvent.click(button)
  return { bridge, ...host }
}

// The third column tells whether `onSynced` runs. `exploded` is no known outcome, so that 200
// counts as a failure and nothing is read again.
test.each<[WebAnswer, string | RegExp, boolean]>([
  [synced('superseded'), COPY.SYNC_NOW_SUPERSEDED_TOAST, true],
  [synced('changed', 'disconnected_owner'), COPY.SYNC_NOW_DISCONNECTED_OWNER_TOAST, true],
  [synced('exploded'), new RegExp(`^${COPY.SYNC_NOW_FAILED_TOAST}`), false],
  [webJson(429, { retry_after_seconds: 12 }), COPY.syncNowRateLimitedLabel(12), false],
  [
    webJson(409, { error: 'private_document_confirmation_required', userMessage: 'It is private.' }),
    'It is private.',
    false,
  ],
  [{ kind: 'unreachable' }, COPY.SYNC_NOW_MAY_NOT_HAVE_RUN, false],
])('%j says %s, and reads the document again: %s', async (answer, toast, readsAgain) => {
  const { bridge, onSynced } = pressTwice()
  await bridge.answer('cortex.mirrorSync', answer)
  await screen.findByText(toast)
  // Two clicks, one request: the second came while the first was under way.
  expect(bridge.requests('cortex.mirrorSync')).toHaveLength(1)
  expect(onSynced).toHaveBeenCalledTimes(Number(readsAgain))
})

test('after 30 seconds it stops waiting, and reads the document again', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { onSynced } = pressTwice()
  // The bridge gives no answer here, so only the time limit can end the wait.
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  expect(onSynced).toHaveBeenCalledOnce()
})

test('an older server is reported to the host', async () => {
  const { bridge, onNeedsNewer } = pressTwice()
  await bridge.answer('cortex.mirrorSync', { kind: 'needs-newer' })
  expect(onNeedsNewer).toHaveBeenCalledOnce()
})

test('somebody who may not sync sends nothing', () => {
  // The button is found and clicked as before, but has no click handler.
  expect(pressTwice(false).bridge.requests('cortex.mirrorSync')).toEqual([])
})
