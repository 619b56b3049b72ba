import { isRefusedRequest } from '../../../bridge/refused-request'

// What became of a write: done, not done, or not known, when the request may have arrived and no answer came.

/** Stands in for the answer of a bridge call that threw. `isRefused`: the platform certainly didn't make the change. */
export type Rejected = { readonly status: 'rejected'; readonly isRefused?: true }
export const REJECTED: Rejected = { status: 'rejected' }

/** The sentence for a write without an answer. A screen can name the thing instead, and leaves it as open. */
export const NOT_KNOWN = 'No answer came. The change may have been made.'

type WriteAnswer = { readonly status: string; readonly mayBeDone?: true; readonly isRefused?: true }

/** What a read after a lost answer shows. "not-known": the read failed, too. */
export type Found = 'done' | 'not-done' | 'not-known'

type Look = {
  /** Shows the open sentence, such as `NOT_KNOWN`, until the read has settled it. */
  readonly onNotKnown?: () => void
  readonly readAgain: () => Promise<Found>
}

/** The call's answer. A throw is logged under `logName` and becomes one more status. */
export async function settle<Answer>(logName: string, call: Promise<Answer>): Promise<Answer | Rejected> {
  try {
    return await call
  } catch (error) {
    console.error(logName, error)
    return isRefusedRequest(error) ? { ...REJECTED, isRefused: true } : REJECTED
  }
}

/** Whether it is unknown if the platform made the change. */
export const unanswered = ({ status, mayBeDone, isRefused }: WriteAnswer) =>
  (status === 'rejected' && !isRefused) || (status === 'unavailable' && mayBeDone === true)

/** Like `settle`. If no answer came, it reads the thing again at once, and answers what that shows. */
export async function settleWrite<Answer extends WriteAnswer>(
  logName: string,
  call: Promise<Answer>,
  { onNotKnown, readAgain }: Look,
): Promise<Answer | { readonly status: 'unanswered'; readonly found: Found }> {
  const answer = await settle(logName, call)
  if (answer.status === 'rejected' && !unanswered(answer)) return { status: 'unanswered', found: 'not-done' }
  if (!unanswered(answer)) return answer as Answer // Only `Rejected` isn't one.
  onNotKnown?.()
  const found = await readAgain().catch((error): Found => {
    console.error(`${logName}.not_read_again`, error)
    return 'not-known'
  })
  return { status: 'unanswered', found }
}
