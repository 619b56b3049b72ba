/*
 * Asks the server to sync one mirrored document and turns what comes back into a toast. A press
 * enters through `sync` and passes the single-flight guard. `postMirrorSync` then sorts the
 * response into an answer, a rate limit or a thrown error, and `attempt` decides what to show and
 * whether the document is read again. The guard's one signal serves both the time limit and the
 * unmount, so an abort does not say by itself which of them happened. The mounted flag tells them
 * apart.
 */
import { useEffect, useRef, useState } from 'react'
import { z } from 'zod'
import type { ToastOptions } from '../../renderer/shared/overlays/toast-list'
import { useLatest } from '../../renderer/shared/use-latest'
import { syncHref } from '../editor/viewer/document-addresses'
import {
  SYNC_NOW_ACCESS_LOST_TOAST,
  SYNC_NOW_DISCONNECTED_OWNER_TOAST,
  SYNC_NOW_FAILED_TOAST,
  SYNC_NOW_MAY_NOT_HAVE_RUN,
  SYNC_NOW_SUCCESS_TOAST,
  SYNC_NOW_SUPERSEDED_TOAST,
  SYNC_NOW_TIMED_OUT_TOAST,
  syncNowRateLimitedLabel,
} from '../editor/viewer/google-copy'
import { useToast } from '../kit/overlays/toasts'
import { describeFailure, describeWriteFailure, reportFailure } from '../runtime/failures/describe-failure'
import { isAbortError, RequestFailure, userMessageFrom } from '../runtime/failures/request-failure'
import { useRouter } from '../runtime/navigation/use-router'
import { webFetch } from '../runtime/relay/web-fetch'

const SYNC_REQUEST_TIMEOUT_MS = 30_000
const SYNC_CONTEXT = { context: 'cortex.document.sync' }

/**
 * `outcome` is a closed list, so one unknown word fails the whole parse. `readPath` may be
 * missing, but `googleSyncState` has to be there, if only as null.
 */
const SyncResponseSchema = z.object({
  outcome: z.enum(['changed', 'unchanged', 'access_lost', 'disconnected_owner', 'superseded']),
  documentId: z.string(),
  readPath: z.enum(['public', 'connector']).nullish(),
  adoptedByViewer: z.boolean().default(false),
  googleSyncState: z.string().nullable(),
})
const SyncErrorSchema = z.object({ error: z.string().optional(), retry_after_seconds: z.number().optional() })

type SyncAnswer = z.infer<typeof SyncResponseSchema>
type SyncResult =
  | { readonly status: 'ok'; readonly answer: SyncAnswer }
  | { readonly status: 'rate-limited'; readonly retryAfterSeconds: number | null }

/** Syncs a mirrored document and tells the outcome in a toast. `onSynced` runs whenever the document may have changed. */
export function useGoogleMirrorSync(slug: string, onSynced?: () => void) {
  const { showToast } = useToast()
  const { refresh } = useRouter()
  const reconcile = useLatest(onSynced ?? refresh)
  const { run, busy } = useSingleFlight()

  async function attempt(signal: AbortSignal, isMounted: () => boolean) {
    try {
      const result = await postMirrorSync(slug, webFetch, signal)
      // An answer that comes after the unmount is dropped, with neither a toast nor a new read.
      if (!isMounted()) return
      if (result.status === 'rate-limited') {
        showToast({ tone: 'info', message: syncNowRateLimitedLabel(result.retryAfterSeconds) })
        return
      }
      showToast(syncNowToast(result.answer))
      reconcile.current()
    } catch (error) {
      // After the unmount an abort is the expected end, caused by the cleanup below, so it goes
      // unreported. Other errors are still reported, but without a toast.
      if (!isMounted()) {
        if (!isAbortError(error)) reportFailure(error, SYNC_CONTEXT)
      } else if (isAbortError(error)) {
        reportFailure(error, SYNC_CONTEXT)
        showToast({ tone: 'info', message: SYNC_NOW_TIMED_OUT_TOAST })
        reconcile.current() // Only the waiting has ended. The sync may still land.
      } else {
        showToast({ tone: 'error', message: syncFailureText(error) })
      }
    }
  }

  return { sync: () => void run(attempt), syncing: busy }
}

/** Runs one task at a time. Its signal is aborted when time is up, or when the component goes. */
function useSingleFlight() {
  const [busy, setBusy] = useState(false)
  // A ref and not state, because it changes at once. `busy` only changes with the next render,
  // which would be too late to stop a second call made before it.
  const flight = useRef<AbortController | null>(null)
  const isMounted = useRef(false)
  useEffect(() => {
    // Set here and not as the initial value, so that an effect that runs again after its cleanup,
    // as in React's Strict Mode, makes it true again.
    isMounted.current = true
    return () => {
      isMounted.current = false
      flight.current?.abort()
    }
  }, [])

  async function run(task: (signal: AbortSignal, isMounted: () => boolean) => Promise<void>) {
    // A call during a flight is dropped, not queued.
    if (flight.current) return
    const controller = new AbortController()
    flight.current = controller
    setBusy(true)
    const timer = setTimeout(() => controller.abort(), SYNC_REQUEST_TIMEOUT_MS)
    try {
      await task(controller.signal, () => isMounted.current)
    } finally {
      clearTimeout(timer)
      flight.current = null
      setBusy(false)
    }
  }

  return { run, busy }
}

async function postMirrorSync(slug: string, send: typeof webFetch, signal: AbortSignal): Promise<SyncResult> {
  const response = await send(syncHref(slug), { method: 'POST', signal })
  if (!response.ok) {
    const failure = await RequestFailure.fromResponse(response)
    if (response.status !== 429) throw failure
    // A 429 is returned and not thrown, so it has to be reported before it leaves as a result.
    reportFailure(failure, SYNC_CONTEXT)
    const retryAfterSeconds = SyncErrorSchema.safeParse(failure.body).data?.retry_after_seconds ?? null
    return { status: 'rate-limited', retryAfterSeconds }
  }
  // A body that is no JSON becomes null, which fails the schema like an unknown outcome does.
  const { data: answer } = SyncResponseSchema.safeParse(await response.json().catch(() => null))
  if (!answer) throw new Error('Unexpected response.')
  return { status: 'ok', answer }
}

function syncNowToast({ outcome, googleSyncState }: SyncAnswer): ToastOptions {
  // Either field can carry the bad news: `changed` with the state `disconnected_owner` still gives
  // the error toast. Of the two problems, the disconnected owner is told first.
  const states = [outcome, googleSyncState]
  if (states.includes('disconnected_owner')) return { tone: 'error', message: SYNC_NOW_DISCONNECTED_OWNER_TOAST }
  if (states.includes('access_lost')) return { tone: 'error', message: SYNC_NOW_ACCESS_LOST_TOAST }
  return { tone: 'success', message: outcome === 'superseded' ? SYNC_NOW_SUPERSEDED_TOAST : SYNC_NOW_SUCCESS_TOAST }
}

/** A 409 with a message, such as "private_document_confirmation_required", is told in the server's words alone. */
function syncFailureText(error: unknown): string {
  const isExplained = error instanceof RequestFailure && error.status === 409 && userMessageFrom(error.body) !== null
  if (isExplained) return describeFailure('', error, SYNC_CONTEXT)
  return describeWriteFailure(SYNC_NOW_FAILED_TOAST, SYNC_NOW_MAY_NOT_HAVE_RUN, error, SYNC_CONTEXT)
}
