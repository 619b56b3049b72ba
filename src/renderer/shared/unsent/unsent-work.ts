// What this page has begun and not yet handed to main. A quit, a closed window and a sign-out wait for it, and before a
// change of workspace what waits behind a timer is sent.
const underWay = new Set<Promise<unknown>>()
const senders = new Set<() => unknown>()

/** Counts until the work settles: a queue's next request, an upload, a file that is being read. */
export function holdUntilSent<Result>(work: Promise<Result>): Promise<Result> {
  const end = () => void underWay.delete(ended)
  const ended: Promise<unknown> = work.then(end, end)
  underWay.add(ended)
  return work
}

/** For changes that wait behind a timer: `send` must send them at once. Returns the function that ends this. */
export function onSendNow(send: () => unknown): () => void {
  senders.add(send)
  return () => void senders.delete(send)
}

export function sendNow() {
  for (const send of senders) void holdUntilSent(Promise.resolve(send()))
}

/** Resolves once nothing waits any more. */
export async function allHandedOver(): Promise<true> {
  sendNow()
  while (underWay.size > 0) await Promise.all(underWay)
  return true
}
