import type { DesktopApi } from '../../../bridge/contract'

/** Long enough for a page to claim its prefetched results, short enough that they are still fresh. */
export const CALL_PREFETCH_FRESH_MS = 30_000

type MediaAnswer = Awaited<ReturnType<DesktopApi['calls']['getMediaUrl']>>
type ClientsAnswer = Awaited<ReturnType<DesktopApi['calls']['clientOptions']>>

/** A promise that never rejects, so that it can wait unobserved until it is claimed. */
export type SettledRead<Answer> = Promise<
  { readonly status: 'answered'; readonly answer: Answer } | { readonly status: 'failed'; readonly error: unknown }
>
export type CallPrefetch = ReturnType<typeof createCallPrefetch>

type Entry = {
  readonly callId: string
  readonly attempt: number
  readonly startedAt: number
  closing: boolean
  readonly media: SettledRead<MediaAnswer>
  readonly clients: SettledRead<ClientsAnswer>
}
type Deps = {
  readonly reads: Pick<DesktopApi['calls'], 'getMediaUrl' | 'clientOptions'>
  readonly now?: () => number
  readonly later?: (step: () => void) => void
}

/** Prefetches what a call page will need, in parallel with the call itself. Holds one page at a time. */
export function createCallPrefetch({ reads, now = Date.now, later = queueMicrotask }: Deps) {
  let entry: Entry | null = null

  const isFresh = ({ startedAt }: Entry) => now() - startedAt < CALL_PREFETCH_FRESH_MS
  const openEntry = () => (entry && !entry.closing && isFresh(entry) ? entry : null)

  return {
    start(callId: string, attempt: number) {
      if (entry?.callId === callId && entry.attempt === attempt && isFresh(entry)) {
        entry.closing = false
        return
      }
      entry = {
        callId,
        attempt,
        startedAt: now(),
        closing: false,
        media: settle(reads.getMediaUrl(callId)),
        clients: settle(reads.clientOptions()),
      }
    },
    /** A page that remounts in the same tick starts the same read again, and keeps the pending one. */
    drop(callId: string) {
      const dropped = entry
      if (dropped?.callId !== callId) return
      dropped.closing = true
      later(() => {
        if (entry === dropped && dropped.closing) entry = null
      })
    },
    takeMedia(callId: string) {
      const open = openEntry()
      return open?.callId === callId ? open.media : null
    },
    /** The client list is not specific to a call. */
    takeClients: () => openEntry()?.clients ?? null,
  }
}

function settle<Answer>(read: Promise<Answer>): SettledRead<Answer> {
  return read.then(
    (answer) => ({ status: 'answered', answer }),
    (error) => ({ status: 'failed', error }),
  )
}
