/*
 * Reads the byte stream of an agent run, checks each event against a schema and hands those that
 * fit to the caller. Chunks go to the frame reader, the text of each frame goes through
 * handleFrame and readEvent, and what passes reaches onEvent, whose true ends the reading. An idle
 * timer runs beside the loop and starts anew with each chunk. When it fires, it sets a flag and
 * cancels the reader, which lets the waiting read end.
 */
import { z } from 'zod'
import { parseJson } from '../../../bridge/parse-json'
import type { StartTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import { createFrameReader } from './create-frame-reader'

/** A tool may work for a long time in silence. */
const STREAM_IDLE_MS = 120_000

const messageId = z.string()
const toolCallId = z.string()

/** The events of an agent run that the app reads. */
const agentEvent = z.discriminatedUnion('type', [
  z.object({ type: z.literal('RUN_STARTED') }),
  z.object({ type: z.literal('TEXT_MESSAGE_START'), messageId }),
  z.object({ type: z.literal('TEXT_MESSAGE_CONTENT'), messageId, delta: z.string() }),
  z.object({ type: z.literal('TEXT_MESSAGE_END'), messageId }),
  z.object({ type: z.literal('TOOL_CALL_START'), toolCallId, toolCallName: z.string() }),
  z.object({ type: z.literal('TOOL_CALL_ARGS'), toolCallId, delta: z.string() }),
  z.object({ type: z.literal('TOOL_CALL_END'), toolCallId }),
  z.object({ type: z.literal('TOOL_CALL_RESULT'), toolCallId, content: z.string() }),
  z.object({ type: z.literal('RUN_FINISHED') }),
  z.object({ type: z.literal('RUN_ERROR'), message: z.string() }),
  z.object({ type: z.literal('CUSTOM'), name: z.string(), value: z.unknown().optional() }),
])
export type AgentEvent = Readonly<z.infer<typeof agentEvent>>

/**
 * Taken from the union's own literals, so a type added there is known here too.
 */
const KNOWN_TYPES: ReadonlySet<string> = new Set(agentEvent.options.map(({ shape }) => shape.type.value))
const anyEvent = z.object({ type: z.string() })

type Options = {
  /** Returns whether to stop reading. */
  readonly onEvent: (event: AgentEvent) => boolean
  readonly onIdle: () => void
  readonly log: Log
  readonly startTimer: StartTimer
}

/** Reads an agent run to its end, and gives up on a stream that stays silent for too long. */
export async function readAskStream(
  body: ReadableStream<Uint8Array>,
  { onEvent, onIdle, log, startTimer }: Options,
): Promise<'stopped' | 'closed' | 'idle' | 'error'> {
  const reader = body.getReader()
  const frames = createFrameReader()
  let isIdle = false

  const cancelReader = () =>
    reader.cancel().catch((error) => log.warn('ask.stream_cancel_failed', { error: errorMessage(error) }))

  const startIdleTimer = () =>
    startTimer(STREAM_IDLE_MS, () => {
      // Set before the cancel, because cancelling makes the waiting read resolve as done. Without
      // the flag the loop would answer 'closed' instead of 'idle'.
      isIdle = true
      onIdle()
      void cancelReader()
    })

  function handleFrame(data: string): boolean {
    const event = readEvent(data, log)
    return event !== null && onEvent(event)
  }

  let stopIdleTimer = startIdleTimer()
  try {
    for (;;) {
      // A failed read becomes a value, so the idle check comes first whether the read ended or
      // failed.
      const chunk = await reader.read().catch((error: unknown) => ({ error }))
      if (isIdle) return 'idle'
      if ('error' in chunk) {
        log.warn('ask.stream_read_failed', { error: errorMessage(chunk.error) })
        return 'error'
      }
      // Frames that end() still gives are handled too, so the last event can turn a close into
      // 'stopped'.
      if (chunk.done) return frames.end().some(handleFrame) ? 'stopped' : 'closed'
      stopIdleTimer()
      stopIdleTimer = startIdleTimer()
      // some() ends at the first true: later frames of the same chunk don't reach onEvent.
      if (frames.push(chunk.value).some(handleFrame)) {
        await cancelReader()
        return 'stopped'
      }
    }
  } finally {
    // Runs also when onEvent throws, so that no timer is left to call onIdle afterwards.
    stopIdleTimer()
    reader.releaseLock()
  }
}

/** The protocol has many more event types. Those are skipped without a log entry. */
function readEvent(data: string, log: Log): AgentEvent | null {
  const json = parseJson(data)
  const event = agentEvent.safeParse(json)
  if (event.success) return event.data
  const type = anyEvent.safeParse(json).data?.type ?? null
  // Logged when a known type has the wrong shape, such as TEXT_MESSAGE_CONTENT without a delta, or
  // when no type can be read.
  if (type === null || KNOWN_TYPES.has(type)) log.warn('ask.stream_event_unreadable', { type })
  return null
}
