/*
 * Checks that a board's answer is read part by part, that a pointer finds only entries the answer
 * really holds, and which text a render request sends. The parser cases compare the whole result,
 * so an entry that should have been dropped would show up as an extra key.
 */
import { expect, test } from 'vitest'
import { isA2uiSourceDenied, parseA2uiBind, resolveA2uiBoundSource } from './bound-answer'
import { renderBlocksRequestBody } from './render-blocks-request'

test.each([null, 'text', {}, { sources: [] }, { sources: null }])('%j is no answer for a board', (value) => {
  expect(parseA2uiBind(value)).toBeNull()
})

test('a part that can’t be read costs itself alone', () => {
  // `numericId` has a number where an account id must be text, so it keeps its data 8 and loses
  // the account. `unclear` has neither true nor false as `ok` and goes altogether.
  const answer = parseA2uiBind({
    sources: {
      read: { ok: true, data: 7, account: { connector: 'shopify', id: 's1', name: 'Shop' } },
      numericId: { ok: true, data: 8, account: { connector: 'shopify', id: 1, name: 'Shop' } },
      failed: { ok: false },
      withheld: { ok: false, error: 'access_denied' },
      unclear: { ok: 'yes' },
    },
    controls: { store: { kind: 'store', store: null, choices: null }, broken: { kind: 'view' } },
    insights: [],
  })
  expect(answer).toEqual({
    sources: {
      read: { ok: true, data: 7, account: { connector: 'shopify', id: 's1', name: 'Shop' } },
      numericId: { ok: true, data: 8 },
      failed: { ok: false, error: 'bind failed' },
      withheld: { ok: false, error: 'access_denied' },
    },
    controls: { store: { kind: 'store', store: null, choices: null } },
  })
  if (!answer) return
  expect(isA2uiSourceDenied(resolveA2uiBoundSource(answer, '/sources/withheld'))).toBe(true)
  // Plain objects inherit `constructor`, so a lookup that didn't keep to own entries would find a
  // function here.
  expect(resolveA2uiBoundSource(answer, '/sources/constructor')).toBeUndefined()
})

test('a control and a small line are read without what is null', () => {
  const series = { points: [{ label: '2026-03-02', value: 3 }], isMoney: false }
  const answer = { sources: {}, controls: { shop: { kind: 'store' } }, sparklines: { sales: { grain: 'day', series } } }
  expect(parseA2uiBind(answer)).toEqual({
    sources: {},
    controls: { shop: { kind: 'store', store: null, choices: null } },
    sparklines: { sales: { grain: 'day', series: { ...series, currency: null, unit: null } } },
  })
})

const REQUEST = {
  specBody: '{"a": 1}',
  threadId: null,
  dashboardId: null,
  controls: null,
  changedControls: ['dates'],
  baselineMonths: [],
}

// The first two bodies keep the space inside `specBody`: neither changed controls nor a client id
// alone gets the text wrapped. In the other two it is written anew under `spec`, and fields that
// are null stay out.
test.each([
  { asked: {}, body: '{"a": 1}' },
  { asked: { resolvedClientId: 'c1' }, body: '{"a": 1}' },
  {
    asked: { dashboardId: 'd1', resolvedClientId: 'c1', controls: '{}', month: '2026-03' },
    body: '{"spec":{"a":1},"dashboardId":"d1","controls":{},"changedControls":["dates"],"month":"2026-03"}',
  },
  {
    asked: { changedControls: null, talvrennBoard: { audience: 'all', week: null, makers: 'overall' } },
    body: '{"spec":{"a":1},"boardAudience":"all","boardMakers":"overall"}',
  },
])('a request that asks for $asked', ({ asked, body }) => {
  // Compared as text, so the order of the keys counts too.
  expect(renderBlocksRequestBody({ ...REQUEST, ...asked })).toBe(body)
})
