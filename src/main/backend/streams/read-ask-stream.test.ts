/*
 * Feeds byte chunks to the stream reader and checks the events, the warnings and the result that
 * come out. `chunksOf` cuts a text at fixed byte counts, even inside a character, and `read` plays
 * the chunks as a body that then closes. The last test drives the frame reader alone.
 */
import { expect, test, vi } from 'vitest'
import { createFrameReader } from './create-frame-reader'
import { type AgentEvent, readAskStream } from './read-ask-stream'

const text = (delta: string) => ({ type: 'TEXT_MESSAGE_CONTENT', messageId: 'm', delta })
const json = JSON.stringify

function chunksOf(stream: string, size: number): Uint8Array[] {
  const bytes = new TextEncoder().encode(stream)
  return Array.from({ length: Math.ceil(bytes.length / size) }, (_, at) => bytes.subarray(at * size, (at + 1) * size))
}

async function read(chunks: readonly Uint8Array[], stopsAt?: string) {
  const events: AgentEvent[] = []
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      for (const chunk of chunks) controller.enqueue(chunk)
      controller.close()
    },
  })
  const result = await readAskStream(body, {
    log,
    onIdle() {},
    // No timer ever fires here, so `onIdle` stays out of play.
    startTimer: () => () => {},
    onEvent(event) {
      events.push(event)
      // Returning true stops the reading. Without `stopsAt` no type matches, and the body is read
      // to its end.
      return event.type === stopsAt
    },
  })
  return { result, events, warnings: log.warn.mock.calls }
}

// The two data lines of one frame are joined by a line break, which JSON allows between its
// members.
test.each(['\n', '\r\n', '\r'])('reads the same events however the stream is cut, with %j line ends', async (end) => {
  const stream = [
    `\uFEFFdata: ${json(text('Grüße 🎻'))}`,
    '',
    ': keep-alive',
    '',
    'event: message',
    'data:{"type": "TEXT_MESSAGE_CONTENT",',
    'data: "messageId": "m", "delta": "two lines"}',
    '',
    `data: ${json(text('no blank line after this'))}`,
  ].join(end)
  // The text takes 6 bytes more than its `length`, because of the byte order mark, two letters and
  // the emoji. With 8 added, the sizes run from single bytes to the whole stream in one chunk.
  for (let size = 1; size <= stream.length + 8; size += 1) {
    expect(await read(chunksOf(stream, size))).toEqual({
      result: 'closed',
      events: [text('Grüße 🎻'), text('two lines'), text('no blank line after this')],
      warnings: [],
    })
  }
})

test('skips unknown types silently and unreadable events with a warning', async () => {
  // RUN_ERROR is a known type but lacks its message, so it warns with its type; text that isn't
  // JSON has none to report. Reading goes on after both.
  const frames = [json({ type: 'STEP_STARTED' }), json({ type: 'RUN_ERROR' }), 'not json', json(text('on'))]
  const { events, warnings } = await read(chunksOf(frames.map((data) => `data: ${data}\n\n`).join(''), 999))
  expect(events).toEqual([text('on')])
  expect(warnings).toEqual([
    ['ask.stream_event_unreadable', { type: 'RUN_ERROR' }],
    ['ask.stream_event_unreadable', { type: null }],
  ])
})

test('drops the rest of a chunk once it is told to stop', async () => {
  const stream = `data: ${json({ type: 'RUN_FINISHED' })}\n\ndata: ${json(text('late'))}\n\n`
  expect(await read(chunksOf(stream, 999), 'RUN_FINISHED')).toMatchObject({
    result: 'stopped',
    events: [{ type: 'RUN_FINISHED' }],
  })
})

test('the frame reader counts characters, and holds back an unclosed frame until `end`', () => {
  const frames = createFrameReader()
  // One byte at a time splits the "ü", which must still arrive whole.
  expect(chunksOf('data: ü\n\ndata: open', 1).flatMap(frames.push)).toEqual(['ü'])
  // Characters, not bytes: the text has 20 bytes, as "ü" takes two.
  expect(frames.charsRead()).toBe(19)
  expect(frames.end()).toEqual(['open'])
})
