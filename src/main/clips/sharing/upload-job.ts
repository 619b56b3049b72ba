import type { ClipShareState } from '../../../bridge/clips/clip'
import { CLIP_SHARE_MESSAGES } from './clip-share-messages'
import type { RouteRefusal } from './create-clip-remote-routes'

/** By the number of tries in a row that found no connection. The last one repeats. */
export const OFFLINE_WAITS_MS = [2000, 5000, 10_000, 30_000] as const

/** A timer that ends early, without an error, when the signal fires. */
export type Wait = (ms: number, stop: AbortSignal) => Promise<void>
export type UploadJob = ReturnType<typeof createUploadJob>

/** Thrown to end a job from any depth: with a failure, or parked until sign-in. */
export class JobEnded extends Error {
  readonly share: ClipShareState
  constructor(share: ClipShareState) {
    super('The upload ended')
    this.share = share
  }
}

export function failure(key: keyof typeof CLIP_SHARE_MESSAGES): JobEnded {
  return new JobEnded({ status: 'failed', message: CLIP_SHARE_MESSAGES[key] })
}

const REFUSAL_ENDS = new Map<string, () => JobEnded>([
  ['signed-out', () => new JobEnded({ status: 'uploading', progress: 0, waiting: 'sign-in' })],
  ['needs-workspace', () => failure('needsWorkspace')],
  ['not-a-member', () => failure('notMember')],
  ['not-configured', () => failure('off')],
])

type Deps = { readonly stop: AbortSignal; readonly wait: Wait; readonly onProgress: (share: ClipShareState) => void }

/** What the steps of one upload share: its stop signal, its progress, and its patience while there is no connection. */
export function createUploadJob({ stop, wait, onProgress }: Deps) {
  let progress = 0
  let shown: { readonly percent: number; readonly waiting: 'connection' | null } | null = null
  let offlineTries = 0

  /** Reports at most once per whole percent and per change of `waiting`. */
  function showProgress(fraction: number, waiting: 'connection' | null = null) {
    stop.throwIfAborted()
    progress = fraction
    const percent = Math.floor(fraction * 100)
    if (shown?.percent === percent && shown.waiting === waiting) return
    shown = { percent, waiting }
    onProgress({ status: 'uploading', progress, waiting })
  }

  async function pause(ms: number) {
    await wait(ms, stop)
    stop.throwIfAborted()
  }

  async function waitForConnection(retryAfterMs: number | null = null) {
    showProgress(progress, 'connection')
    await pause(retryAfterMs ?? OFFLINE_WAITS_MS[Math.min(offlineTries, OFFLINE_WAITS_MS.length - 1)] ?? 0)
    offlineTries += 1
  }

  function connected() {
    offlineTries = 0
  }

  /** Asks a route until it gives an answer of its own. The caller checks the stop signal. */
  async function untilAnswered<Answer extends { readonly kind: string }>(ask: () => Promise<Answer | RouteRefusal>) {
    for (;;) {
      stop.throwIfAborted()
      const answer = await ask()
      const end = REFUSAL_ENDS.get(answer.kind)
      if (end) throw end()
      if (!isOffline(answer)) {
        connected()
        return answer as Exclude<Answer, RouteRefusal> // Every refusal has been ruled out.
      }
      await waitForConnection(answer.retryAfterMs)
    }
  }

  return { stop, showProgress, pause, waitForConnection, connected, untilAnswered }
}

function isOffline(answer: { readonly kind: string }): answer is Extract<RouteRefusal, { kind: 'offline' }> {
  return answer.kind === 'offline'
}
