import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { networkFailure } from '../../../renderer/shared/web/web-response'
import { ON_THE_WEB } from '../relay/fixed-answers'
import {
  describeFailure,
  describeWriteFailure,
  FAILURE_REASON_COPY,
  failureKind,
  failureReason,
} from './describe-failure'
import { mayBeDone } from './describe-write-outcome'
import { RequestFailure } from './request-failure'

const context = 'spaces.create_list'
const refusal = (status: number, body: unknown = null) => new RequestFailure(status, body)

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => vi.restoreAllMocks())

test.each([
  [networkFailure(), 'offline'],
  [new TypeError('x is not a function'), 'unexpected'],
  [refusal(400), 'unexpected'],
  [refusal(401), 'signed_out'],
  [refusal(403), 'permission'],
  [refusal(404, { error: 'not_found' }), 'not_found'],
  [refusal(404, { error: 'not_available' }), 'not_available'],
  [refusal(409), 'conflict'],
  [refusal(413), 'too_large'],
  [refusal(429), 'rate_limited'],
  [refusal(502), 'server'],
])('%s is of the kind %s', (error, kind) => {
  expect(failureKind(error)).toBe(kind)
})

test.each([
  { body: { error: 'taken', userMessage: 'From the server.' }, override: 'By kind.', reason: 'From the server.' },
  { body: { error: 'taken', message: 'Never shown.' }, override: 'By kind.', reason: 'By code.' },
  { body: { error: 'constructor' }, override: 'By kind.', reason: 'By kind.' },
  { body: null, override: '   ', reason: FAILURE_REASON_COPY.permission },
  { body: ON_THE_WEB, override: 'By kind.', reason: ON_THE_WEB.error },
])('the reason for $body is "$reason"', ({ body, override, reason }) => {
  expect(failureReason(refusal(403, body), { permission: override }, { taken: 'By code.' })).toBe(reason)
})

test.each([
  { text: '{"error":"conflict"}', body: { error: 'conflict' }, message: 'Request failed with status 409 (conflict)' },
  { text: JSON.stringify(ON_THE_WEB), body: ON_THE_WEB, message: 'Request failed with status 409' },
  { text: '<html>', body: null, message: 'Request failed with status 409' },
])('a response with the body $text becomes a failure', async ({ text, body, message }) => {
  expect(await RequestFailure.fromResponse(new Response(text, { status: 409 }))).toMatchObject({ body, message })
})

test('a write without an answer is not said to have failed', () => {
  const describe = (error: unknown) => describeWriteFailure("Couldn't save.", 'It may have saved.', error, { context })
  expect(describe(networkFailure())).toBe('It may have saved.')
  expect(describe(refusal(403))).toBe(`Couldn't save. ${FAILURE_REASON_COPY.permission}`)
})

test('a described failure is logged without addresses, as an error only when it is unexpected', () => {
  describeFailure('', refusal(409, { error: 'taken', message: 'ann@tidewell.test has it' }), { context })
  describeFailure('', new Error('Broken'), { context })
  expect(console.warn).toHaveBeenCalledExactlyOnceWith('[request] ui.request_failed', {
    context,
    kind: 'conflict',
    status: 409,
    code: 'taken',
    serverMessage: 'a…@tidewell.test has it',
    error: null,
  })
  expect(console.error).toHaveBeenCalledExactlyOnceWith(
    '[request] ui.request_failed',
    expect.objectContaining({ kind: 'unexpected', status: null, error: 'Error: Broken' }),
  )
})

test.each([
  [networkFailure(), true],
  [networkFailure(true), false], // It never left this computer.
  [refusal(201), true], // The answer couldn't be read.
  [refusal(500), false],
])('a write that ended in %o may have been made: %s', (error, isOpen) => {
  expect(mayBeDone(error)).toBe(isOpen)
})
