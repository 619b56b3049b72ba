import { createListeners } from '../../../bridge/create-listeners'

const listeners = createListeners()
let pending = 0

/** The open editor tells how many pictures are on their way into it. */
export function setPendingPictures(count: number) {
  pending = count
  listeners.notify()
}

/** Resolves once each of them is in the text, or has failed. An upload has a time limit of its own. */
export function pendingPicturesSettled(): Promise<void> {
  if (pending === 0) return Promise.resolve()
  return new Promise((resolve) => {
    const stop = listeners.add(() => {
      if (pending > 0) return
      stop()
      resolve()
    })
  })
}
