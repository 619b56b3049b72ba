/*
 * Drives a search through a stream that the test writes by hand, and compares the pieces that
 * reach the sink. setUp either leaves the stream open for the test to fill, end or abort, or
 * answers with a fixed StreamAnswer to try the replies that never become a stream. Since all
 * starts use the id r1, a second start also shows whether the first has let go of it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { StreamAnswer } from '../backend/api/api-answer'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createCortexSearch, STREAM_MAX_CHARS } from './create-cortex-search'

const log = { debug() {}, info() {}, warn() {}, error() {} }
const delta = (text: string) => `data: ${JSON.stringify({ type: 'answer_delta', text })}`

/** A search whose stream stays open until the test ends it or its signal fires. */
function setUp(answer?: StreamAnswer) {
  const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>()
  const writer = writable.getWriter()
  const workspace = createWorkspaceChoice({ filePath: null, log })
  const search = createCortexSearch({
    log,
    requests: createCallsRequests({ vemra: null, workspace, log }),
    async stream(_, { signal }) {
      // Aborting the writer makes the reading side fail, as the body of a real request does when
      // its signal fires. Without this a cancelled search would wait for ever.
      signal.addEventListener('abort', () => void writer.abort(signal.reason))
      const headers = new Headers({ 'content-type': 'text/event-stream' })
      return answer ?? { kind: 'ok', status: 200, headers, body: readable }
    },
  })
  const pieces: string[] = []
  return {
    search,
    workspace,
    writer,
    write: (text: string) => writer.write(new TextEncoder().encode(text)),
    start: () =>
      search.searchStart({ requestId: 'r1', body: { query: 'echo' } }, ({ seq, piece }) => {
        // The number is kept beside the type, so that a gap or a wrong order fails the comparison.
        pieces.push(`${seq} ${piece.kind === 'event' ? piece.event.type : piece.kind}`)
      }),
    expectPieces: (expected: string[]) => vi.waitFor(() => expect(pieces).toEqual(expected)),
  }
}

test('skips unreadable frames without a gap, and drops an unclosed last one', async () => {
  const { start, write, writer, expectPieces } = setUp()
  expect(await start()).toEqual({ status: 'streaming' })
  await expect(start()).rejects.toThrow('This search is already going')
  // Five frames: a readable one that ends in CRLF, broken JSON, an unknown type, a second readable
  // one, and one without its closing blank line. Unreadable frames use up no number, so b gets 1
  // and the end gets 2.
  await write(`${delta('a')}\r\n\r\ndata: {\n\ndata: {"type":"new"}\n\n${delta('b')}\n\n${delta('c')}`)
  await writer.close()
  await expectPieces(['0 answer_delta', '1 answer_delta', '2 ended'])
})

test('a citation that cannot be read does not cost the answer', async () => {
  const { start, write, expectPieces } = setUp()
  await start()
  await write('data: {"type":"result","result":{"answer":"Yes","citations":[{}]}}\n\n')
  await expectPieces(['0 result'])
})

test('the time limit ends with an error', async () => {
  // The search's limit runs on setTimeout, so advancing by the same 90,000 ms fires it at once.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { start, expectPieces } = setUp()
  await start()
  vi.advanceTimersByTime(90_000)
  await expectPieces(['0 error', '1 ended'])
})

test('a cancel ends without one', async () => {
  const { start, search, expectPieces } = setUp()
  await start()
  search.searchCancel('r1', 'left')
  await expectPieces(['0 ended'])
})

test('after the workspace was lost, no question goes to another one', async () => {
  const { start, workspace } = setUp()
  workspace.offer([{ id: 'hall', name: 'Hall' }])
  workspace.choose('hall')
  workspace.lose('hall')
  // The stream given by setUp would have answered with 'streaming', so the 422 shows that the
  // refusal came before any request.
  expect(await start()).toMatchObject({ status: 'answer', code: 422 })
})

test('an endless answer is cut off', async () => {
  const { start, write, expectPieces } = setUp()
  await start()
  // The JSON around the text takes the frame over the limit. The length is checked before
  // completed frames are sent, so not even this one gets through.
  await write(`${delta('a'.repeat(STREAM_MAX_CHARS))}\n\n`)
  await expectPieces(['0 ended'])
})

const refused = { kind: 'refused', retryAfterMs: null, code: null, body: null } as const

test.each<[StreamAnswer, object]>([
  [{ ...refused, status: 404 }, { status: 'needs-newer' }],
  [
    { ...refused, status: 502 },
    { status: 'answer', code: 502, body: '{"error":"refused"}' },
  ],
  [{ kind: 'signed-out' }, { status: 'answer', code: 401 }],
  [{ kind: 'cancelled' }, { status: 'unreachable' }],
])('%j starts nothing, and frees the request id', async (answer, expected) => {
  const { start } = setUp(answer)
  expect(await start()).toMatchObject(expected)
  // This would throw if the first start had left its flight open.
  expect(await start()).toMatchObject(expected)
})

test('a reply that is no event stream is answered whole', async () => {
  // The body is fine, but there is no content type, and that alone decides against streaming.
  const { start } = setUp({ kind: 'ok', status: 200, headers: new Headers(), body: new Blob(['{}']).stream() })
  expect(await start()).toEqual({ status: 'answer', code: 200, body: '{}' })
})
