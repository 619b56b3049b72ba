import { holdUntilSent } from './unsent-work'

/**
 * Sends the changes of one thing one after another, so that a slow first one can't undo the second. The function that
 * it returns sends at once when nothing of that thing is on its way. What had to wait may find its person signed out:
 * `send` checks that.
 */
export function createTurns() {
  const newest = new Map<string, Promise<unknown>>()
  return function inTurn<Result>(thing: string, send: () => Promise<Result>): Promise<Result> {
    const sending = holdUntilSent(newest.get(thing)?.then(send, send) ?? send())
    newest.set(thing, sending)
    const end = () => {
      if (newest.get(thing) === sending) newest.delete(thing)
    }
    sending.then(end, end)
    return sending
  }
}
