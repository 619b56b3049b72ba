export type ApiRequest = {
  /** Only a GET is sent again after a failure that may have reached the server. */
  readonly method: 'GET' | 'POST' | 'PATCH' | 'PUT' | 'DELETE'
  readonly path: string
  /** A list repeats its key. */
  readonly query?: Readonly<Record<string, string | readonly string[]>>
  /** Sent as JSON. */
  readonly body?: unknown
  /** Wins over `body`. */
  readonly form?: FormData
  /** The limit of one attempt, reading included. A stream has its own. */
  readonly timeoutMs?: number
  /** Answers a redirect with its `location`. Without it a redirect counts as a failure. */
  readonly redirect?: 'answer'
}

export type Refused = {
  readonly kind: 'refused'
  readonly status: number
  /** The API's error code, such as "not_found". */
  readonly code: string | null
  readonly retryAfterMs: number | null
  readonly body: unknown
  /** The request was a read, so nothing was changed. */
  readonly isRead?: true
}

export type ApiFailure =
  | { readonly kind: 'signed-out' }
  /** `neverSent`: the server can't have carried it out. */
  | { readonly kind: 'unreachable'; readonly neverSent?: true }
  | Refused

export type ApiAnswer = { readonly kind: 'ok'; readonly status: number; readonly body: unknown } | ApiFailure

export type StreamAnswer =
  | {
      readonly kind: 'ok'
      readonly status: number
      /** Unread. The caller must read it to the end or cancel it. */
      readonly body: ReadableStream<Uint8Array>
      readonly headers: Headers
    }
  | { readonly kind: 'cancelled' }
  | ApiFailure
