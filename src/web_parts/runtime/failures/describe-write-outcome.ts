import { describeWriteFailure, type FailureOptions, reportFailure } from './describe-failure'
import { RequestFailure } from './request-failure'

/**
 * The sentence for a failed write. `maybeDone` is for one that got no answer. `ifAnswerUnreadable` is for one that the
 * server took, but whose answer lacked what the caller needs: throw a `RequestFailure` with the answer's status.
 */
export function describeWriteOutcome(
  what: string,
  maybeDone: string,
  ifAnswerUnreadable: string | undefined,
  error: unknown,
  options: FailureOptions,
): string {
  const isAccepted = error instanceof RequestFailure && error.status >= 200 && error.status < 300
  if (!isAccepted || ifAnswerUnreadable === undefined) return describeWriteFailure(what, maybeDone, error, options)
  reportFailure(error, options)
  return ifAnswerUnreadable
}
