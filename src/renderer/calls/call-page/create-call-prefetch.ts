import type { DesktopApi } from '../../../bridge/contract'

/** Longer than a page needs to ask for what was read ahead, shorter than anything in it gets old. */
export const CALL_PREFETCH_FRESH_MS = 30_000

type MediaAnswer = Awaited<ReturnType<DesktopApi['calls']['getMediaUrl']>>
type ClientsAnswer = Awaited<ReturnType<DesktopApi['calls']['clientOptions']>>

/** A read that never fails, so that it may wait until somebody takes it. */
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

/** Reads what a call's page will ask for at the same moment as the call itself. One page at a time. */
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
    /** A page that is drawn anew in the same turn starts the same read again, and keeps it. */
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
    /** The clients belong to no one call. */
    takeClients: () => openEntry()?.clients ?? null,
  }
}

function settle<Answer>(read: Promise<Answer>): SettledRead<Answer> {
  return read.then(
    (answer) => ({ status: 'answered', answer }),
    (error) => ({ status: 'failed', error }),
  )
}
