/*
 * Runs the simulated engine on a fake clock, through a pause, a stop, a second recording and a
 * shutdown. `linesWithin` advances the clock, empties the event list and keeps only the transcript
 * lines.
 */
import { expect, test } from 'vitest'
import { createFakeClock } from '../machine/recorder-harness'
import { createSimulatedSdk } from './create-simulated-sdk'
import type { EngineEvent } from './recording-engine'
import { SCRIPT, TIMING } from './simulated-data'

test('a pause holds the words, a stop ends the talk, and the next recording begins the script again', async () => {
  const clock = createFakeClock()
  const sdk = createSimulatedSdk(clock)
  const events: EngineEvent[] = []
  await sdk.start((event) => events.push(event))
  async function linesWithin(ms: number) {
    await clock.advance(ms)
    return events.splice(0).flatMap((event) => (event.type === 'transcript' ? [event.line] : []))
  }

  await sdk.startRecording('a', 'token')
  // The first word comes with the start at 400 ms and the second at 600 ms, hence two lines.
  expect(await linesWithin(TIMING.untilRecordingStartsMs + TIMING.perWordMs)).toHaveLength(2)
  await sdk.pauseRecording('a')
  expect(await linesWithin(5_000)).toEqual([])
  await sdk.stopRecording('a')
  await sdk.startRecording('a', 'token')
  const finalLines = (await linesWithin(120_000)).filter(({ final }) => final)
  expect(finalLines.map(({ text }) => text)).toEqual(SCRIPT.map(({ text }) => text))

  await sdk.shutdown()
  // A cancelled timer would show here as an extra event if it still ran.
  await clock.advance(TIMING.callLengthMs)
  expect(events).toEqual([{ type: 'stopped' }])
})
