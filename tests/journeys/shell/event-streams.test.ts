/*
 * Checks createFrameReader against Chromium's own EventSource: both read the same stream, and
 * their frames must be equal. Each kind of line end is tried with the bytes in one piece and then
 * one by one.
 */
import { expect, onTestFinished, test } from 'vitest'
import { createFrameReader } from '../../../src/main/backend/streams/create-frame-reader'
import { launchApp } from '../launch-app'

const LINES = [
  ['\uFEFFdata: Grüße 🎻', ''],
  [': keep-alive', ''],
  ['event: message', 'id: 7', 'unknown: field', 'data:no space', 'data:  two spaces', ''],
  ['event: message', ''],
  ['data', ''],
  ['data: a: colon', ': comment', 'data:', 'data : not data', '', ''],
  ['data: last', '', ''],
].flat()

test('the frame reader reads what Chromium’s EventSource reads, with every kind of line end', async () => {
  const app = await launchApp()
  onTestFinished(app.stop)
  const page = await app.page.context().newPage() // Our own page may not connect to anything.

  for (const lineEnd of ['\n', '\r\n', '\r']) {
    const stream = LINES.join(lineEnd)
    const expected = await page.evaluate(readWithEventSource, stream)
    // Without the last frame, an answer that was cut short would pass for the whole one.
    expect(expected.at(-1)).toBe('last')

    const bytes = new TextEncoder().encode(stream)
    // Single bytes cut 'ü', '🎻' and the pair '\r\n' in the middle, so the reader has to carry the
    // beginning over to the next push.
    for (const chunks of [[bytes], Array.from(bytes, (byte) => Uint8Array.of(byte))]) {
      const frames = createFrameReader()
      expect([...chunks.flatMap(frames.push), ...frames.end()]).toEqual(expected)
    }
  }
})

/** Runs in the page. An `EventSource` reports the end of its stream as an error. */
function readWithEventSource(stream: string) {
  return new Promise<string[]>((resolve) => {
    const frames: string[] = []
    const source = new EventSource(`data:text/event-stream,${encodeURIComponent(stream)}`)
    source.onmessage = ({ data }) => frames.push(data)
    source.onerror = () => {
      source.close()
      resolve(frames)
    }
  })
}
