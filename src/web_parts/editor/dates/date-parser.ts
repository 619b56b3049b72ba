import { createListeners } from '../../../bridge/create-listeners'
import type { parseEnglishWhen } from './parse-english-when'

export type DateParserState =
  | { readonly status: 'idle' | 'loading' | 'failed' }
  | { readonly status: 'ready'; readonly parse: typeof parseEnglishWhen }

const listeners = createListeners()
let state: DateParserState = { status: 'idle' }
let pending: Promise<void> | null = null

/** One for the page, and kept once it is ready. */
export const dateParserState = () => state

/** Calls the listener when a load has succeeded or failed. */
export const subscribeDateParser = listeners.add

/** Never rejects. After a failure, the next call tries again. */
export function loadDateParser(): Promise<void> {
  if (pending) return pending
  state = { status: 'loading' }
  pending = import('./parse-english-when').then(
    (module) => settle({ status: 'ready', parse: module.parseEnglishWhen }),
    () => {
      pending = null
      settle({ status: 'failed' })
    },
  )
  return pending
}

function settle(next: DateParserState) {
  state = next
  listeners.notify()
}
