/*
 * Checks through `webFetch` what a task page's request does besides fetching: whether it takes a
 * primed answer, makes the screens around the page read again, or takes the undo key from older
 * offers. Each test sets up a fake bridge, which records what was sent and lets the test answer
 * it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { WebAnswer } from '../../../bridge/web-answer'
import { retireLiveUndo } from '../../../renderer/shared/undo-offers'
import { primeTaskPage } from './task-page-family'
import { webFetch } from './web-fetch'

/**
 * The body is null, as in the record of a request without one. A primed answer is found by method,
 * path and body together.
 */
const FORMS = { method: 'GET', path: '/api/forms', body: null } as const
const EMPTY: WebAnswer = { kind: 'answer', status: 200, body: '{"forms":[]}' }

test('a primed answer serves one request, and none once its area has closed', async () => {
  const bridge = fakeBridge()
  primeTaskPage(FORMS, EMPTY)
  expect(await (await webFetch(FORMS.path)).json()).toEqual({ forms: [] })
  const drop = primeTaskPage(FORMS, EMPTY)
  drop()
  // Left unanswered, since only the sending counts. It reaches the bridge before `webFetch` first
  // waits, so the next line can look at once.
  void webFetch(FORMS.path)
  expect(bridge.requests('tasks.webRequest').map(([request]) => request)).toEqual([FORMS])
})

test.each<[string, WebAnswer, number]>([
  ['POST', { kind: 'answer', status: 201, body: '{}' }, 1],
  ['POST', { kind: 'unreachable' }, 1], // It may have been carried out.
  ['POST', { kind: 'unreachable', neverSent: true }, 0],
  ['POST', { kind: 'answer', status: 409, body: '{}' }, 0],
  ['GET', EMPTY, 0],
])('after a %s that answers %o the screens around the page read again', async (method, answer, times) => {
  const bridge = fakeBridge()
  const heard = vi.fn()
  window.addEventListener('vemra:web-changed', heard)
  onTestFinished(() => window.removeEventListener('vemra:web-changed', heard))
  // The catch lets the unreachable cases go on to the count of events.
  const response = webFetch(FORMS.path, { method, body: method === 'POST' ? '{}' : null }).catch(() => {})
  await bridge.answer('tasks.webRequest', answer)
  await response
  expect(heard).toHaveBeenCalledTimes(times)
})

test.each([
  ['POST', FORMS.path, true],
  ['GET', FORMS.path, false],
  ['POST', '/api/task-automations/draft', false], // Proposes a rule, and changes nothing.
])('%s %s takes the undo key from older offers: %s', (method, path, isChange) => {
  fakeBridge()
  const hasUndoKey = retireLiveUndo()
  void webFetch(path, { method, body: method === 'POST' ? '{}' : null })
  expect(hasUndoKey()).toBe(!isChange)
})
