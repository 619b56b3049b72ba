// What this page has begun and not yet handed to main. A quit, a closed window and a sign-out wait for it, and before a
// change of workspace what waits behind a timer is sent.
import { startTimer, within } from '../../../bridge/time/start-timer'

const SEND_NOW_LIMIT_MS = 5_000

const underWay = new Set<Promise<unknown>>()
const senders = new Set<() => unknown>()

/** Counts until the work settles: a queue's next request, an upload, a file that is being read. */
export function holdUntilSent<Result>(work: Promise<Result>): Promise<Result> {
  const end = () => void underWay.delete(ended)
  const ended: Promise<unknown> = work.then(end, end)
  underWay.add(ended)
  return work
}

/** Whether something that was begun would be lost with the page, such as a file on its way. */
export const isWorkUnderWay = () => underWay.size > 0

/** For changes that wait behind a timer. `send` sends them at once, and returns when they have arrived. */
export function onSendNow(send: () => unknown): () => void {
  senders.add(send)
  return () => void senders.delete(send)
}

/** Before a change of workspace. Its wait has a limit. */
export function sendNow(): Promise<unknown> {
  const sending = [...senders].map((send) => holdUntilSent(Promise.resolve(send())))
  return within(Promise.allSettled(sending), SEND_NOW_LIMIT_MS, startTimer)
}

/** Resolves once nothing waits any more. */
export async function allHandedOver(): Promise<true> {
  await sendNow()
  while (underWay.size > 0) await Promise.all(underWay)
  return true
}
