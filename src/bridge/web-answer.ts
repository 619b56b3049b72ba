/** What main answers to a web part's request. The page makes a web response of it. */
export type WebAnswer =
  /** `body` is JSON text. */
  | { readonly kind: 'answer'; readonly status: number; readonly body: string | null }
  /** Fails the request like a network failure. `neverSent`: a change certainly wasn't made. */
  | { readonly kind: 'unreachable'; readonly neverSent?: true }
  /** The server lacks the route. Only the knowledge base answers this; the others answer `WEB_NOT_AVAILABLE`. */
  | { readonly kind: 'needs-newer' }

export function webJson(status: number, body: unknown): WebAnswer {
  return { kind: 'answer', status, body: JSON.stringify(body) }
}

export const WEB_SIGNED_OUT = webJson(401, { error: 'unauthenticated', message: 'Session expired.' })
export const WEB_NOT_CONFIGURED = webJson(503, {
  error: 'not_configured',
  message: 'This app has no address for Vemra.',
})
export const WEB_NOT_AVAILABLE = webJson(404, { error: 'not_available' })
