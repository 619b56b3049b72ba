import { appendFileSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

const PROBE_EVENTS_FILE = 'sdk-events.jsonl'

type Deps = { readonly dir: string; readonly log: Log; readonly now: () => Date }

/** For probing the SDK in development: writes each of its events to a file, one per line, in order. */
export function createEventCapture({ dir, log, now }: Deps) {
  let hasFailed = false
  return function capture(event: string, payload: unknown) {
    if (hasFailed) return
    try {
      mkdirSync(dir, { recursive: true })
      const line = JSON.stringify({ receivedAt: now().toISOString(), event, payload })
      appendFileSync(join(dir, PROBE_EVENTS_FILE), `${line}\n`)
    } catch (error) {
      hasFailed = true
      log.error('recorder.probe_capture_failed', { event, error: errorMessage(error) })
    }
  }
}
