import { describeWriteFailure, type FailureOptions, mayHaveLanded, reportFailure } from './describe-failure'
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
  if (!isAccepted(error) || ifAnswerUnreadable === undefined)
    return describeWriteFailure(what, maybeDone, error, options)
  reportFailure(error, options)
  return ifAnswerUnreadable
}

/** Whether a failed write may have been made all the same: no answer came, or one that couldn't be read. */
export function mayBeDone(error: unknown): boolean {
  return mayHaveLanded(error) || isAccepted(error)
}

const isAccepted = (error: unknown) => error instanceof RequestFailure && error.status >= 200 && error.status < 300
