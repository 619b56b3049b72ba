import { errorMessage } from '../error-message'

type SystemError = Error & { readonly code?: string; readonly syscall?: string }

/** Codes of a connection that never came to be ready for a request. */
const NEVER_CONNECTED = new Set([
  'UND_ERR_CONNECT_TIMEOUT',
  // A hotel's sign-in page answers with a certificate of its own.
  'ERR_TLS_CERT_ALTNAME_INVALID',
  'CERT_HAS_EXPIRED',
  'CERT_NOT_YET_VALID',
  'DEPTH_ZERO_SELF_SIGNED_CERT',
  'SELF_SIGNED_CERT_IN_CHAIN',
  'UNABLE_TO_GET_ISSUER_CERT_LOCALLY',
  'UNABLE_TO_VERIFY_LEAF_SIGNATURE',
])

/**
 * True only when the server can't have received the request. `fetch` says "fetch failed" to everything and keeps the
 * reason in `cause`. The code there isn't enough: ECONNRESET comes from a refused connection as well as from one that
 * broke with the request half sent, and only `syscall` tells them apart. A name with several addresses fails with one
 * error for each.
 */
export function failedBeforeSending(error: unknown): boolean {
  const cause = error instanceof Error ? error.cause : null
  if (cause instanceof AggregateError) return cause.errors.every(isBeforeSending)
  return isBeforeSending(cause)
}

function isBeforeSending(cause: unknown): boolean {
  if (!(cause instanceof Error)) return false
  const { code = '', syscall }: SystemError = cause
  return syscall === 'connect' || syscall === 'getaddrinfo' || NEVER_CONNECTED.has(code)
}

/**
 * For the log: why a request failed. An error of `fetch` without a cause can quote what it was given, the access token
 * included, so that only its name is told.
 */
export function fetchFailureReason(error: unknown): string {
  if (!(error instanceof Error)) return errorMessage(error)
  if (error.cause instanceof Error) return error.cause.message || String((error.cause as SystemError).code)
  return error instanceof TypeError ? error.name : error.message
}
