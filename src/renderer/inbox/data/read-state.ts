import type { InboxReason } from '../../shared/reads/inbox-reasons'
import type { RefusalOutcome } from '../../shared/reads/inbox-refusal-outcome'

/** A list of the inbox page, as its store holds it. */
export type ReadState<Data> =
  | { readonly status: 'loading' }
  | { readonly status: 'ready'; readonly data: Data; readonly refreshFailed: boolean }
  | RefusalOutcome

/** The same as the page shows it. */
export type ShownState<Data> =
  | Exclude<ReadState<Data>, { readonly status: 'failed' | 'needs-workspace' }>
  | { readonly status: 'failed'; readonly reason: InboxReason }
  | { readonly status: 'needs-workspace' }

/** A failed read leaves the rows on screen. */
export function afterRefusal<Data>(list: ReadState<Data>, outcome: RefusalOutcome): ReadState<Data> {
  return outcome.status === 'failed' && list.status === 'ready' ? { ...list, refreshFailed: true } : outcome
}

/** The list, or a refresh of it, couldn't be loaded. */
export function hasFailed(list: { readonly status: string; readonly refreshFailed?: boolean }): boolean {
  return list.status === 'failed' || list.refreshFailed === true
}

/** Somebody who has no workspace to pick is told why the list failed instead. */
export function shownState<Data>(list: ReadState<Data>, canPickWorkspace: boolean): ShownState<Data> {
  return list.status === 'needs-workspace' && !canPickWorkspace ? { status: 'failed', reason: list.fallback } : list
}

/** A catch handler for a bridge call: logs the error, and makes it one more outcome. */
export const asThrown = (event: string) => (error: unknown) => {
  console.error(event, error)
  return 'thrown' as const
}
