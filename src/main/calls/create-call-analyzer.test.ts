/*
 * Checks how the analyzer turns replies into "ok", "off" and the refusals, and how it builds the
 * request for one dashboard.
 */
import { expect, test } from 'vitest'
import type { ApiAnswer } from '../backend/api/api-answer'
import { accepted, callsAnswering, refused } from './calls-answering'
import { createCallAnalyzer } from './create-call-analyzer'

function analyzerAnswering(answer: ApiAnswer) {
  const { requests, sent } = callsAnswering(answer)
  return { analyzer: createCallAnalyzer({ requests, vemraOrigin: 'https://app.example.com' }), sent }
}

// A workspace that has it switched off and a server that does not know the route both end as
// "off". A forbidden workspace stays distinct.
test.each([
  [accepted({ enabled: true, views: [] }), { status: 'ok', newLink: 'https://app.example.com/dashboards/new' }],
  [accepted({ enabled: false }), { status: 'off' }],
  [refused(404, 'no_such_route'), { status: 'off' }],
  [refused(403, 'forbidden'), { status: 'forbidden' }],
])('the views, answered with %j', async (answer, expected) => {
  expect(await analyzerAnswering(answer).analyzer.list()).toMatchObject(expected)
})

test('a dashboard is asked for without empty filters, and tells a missing scorecard from a missing view', async () => {
  // The id needs encoding, and the empty `week` must not reach the server.
  const request = { viewId: 'a/b', filters: { week: '', type: 'Review' } }
  const { analyzer, sent } = analyzerAnswering(refused(404, 'scorecard_not_found'))
  expect(await analyzer.get(request)).toEqual({ status: 'scorecard-gone' })
  // `get` is not async and throws at once for this id. The async wrapper turns that into a
  // rejection that can be expected.
  await expect(async () => analyzer.get({ ...request, viewId: '..' })).rejects.toThrow()
  expect(sent[0]?.path).toBe('/api/desktop/call-analyzer/a%2Fb')
  // `merchantId` comes from the chosen workspace. `type` is the only filter left.
  expect(Object.keys(sent[0]?.query ?? {})).toEqual(['merchantId', 'type'])
  // The same 404 with another code means that the view itself is missing.
  expect(await analyzerAnswering(refused(404, 'not_found')).analyzer.get(request)).toEqual({ status: 'not-found' })
})
