import { isNetworkFailure, wasNeverSent } from '../../../renderer/shared/web/web-response'
import { createLogger } from './create-logger'
import { codeFrom, RequestFailure, serverMessageFrom, userMessageFrom } from './request-failure'

export const FAILURE_REASON_COPY = {
  /** No answer came, so a write may or may not have landed. */
  offline: "Vemra couldn't be reached. Check your connection and try again.",
  signed_out: 'Your session has ended. Sign in again.',
  permission: "You don't have permission to do this.",
  not_found: 'It no longer exists. Someone may have moved or deleted it.',
  /** The server lacks the route, which says nothing about whether the thing exists. */
  not_available: 'This needs a newer version of Vemra. Use Vemra on the web for now.',
  conflict: 'Someone else changed it in the meantime. Open it again, then try again.',
  too_large: "It's too large.",
  rate_limited: 'There were too many requests. Wait a moment and try again.',
  server: 'Vemra had a problem on its side. Try again in a moment.',
  unexpected: 'Something unexpected went wrong. Try again.',
}

const KIND_BY_STATUS: Readonly<Record<number, FailureKind>> = {
  401: 'signed_out',
  403: 'permission',
  404: 'not_found',
  409: 'conflict',
  410: 'not_found',
  413: 'too_large',
  429: 'rate_limited',
}

export type FailureKind = keyof typeof FAILURE_REASON_COPY
type ReasonsByKind = Readonly<Partial<Record<FailureKind, string>>>
type ReasonsByCode = Readonly<Record<string, string>>

export type FailureOptions = {
  /** Names the operation in the log, as in "cortex.document.save". */
  readonly context: string
  readonly overrides?: ReasonsByKind
  readonly byCode?: ReasonsByCode
}

const requestFailureLog = createLogger('request')

/** Logs the failure, and gives the headline ("Couldn't save your changes.") followed by the reason. */
export function describeFailure(headline: string, error: unknown, options: FailureOptions): string {
  reportFailure(error, options)
  const reason = failureReason(error, options.overrides, options.byCode)
  return headline ? `${headline} ${reason}` : reason
}

/** The same for a write. One that got no answer may have landed, so it shows `maybeDone` alone. */
export function describeWriteFailure(what: string, maybeDone: string, error: unknown, options: FailureOptions): string {
  if (!mayHaveLanded(error)) return describeFailure(what, error, options)
  return describeFailure('', error, { context: options.context, overrides: { offline: maybeDone } })
}

/** Whether a write got no answer, though it may have arrived. */
export const mayHaveLanded = (error: unknown) => failureKind(error) === 'offline' && !wasNeverSent(error)

export function reportFailure(error: unknown, { context }: Pick<FailureOptions, 'context'>): void {
  const kind = failureKind(error)
  const details =
    error instanceof RequestFailure
      ? { status: error.status, code: codeFrom(error.body), serverMessage: serverMessageFrom(error.body), error: null }
      : { status: null, code: null, serverMessage: null, error: String(error) }
  requestFailureLog[kind === 'unexpected' ? 'error' : 'warn']('ui.request_failed', { context, kind, ...details })
}

/** The server's own sentence wins, then the caller's for the code, then the caller's for the kind. */
export function failureReason(error: unknown, overrides: ReasonsByKind = {}, byCode: ReasonsByCode = {}): string {
  const body = error instanceof RequestFailure ? error.body : null
  const code = codeFrom(body)
  const kind = failureKind(error)
  const reasons = [userMessageFrom(body), code && Object.hasOwn(byCode, code) ? byCode[code] : null, overrides[kind]]
  return reasons.find((reason) => reason?.trim()) ?? FAILURE_REASON_COPY[kind]
}

export function failureKind(error: unknown): FailureKind {
  if (isNetworkFailure(error)) return 'offline'
  if (!(error instanceof RequestFailure)) return 'unexpected'
  if (error.status === 404 && codeFrom(error.body) === 'not_available') return 'not_available'
  return KIND_BY_STATUS[error.status] ?? (error.status >= 500 ? 'server' : 'unexpected')
}
